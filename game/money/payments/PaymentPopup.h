#pragma once
#include "game/screens/AbstractPopup.h"

/// How a purchase ended. What its data has decides: "error" with a text, "gem", "pack", or "linkAccount" with a number of
/// gems for linking the account. Gems go to the inventory when the player takes them.
class PaymentPopup : public AbstractPopupNew {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    bool canClose() const override { return _data.has("error"); }

protected:
    std::string getViewResourceId() const override { return "assets/popups/payment_prototype.xml"; }
    void show_protected() override;

private:
    void refresh();
    void onBtnGem();
    void giveGems();
};
