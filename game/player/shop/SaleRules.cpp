#include "game/player/shop/SaleRules.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ExtrasLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/OffersLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/PassiveExtensionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/CampRope.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>
#include <map>

static constexpr int FAIR_SHOP = 2;

SaleRules::SaleRules(Core* core) : _core(core) {}

// What is offered

/// An event keeps its prices by the region in which he met it. In shops what one pays with comes from the next region
/// already, and what names no region is for all.
bool SaleRules::isForRegion(const SaleItemStruct& sale, bool isShop) const {
    StoriesManager& stories = *_core->getStoriesManager();
    int region = stories.getStoryDef(sale.event_id) ? stories.getSegmentedRegionId(sale.event_id)
                                                    : _core->getDataManager()->getLastRegion();
    SalesLoaderCSV& table = *_core->getLoadersManager()->getSalesLoader();
    if (!isShop) return table.isForRegion(sale.sale_id, 0) || table.isForRegion(sale.sale_id, region);
    int reached = sale.sale_type == ItemType::MATERIAL ? region + 1 : 0;
    return std::ranges::any_of(sale.event_region_id, [&](const std::string& entry) {
        int wanted = parseInt(entry).value_or(0);
        return wanted == 0 || wanted == region || wanted <= reached;
    });
}

bool SaleRules::isCampKnown(const SaleItemStruct& sale) const {
    CampSkin skin = isCampSkinAvailable(*_core, sale.sale_req_type, sale.sale_req_object);
    bool isForAll = sale.event_region_id.size() == 1 && parseInt(sale.event_region_id[0]).value_or(0) == 0;
    return isForAll ? skin != CAMPSKIN_LOCK : skin == CAMPSKIN_OK;
}

bool SaleRules::isOffered(int saleId, SalesPlace place) const {
    LoadersManager& tables = *_core->getLoadersManager();
    SalesLoaderCSV& table = *tables.getSalesLoader();
    if (table.getHide(saleId) == 1) return false;
    const SaleItemStruct sale = table.getSale(saleId);
    const std::string& type = sale.sale_type;
    // who has done its quest needs no more of it
    int quest = type == ItemType::TOKEN ? tables.getTokensLoader()->getQuestId(sale.sale_object_id) : 0;
    if (quest > 0 && _core->getDataManager()->isQuestFinished(quest)) return false;
    bool isShop = place == SalesPlace::SHOP || place == SalesPlace::EVENT_SHOP;
    if (sale.event_id && !isForRegion(sale, isShop)) return false;
    if (!isShop) {
        bool isThing = type == ItemType::BUILDING || type == ItemType::USABLE || type == ItemType::TOKEN;
        return place == SalesPlace::FAIR ? isThing && sale.shop_id == FAIR_SHOP : isThing || type == ItemType::MATERIAL;
    }
    if (place == SalesPlace::SHOP && !_core->getStoriesManager()->isStoryActive(sale.event_id, true)) return false;
    if (place == SalesPlace::EVENT_SHOP && isSellingMaterial(sale)) return false;
    if ((type == ItemType::EXTENSION || type == ItemType::EXTRA) &&
        tables.getExtrasLoader()->getHideTablet(sale.sale_object_id) == 1)
        return false;
    return type != ItemType::BUILDING || isCampKnown(sale);
}

std::vector<SaleItemStruct> SaleRules::getEventSales(int eventId, SalesPlace place) const {
    SalesLoaderCSV& table = *_core->getLoadersManager()->getSalesLoader();
    std::vector<SaleItemStruct> found;
    for (int id : table.getKeys())
        if (table.getEventId(id) == eventId && isOffered(id, place)) found.push_back(table.getSale(id));
    bool isDearestFirst = place == SalesPlace::EVENT_SCREEN;
    std::ranges::stable_sort(found, {}, [isDearestFirst](const SaleItemStruct& sale) {
        return std::pair(isDearestFirst ? -sale.order_id : sale.order_id, sale.sale_id);
    });
    return chooseLevels(found);
}

std::vector<SaleItemStruct> SaleRules::chooseLevels(const std::vector<SaleItemStruct>& sales) const {
    std::vector<SaleItemStruct> chosen;
    std::map<int, SaleItemStruct> upgrades;
    std::vector<int> owned;
    for (const SaleItemStruct& sale : sales) {
        if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION) {
            int level = _core->getInventoryManager()->getPassiveEffectLevel(sale.sale_object_id);
            if (sale.sale_object_level < 1 || level < sale.sale_object_level - 1) continue;
            SaleItemStruct& best = upgrades[sale.sale_object_id];
            if (best.sale_object_level < sale.sale_object_level) best = sale;
            continue;
        }
        if (sale.sale_type == ItemType::EXTENSION && isLimitReached(sale)) {
            if (contains(owned, sale.sale_object_id)) continue;
            owned.push_back(sale.sale_object_id);
        }
        chosen.push_back(sale);
    }
    for (const auto& [effect, sale] : upgrades) chosen.push_back(sale);
    return chosen;
}

