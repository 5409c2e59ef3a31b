#pragma once
#include "base/Callback.h"
#include "engine/GCallback.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/SaleItemStruct.h"
#include <functional>
#include <string>
#include <vector>

class Core;
class GUIElement;
class ScreenAssetWrapper;

/// One material of a price, and how much of it he has.
struct PriceRow {
    int material = 0, amount = 0, owned = 0;
    bool isEnough() const { return owned >= amount || material == ItemId::ITEM_GEM; }   // missing gems can be bought
};

/// All that a purchase takes, in the order in which cards show it.
struct SalePrice {
    std::vector<PriceRow> rows;                            // one for each material
    bool isGems = false, isFree = true, isAffordable = true;
};

/// Draws what is on sale on the cards of a screen, and sells it. The shop uses it, and the shops of events.
///
///     _sales = make<SaleCards>(_core, _assetWrapper);
///     Ref<GUIElement> card = _assetWrapper->createGUIElement(_sales->getPrototype(sale));
///     _sales->fill(*card, sale);
///     _sales->buy(sale, bind(this, [this] { refresh(); }));
class SaleCards : public Object {
public:
    enum CampSkin { CAMPSKIN_OK, CAMPSKIN_LOCK, CAMPSKIN_REGION_LOCK };   // the last: it comes with the next region
    static constexpr int MAX_TRANSACTION_SELL_AMOUNT = 10; // that one tap sells at most
    /// Things of a region are sold to those who have its camp.
    static CampSkin isCampSkinAvailable(const Core& core, const std::string& reqType, int reqObject);

    SaleCards(Core* core, ScreenAssetWrapper* assets);
    // loads it at once, if nobody says otherwise
    std::function<void(GUIElement& card, const std::string& asset, double width, const std::string& folder)> showImage;
    std::function<bool()> isClosed = [] { return false; }; // nothing is sold any more
    bool isEaten = false;                                  // food is, as soon as it is bought

    std::string getPrototype(const SaleItemStruct& sale) const;
    void fill(GUIElement& card, const SaleItemStruct& sale);

    SalePrice getPrice(const SaleItemStruct& sale) const;
    int getLock(const SaleItemStruct& sale) const;         // 0: he may buy it; else as `GameHelper::getLockType`
    std::string getLockText(const SaleItemStruct& sale) const;             // "" while he may
    bool isLimitReached(const SaleItemStruct& sale) const;
    struct Limit {
        int bought = 0, limit = 0; // below 1: as often as one likes
    };
    Limit getLimit(const SaleItemStruct& sale) const;
    std::string getDescription(const SaleItemStruct& sale) const; // translated; "": none

    /// Of things that come in levels only the next one is on sale, and what he has already is shown once.
    std::vector<SaleItemStruct> chooseLevels(const std::vector<SaleItemStruct>& sales) const;

    // A building is placed in the camp, and paid there. All else is his at once.
    void buy(const SaleItemStruct& sale, const Callback<>& bought);
    int sellMultiple(const SaleItemStruct& sale);          // to the material seller; how many there were
    GCallback0 onLeave;                                    // to the camp, or to where gems are sold
    /// Where a building may also go into the storage, this asks, and then calls one of the two. Nothing is paid yet.
    Callback<const SaleItemStruct&> askForPlace;
    void placeBuilding(const SaleItemStruct& sale); // in the lower camp; it is paid when it stands
    bool purchase(const SaleItemStruct& sale); // it is his at once; false: he can't pay

private:
    void fillBuilding(GUIElement& card, const SaleItemStruct& sale);
    void fillUsable(GUIElement& card, const SaleItemStruct& sale);
    void fillExtras(GUIElement& card, const SaleItemStruct& sale);
    void showBadges(const GUIElement& card, const SaleItemStruct& sale);
    void showPicture(const GUIElement& card, const std::string& element, const std::string& asset, double width);
    void showPrice(const GUIElement& card, const SaleItemStruct& sale);
    int getMultiple(const SaleItemStruct& sale) const; // how many the seller takes with one tap
    void leaveForGems();
    bool isForSale(const SaleItemStruct& sale) const; // still, and to him
    int getGems(const SaleItemStruct& sale) const; // that it costs; 0 also when it isn't for sale any more

    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assets;
};
