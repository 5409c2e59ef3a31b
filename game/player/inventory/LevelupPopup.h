#pragma once
#include "game/screens/AbstractPopup.h"
#include <utility>

/// Celebrates a new level and pays what it brings, one level after the other. Its data: "levels". The energy stands still
/// meanwhile.
class LevelupPopup : public AbstractPopup {
public:
    static void listen(Core& core); // from now on it comes by itself
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/levelup_prototype.xml"; }
    void show_protected() override;
    void onClose() override { onBtnClaim(); }
    void dispose_protected() override;

private:
    void refresh();
    void animateLevelupStart();
    void onBtnClaim();
    std::vector<std::pair<int, WeakRef<Debt>>> _levels; // the first is on the screen
};