SaleRules::CampSkin SaleRules::isCampSkinAvailable(const Core& core, const std::string& reqType, int reqObject) {
    if (reqObject < 1 || reqType != ItemType::CAMP_SKIN ||
        core.getDataManager()->isSkinAvailable(std::to_string(reqObject)))
        return CAMPSKIN_OK;
    RegionsManager* regions = core.getGameManagers()->getRegionsManager();
    int region = core.getDataManager()->getLastRegion(), camp = regions->getRegionBySkin(reqObject);
    if (camp > 0 && camp <= region) return CAMPSKIN_OK; // he has come there since he logged in
    return region < regions->getMaxRegion() && camp == region + 1 ? CAMPSKIN_REGION_LOCK : CAMPSKIN_LOCK;
}

// One sale

int SalePrice::getGems() const {
    auto row = std::ranges::find(rows, int(ItemId::ITEM_GEM), &PriceRow::material);
    return row == rows.end() ? 0 : row->amount;
}

std::vector<ItemDef> SaleRules::getCosts(const SaleItemStruct& sale) const { return sale.saleRequirements; }

bool SaleRules::canPay(const SaleItemStruct& sale, bool withWarning) const {
    return _core->getInventoryManager()->canBuy(sale.sale_object_id, sale.sale_type, sale.sale_id, getCosts(sale),
                                                withWarning);
}

SalePrice SaleRules::getPrice(const SaleItemStruct& sale) const {
    SalePrice price;
    for (const ItemDef& cost : getCosts(sale)) {
        if (cost.amount < 1) continue;
        auto row = std::ranges::find(price.rows, cost.object_id, &PriceRow::material);
        if (row == price.rows.end())
            row = price.rows.insert(
                row, {.material = cost.object_id,
                      .owned = _core->getInventoryManager()->getItemAmount(ItemType::MATERIAL, cost.object_id),
                      .canBuyMore = cost.object_id == ItemId::ITEM_GEM});
        row->amount += cost.amount;
    }
    // coins come last
    if (price.rows.size() > 2) {
        std::ranges::reverse(price.rows);
        std::ranges::stable_partition(price.rows,
                                      [](const PriceRow& row) { return row.material != ItemId::ITEM_COIN; });
    }
    price.isFree = price.rows.empty();
    price.isGems = price.getGems() > 0;
    price.isAffordable = std::ranges::all_of(price.rows, &PriceRow::isEnough);
    return price;
}

int SaleRules::getLevel(const SaleItemStruct& sale) const {
    if (sale.sale_type != ItemType::BUILDING) return sale.level;
    int rows = _core->getLoadersManager()->getBuildingsLoader()->getRows(sale.sale_object_id);
    return std::max(sale.level, CampRope::getLevelFor(*_core, rows));
}

int SaleRules::getLock(const SaleItemStruct& sale) const {
    if (!getClosedText(sale).empty()) return 3;
    if (isCampSkinAvailable(*_core, sale.sale_req_type, sale.sale_req_object) != CAMPSKIN_OK) return 2;
    return GameHelper::getLockType(*_core, getLevel(sale), 0, sale.sale_req_quest_id);
}

std::string SaleRules::getLockText(const SaleItemStruct& sale) const {
    int lock = getLock(sale);
    if (!lock) return "";
    return lock == 2   ? LocalizationManager::trans("MOB254")
           : lock == 3 ? getClosedText(sale)
           : lock == 4 ? LocalizationManager::trans("GUI3645") + "\n" +
                             LocalizationManager::trans(
                                 _core->getLoadersManager()->getQuestsLoader()->getHeadingText(sale.sale_req_quest_id))
                       : LocalizationManager::trans("MOB012", {getLevel(sale)});
}

SaleRules::Limit SaleRules::getLimit(const SaleItemStruct& sale) const {
    InventoryManager& owned = *_core->getInventoryManager();
    if (sale.sale_type == ItemType::MURRO_SKIN)
        return {_core->getGameManagers()->getMurroSkinManager()->isSkinOwned(sale.sale_object_id), 1};
    const Limit ofSale{owned.getSaleBought(sale.sale_id, sale.offer), sale.limit};
    if (sale.sale_type != ItemType::BUILDING) return ofSale;
    int most = _core->getLoadersManager()->getBuildingsLoader()->getLimit(sale.sale_object_id);
    const Limit ofBuilding{std::min(owned.getBuildingCount(sale.sale_object_id), most), most}; // presents go beyond
    bool isOfferTighter = sale.offer && (most < 1 || ofSale.getLeft() <= ofBuilding.getLeft());
    return isOfferTighter ? ofSale : ofBuilding;
}

