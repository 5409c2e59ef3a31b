#pragma once
#include "game/world/mine/LocationPopup.h"

/// Before one enters a mine: how far it is dug, what lies there, and when it will be new again.
class MineEnterPopup : public LocationPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/mine_enter_prototype.xml"; }
    void show_protected() override;
    void refreshed() override { refresh(); }

private:
    void refresh();
    void enterMine();
};
