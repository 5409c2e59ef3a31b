#pragma once
#include "game/screens/AbstractPopup.h"

/// Another game, and what a look at it pays. Its data: "cross_promo_id".
class CrossPromoPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/cross_promo_popup_prototype.xml"; }
    void show_protected() override;
    void onClose() override;

private:
    void refresh();
    void onBtnPlay();
};
