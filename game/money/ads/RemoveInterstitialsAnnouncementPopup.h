#pragma once
#include "game/screens/AbstractPopup.h"

/// Whoever buys something sees no more advertising between screens.
class RemoveInterstitialsAnnouncementPopup : public AbstractPopupNew {
public:
protected:
    std::string getViewResourceId() const override {
        return "assets/popups/remove_interstitials_announcement_prototype.xml";
    }
    void show_protected() override;

private:
    void onBtnSeeOffers();
};
