#pragma once
#include "base/Object.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/SaleItemStruct.h"
#include "game/player/shop/PriceList.h"
#include <functional>
#include <string>
#include <vector>

class Core;
class InventoryManager;
class MurroSkinManager;

/// All that a purchase takes, in the order in which cards show it.
struct SalePrice {
    std::vector<PriceRow> rows; // one for each material
    bool isGems = false, isFree = true, isAffordable = true;
    int getGems() const;
};

/// Where things are on sale. The tower's shop is an event shop, too.
enum class SalesPlace { SHOP, EVENT_SCREEN, EVENT_SHOP, FAIR };

/// What is on sale for this player: where, what it costs, what keeps him from buying it, and how many are left. Every kind
/// of card shows what it says, and `Shopkeeper` sells by it.
class SaleRules {
public:
    enum CampSkin { CAMPSKIN_OK, CAMPSKIN_LOCK, CAMPSKIN_REGION_LOCK }; // the last: it comes with the next region
    static constexpr int MAX_TRANSACTION_SELL_AMOUNT = 10; // that one tap sells at most

    explicit SaleRules(Core* core);
    /// Of a shop that closes before the sale ends: why it isn't sold now; "" while it is.
    std::function<std::string(const SaleItemStruct&)> getClosedText = [](const SaleItemStruct&) { return ""; };

    // What is offered
    bool isOffered(int saleId, SalesPlace place) const; // there, at the price of the player's region
    std::vector<SaleItemStruct> getEventSales(int eventId, SalesPlace place) const; // in order
    /// Of things that come in levels only the next one is on sale, and what he has already is shown once.
    std::vector<SaleItemStruct> chooseLevels(const std::vector<SaleItemStruct>& sales) const;
    /// Things of a region are sold to those who have its camp.
    static CampSkin isCampSkinAvailable(const Core& core, const std::string& reqType, int reqObject);

    // One sale
    /// What it takes now. Whoever shows a price, asks whether it can be paid or takes it asks here: a discount that is
    /// counted here holds everywhere.
    std::vector<ItemDef> getCosts(const SaleItemStruct& sale) const;
    SalePrice getPrice(const SaleItemStruct& sale) const; // the same for cards
    bool canPay(const SaleItemStruct& sale,
                bool withWarning = true) const; // nor has he it already, of what is sold once
    int getLock(const SaleItemStruct& sale) const; // 0: he may buy it; else as `GameHelper::getLockType`
    int getLevel(const SaleItemStruct& sale) const; // at least the one that brings a place of a building's height
    std::string getLockText(const SaleItemStruct& sale) const; // "" while he may
    struct Limit {
        int bought = 0, limit = 0; // below 1: as often as one likes
        int getLeft() const { return limit - bought; }
    };
    Limit getLimit(const SaleItemStruct& sale) const;
    bool isLimitReached(const SaleItemStruct& sale) const;
    /// What a card tells of it, however it is drawn.
    struct Face {
        std::string description, eventIcon; // "": none
        std::string obstacle; // it is sold out, or locked; "": he may buy it
        bool isSoldOut = false;
        Limit limit;
        SalePrice price;
    };
    Face getFace(const SaleItemStruct& sale) const;
    /// Costumes are sold once.
    static bool isOfferSoldOut(const SaleItemStruct& offer, const InventoryManager& owned, MurroSkinManager& skins);
    bool isForSale(const SaleItemStruct& sale) const; // still, and to him
    std::string getDescription(const SaleItemStruct& sale) const; // translated; "": none

    // The material seller, who buys from the player
    static bool isSellingMaterial(const SaleItemStruct& sale); // for coins or gems
    int getMultiple(const SaleItemStruct& sale) const; // how many he takes with one tap

private:
    bool isForRegion(const SaleItemStruct& sale, bool isShop) const;
    bool isCampKnown(const SaleItemStruct& sale) const;
    WeakRef<Core> _core;
};
