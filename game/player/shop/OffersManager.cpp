#include "game/player/shop/OffersManager.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ExtrasLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/OffersLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/shop/SaleRules.h"
#include <algorithm>
#include <set>

std::vector<SaleItemStruct> OffersManager::filterSales(Core& core) {
    LoadersManager& tables = *core.getLoadersManager();
    std::vector<SaleItemStruct> all =
        filterSales(tables.getOffersLoader(), tables.getExtrasLoader(), core.getInventoryManager(),
                    core.getGameManagers()->getMurroSkinManager(), core.getDataManager()->getLastRegion());
    const SaleRules rules(&core); // a building may be too high for him, or he has all that he may have
    std::ranges::stable_sort(all, {}, [&](const SaleItemStruct& offer) {
        bool isLocked = rules.getLevel(offer) > core.getInventoryManager()->getLevel();
        return isLocked ? LOCKED : rules.isLimitReached(offer) ? SOLD_OUT : AVAILABLE;
    });
    return all;
}

void OffersManager::update() {
    if (_nextChange && _nextChange < ServerTime::getTimestamp() && Core::instance) filterSales(*Core::instance);
}

std::vector<SaleItemStruct> OffersManager::filterSales(OffersLoaderCSV* offersLoader, ExtrasLoaderCSV* extrasLoader,
                                                       InventoryManager* inventoryManager,
                                                       MurroSkinManager* skinManager, int lastRegion) {
    OffersLoaderCSV& offers = *offersLoader;
    double now = ServerTime::getTimestamp();
    _specialOfferFinishTime = 0;
    _nextChange = 0;
    std::vector<SaleItemStruct> shelves[NOWHERE + 1];
    for (int id : offers.getKeys()) {
        for (double change : {double(offers.getStart(id)), double(offers.getEnd(id))})
            if (change >= now && (!_nextChange || change < _nextChange)) _nextChange = change;
        if (!(offers.getStart(id) < now && now < offers.getEnd(id)) || offers.getHide(id)) continue;
        const std::vector<int>& regions = offers.getRegions(id);
        if (!regions.empty() && !contains(regions, lastRegion)) continue;
        SaleItemStruct offer{.sale_id = id,
                             .order_id = offers.getOrderId(id),
                             .sale_type = offers.getType(id),
                             .sale_object_id = offers.getObjectId(id),
                             .sale_req_quest_id = offers.getReqQuestId(id),
                             .level = offers.getLevel(id),
                             .limit = offers.getLimit(id),
                             .offer = true,
                             .amount = offers.getAmount(id),
                             .loader = offersLoader,
                             .saleRequirements = offers.getRequirements(id)};
        bool isExtra = offer.sale_type == ItemType::EXTENSION || offer.sale_type == ItemType::EXTRA;
        if (isExtra && extrasLoader->getHideTablet(offer.sale_object_id) == 1) continue;
        Shelf shelf = getShelf(offer, *inventoryManager, *skinManager);
        shelves[shelf].push_back(offer);
        if (shelf == NOWHERE || (_specialOfferFinishTime && offers.getEnd(id) >= _specialOfferFinishTime)) continue;
        _specialOfferFinishTime = truncToInt(offers.getEnd(id));
        _specialOfferStartTime = truncToInt(offers.getStart(id));
    }
    std::vector<SaleItemStruct> all;
    for (Shelf shelf : {AVAILABLE, SOLD_OUT, LOCKED}) {
        std::stable_sort(shelves[shelf].begin(), shelves[shelf].end(),
                         [](const SaleItemStruct& a, const SaleItemStruct& b) { return a.order_id < b.order_id; });
        all.insert(all.end(), shelves[shelf].begin(), shelves[shelf].end());
    }
    return all;
}

OffersManager::Shelf OffersManager::getShelf(const SaleItemStruct& offer, InventoryManager& inventory,
                                             MurroSkinManager& skins) {
    static const std::set<std::string> GOODS = {ItemType::TOKEN, ItemType::EXTENSION, ItemType::MATERIAL,
                                                ItemType::USABLE, ItemType::BUILDING};
    if (offer.sale_type == ItemType::CAMP_SKIN) return NOWHERE;
    if (offer.sale_type != ItemType::MURRO_SKIN && !GOODS.contains(offer.sale_type)) {
        MurroError::warning("Invalid OFFER item type",
                            "type: " + offer.sale_type + ", id: " + formatNumber(offer.sale_id));
        return NOWHERE;
    }
    if (inventory.getLevel() < offer.level) return LOCKED;
    return SaleRules::isOfferSoldOut(offer, inventory, skins) ? SOLD_OUT : AVAILABLE;
}