bool SaleRules::isLimitReached(const SaleItemStruct& sale) const {
    InventoryManager& owned = *_core->getInventoryManager();
    if (sale.offer && isOfferSoldOut(sale, owned, *_core->getGameManagers()->getMurroSkinManager())) return true;
    if (sale.offer && sale.sale_type != ItemType::BUILDING) return false;
    if (sale.sale_type == ItemType::EXTENSION) return owned.hasItem(ItemType::EXTENSION, sale.sale_object_id, 1);
    if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION)
        return owned.getPassiveEffectLevel(sale.sale_object_id) >= sale.sale_object_level;
    Limit limit = getLimit(sale);
    return limit.limit > 0 && limit.bought >= limit.limit;
}

bool SaleRules::isOfferSoldOut(const SaleItemStruct& offer, const InventoryManager& owned, MurroSkinManager& skins) {
    int bought = owned.getSaleBought(offer.sale_id, true);
    return offer.sale_type == ItemType::MURRO_SKIN ? bought > 0 || skins.isSkinOwned(offer.sale_object_id)
                                                   : bought >= offer.limit;
}

/// Offers and the shops of events end while one thinks about it.
bool SaleRules::isForSale(const SaleItemStruct& sale) const {
    OffersLoaderCSV* offers = sale.offer ? _core->getLoadersManager()->getOffersLoader() : nullptr;
    if (offers && offers->getEnd(sale.sale_id) <= ServerTime::getTimestamp()) return false;
    if (sale.event_id && !_core->getStoriesManager()->isStoryActive(sale.event_id, true))
        return false; // its shop has closed
    return !getLock(sale) && !isLimitReached(sale);
}

/// An upgrade tells how often it helps, now and then. What needs no words of its own is there for quests.
std::string SaleRules::getDescription(const SaleItemStruct& sale) const {
    if (sale.sale_type == ItemType::MURRO_SKIN) return "";
    std::string key = sale.loader ? sale.loader->getDesc(sale.sale_id) : "";
    if (key.empty() && sale.sale_type == ItemType::TOKEN) key = "MOB138";
    std::string text = key.empty() ? "" : LocalizationManager::trans(key);
    if (sale.sale_type != ItemType::PASSIVE_EFFECT_EXTENSION) return text;
    const PassiveExtensionDef& upgrade =
        _core->getLoadersManager()->getPassiveExtensionsLoader()->getPassiveExtensionDef(sale.sale_object_id);
    for (int level : {sale.sale_object_level - 1, sale.sale_object_level})
        if (const PassiveExtensionLevelDef* step = upgrade.getExtensionLevel(level))
            text += "\n" + LocalizationManager::trans("GUI0001") + std::to_string(level) + ": " +
                    LanguageFormat::percent(step->chance) + " " + LocalizationManager::trans("EXT60");
    return text;
}

SaleRules::Face SaleRules::getFace(const SaleItemStruct& sale) const {
    Face face{.description = getDescription(sale),
              .eventIcon = "",
              .obstacle = getLockText(sale),
              .isSoldOut = isLimitReached(sale),
              .limit = getLimit(sale),
              .price = getPrice(sale)};
    if (face.isSoldOut) // what he has bought to eat may be gone by now
        face.obstacle = LocalizationManager::trans(sale.sale_type == ItemType::USABLE ? "MOB059B" : "MOB059");
    if (sale.event_id > 0)
        face.eventIcon = _core->getLoadersManager()->getStoriesLoader()->getShopIconGraphics(sale.event_id);
    return face;
}

// The material seller

bool SaleRules::isSellingMaterial(const SaleItemStruct& sale) {
    return sale.sale_type == ItemType::MATERIAL && sale.sale_object_id <= ItemId::ITEM_GEM;
}

/// As often as he has what it takes. What costs more than one material is sold one by one.
int SaleRules::getMultiple(const SaleItemStruct& sale) const {
    const SalePrice price = getPrice(sale);
    if (!isSellingMaterial(sale) || price.rows.size() != 1 || getLock(sale)) return 0;
    return std::min(MAX_TRANSACTION_SELL_AMOUNT, price.rows[0].owned / price.rows[0].amount);
}
