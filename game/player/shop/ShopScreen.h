#pragma once
#include "game/backend/records/SaleItemStruct.h"
#include "game/player/inventory/CardsScreen.h"

class SaleCards;
class Shopkeeper;

/// The shop: buildings, food, extras, costumes and what is new; and the material seller, who buys from the player. Its
/// data: "activeTab"; "scrollToSale", the id of a sale to begin with; "fromNoEnergyPopup" for one who needs food.
class ShopScreen : public CardsScreen {
public:
    static constexpr const char *TAB_USABLE = "usable", *TAB_EXTRAS = "extras", *TAB_SKINS = "skins",
                                *TAB_OFFER = "offer", *TAB_NEWS = "news", *TAB_MATERIAL_SELL = "materialSell";

    static constexpr int OFFER_MIN_LEVEL = 20; // of the player: before that nothing is offered

    void setup(Core* core) override;
    std::string getTopTitle() const override;
    GUIElement* scrollOnItem(const std::string& saleId); // its card, for the tutorial; null: it isn't sold here

    // Handlers that the prototype names
    void storeFilterMouse_handler(const GMouseInput&) { setEatFilter(false); }
    void eatFilterMouse_handler(const GMouseInput&) { setEatFilter(true); }
    void changeMaterialFilter(const GMouseInput& input);

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void showStart() override;
    void hideStart() override;
    int listItems() override;
    std::string getCardPrototype(int item) const override;
    bool hasMixedCards() const override;
    bool hasRegionFilter() const override { return true; }
    void initCard(Card& card) override;
    void fillCard(Card& card, bool loadAsset) override;
    void tabOpened(const std::string& tab) override;
    void tabShown() override;
    void update_protected(double deltaMs) override;

private:
    // What is sold
    void calendarChanged();
    void loadShopItems();
    bool isListed(const SaleItemStruct& sale) const;
    bool isBuildingListed(const SaleItemStruct& sale) const;
    bool isForRegionOrEvent(const SaleItemStruct& sale) const;
    bool canShowInNewsTab(const SaleItemStruct& sale) const;
    void sortSales();
    std::vector<SaleItemStruct> getOffers() const;
    void setEatFilter(bool eat);
    void refreshFilters();
    bool itemIsInFilter(const SaleItemStruct& sale) const;
    bool isInCookingRecipe(const SaleItemStruct& sale) const;

    // Cards
    const SaleItemStruct& getSale(const Card& card) const { return _activeSales[size_t(card.item)]; }
    void buy(const Card& card);
    void wasBought(const SaleItemStruct& sale, const Card& card, int amount);

    Ref<Shopkeeper> _shopkeeper;
    Ref<SaleCards> _sales;
    std::vector<SaleItemStruct> _shopItemsAll, _activeSales; // all, and those of the open tab
    int _offersUntil = 0; // those of the open tab
    bool _activeEatFilter = false; // food is eaten at once
    enum MaterialFilter { FILTER_ALL, FILTER_MATERIALS, FILTER_INGREDIENTS };
    int _currentMaterialSellerFilter = FILTER_ALL;
};
