#pragma once
#include "game/screens/AbstractPopup.h"

/// The offer wall can't be opened now. `Base` decides which cameras draw it: those of the gem shop that the player has.
template<class Base> class OfferWallUnAvailable : public Base {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/offerwall_not_available_prototype.xml"; }
    void show_protected() override;
};

class OfferWallUnAvailablePopup : public OfferWallUnAvailable<AbstractPopup> {};
class OfferWallUnAvailablePopupNew : public OfferWallUnAvailable<AbstractPopupNew> {};
