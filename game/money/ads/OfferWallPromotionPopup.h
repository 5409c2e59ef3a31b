#pragma once
#include "game/screens/AbstractPopup.h"

/// What the courier in the camp has to say: there are small jobs that pay gems, and at times they pay more.
class OfferWallPromotionPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    void onClose() override { leave("close_popup"); }
    std::string getViewResourceId() const override { return "assets/popups/offerwall_promotion_popup_prototype.xml"; }
    Ref<PopupAssetWrapper> getAssetWrapperInstance() override;
    void show_protected() override;
    void update_protected(double deltaMs) override;

private:
    void showOffer();
    void openOfferWall();
    void leave(const char* action); // reports it
    int _promotionId = 0; // that it tells of; 0: none
};
