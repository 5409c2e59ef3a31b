#pragma once
#include "game/player/inventory/CardsScreen.h"

class TieredOffersManager;
struct TieredOfferTierStruct;

/// The tiers of the offer that runs, in their order. Only the next one can be bought.
class TieredOfferScreen : public CardsScreen {
public:
    std::string getTopTitle() const override;

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void showStart() override;
    int listItems() override;
    std::string getCardPrototype(int item) const override { return "assets/shop/tiered_offers_card_prototype.xml"; }
    bool hasMixedCards() const override { return true; }
    void initCard(Card& card) override;
    void fillCard(Card& card, bool loadAsset) override;
    void tabShown() override;
    void update_protected(double deltaMs) override;
    bool handleSystemBackButton() override;

private:
    TieredOffersManager& manager() const;
    const std::vector<TieredOfferTierStruct>& getTiers() const;
    const TieredOfferTierStruct* getNext() const;
    void buy(const Card& card);
    void offerBuyUp_confirm(const TieredOfferTierStruct& tier, const Card& card);
    void select(int item); // its card stands out
    void selectNext(); // to be bought
    double getPosition(int item) const; // of the strip that shows it
    int _offerId = 0, _selectedIndex = 0; // what is shown
    bool _hasLeft = false;
};
