#pragma once
#include "game/screens/AbstractPopup.h"

/// A mystery box that was opened when the game ended: here is what was in it. Its data: "uuid".
class MysteryBoxConfirmPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/mystery_box_confirm_prototype.xml"; }
    void show_protected() override;
    bool canClose() const override { return false; } // nobody forgets what he has paid

private:
    void onBtnClaim();
    std::vector<ItemDef> _rewards;
    int _uuid = 0;
};
