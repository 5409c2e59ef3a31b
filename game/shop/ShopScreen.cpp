/*
 * Decides which sales the shop offers on each tab, in what order, and which of them are locked or
 * used up. showStart loads the candidates into _shopItemsAll, chooses the tabs and hands over to
 * the card screen. For the open tab, listItems sifts them through isListed into _activeSales and
 * sorts the result. A card's item number is an index into _activeSales, so cards, layouts and
 * scrolling depend on that order. getLock and isLimitReached answer for the list as well as for
 * price and purchase. hideStart empties both lists, so a new showing has to load them again.
 */
#include "game/shop/ShopScreen.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/assets/ScreenAssetWrapper.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ExtrasLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/hero/MurroSkinManager.h"
#include "game/inventory/InventoryManager.h"
#include "game/inventory/ItemType.h"
#include "game/inventory/TreasureManager.h"
#include "game/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/map/RegionsManager.h"
#include "game/sound/SoundManager.h"
#include "game/utils/GameHelper.h"
#include "gui/scroll/DragController.h"
#include <algorithm>
#include <map>
#include <tuple>

// The handlers are registered under names given as text, which the compiler does not compare with
// the methods. Renaming a method leaves its text as it was.
static const Register<ShopScreen, CardsScreen> registered("ShopScreen", [](auto& c) {
    c.method("storeFilterMouse_handler", &ShopScreen::storeFilterMouse_handler);
    c.method("eatFilterMouse_handler", &ShopScreen::eatFilterMouse_handler);
});

// These are compared with a sale's shop_id in isListed, so they have to match the numbers in the
// sales table.
static constexpr int SHOP = 0, MATERIAL_SELLER = 1;

Ref<ScreenAssetWrapper> ShopScreen::getAssetWrapperInstance() { return make<ScreenAssetWrapper>(_core, "ShopAssetWrapper"); }
std::string ShopScreen::getTopTitle() const { return LocalizationManager::trans("MOB006"); }

void ShopScreen::showStart() {
    // This comes first, because the test for skins below searches _shopItemsAll.
    loadShopItems();
    std::string wanted = readText(_data["activeTab"]);
    // Coming from the energy popup outweighs any tab named in the data.
    if (!_data["fromNoEnergyPopup"].isNull()) wanted = TAB_USABLE;
    std::vector<std::string> tabs = {TAB_BUILDING, TAB_USABLE, TAB_EXTRAS, TAB_SKINS, TAB_NEWS};
    bool hasSkins = std::any_of(_shopItemsAll.begin(), _shopItemsAll.end(), [](const SaleItemStruct& sale) { return sale.sale_type == ItemType::MURRO_SKIN; });
    if (!hasSkins || !_core->getGameManagers()->getMurroSkinManager()->areSkinsEnabled()) std::erase(tabs, TAB_SKINS);
    // The material seller stands alone and never shares the screen with the other tabs. During the
    // tutorial a call for the usables likewise leaves only that one tab.
    if (wanted == TAB_MATERIAL_SELL) tabs = {TAB_MATERIAL_SELL};
    else if (wanted == TAB_USABLE && !_core->isTutorialFinished()) tabs = {TAB_USABLE};
    // If the wanted tab is not on offer, the tab that was open last is kept, provided it is still
    // there; otherwise the first is taken. A call for skins while they are disabled thus ends on
    // the last tab or on the buildings.
    if (std::find(tabs.begin(), tabs.end(), wanted) == tabs.end()) wanted = std::find(tabs.begin(), tabs.end(), getActiveTab()) != tabs.end() ? getActiveTab() : tabs.front();
    showCards("assets/shop/shop_prototype.xml", tabs, wanted);
    // refreshFilters silently passes over toggles that it does not find, so it runs after
    // showCards has been given the prototype.
    refreshFilters();
}

void ShopScreen::hideStart() {
    CardsScreen::hideStart();
    _activeSales.clear();
    _shopItemsAll.clear();
}

void ShopScreen::tabOpened(const std::string& tab) {
    static const std::map<std::string, const char*> names = {{TAB_BUILDING, "shop_equipment"}, {TAB_USABLE, "shop_consumables"}, {TAB_EXTRAS, "shop_extra"},
                                                             {TAB_SKINS, "shop_costumes"},     {TAB_NEWS, "shop_whats_new"},     {TAB_MATERIAL_SELL, "shop_material_seller"}};
    if (auto name = names.find(tab); name != names.end()) DWHEvents::sendShopOpened(name->second, "");
}

void ShopScreen::tabShown() {
    GameHelper::setTextModel(getGUIElement("noItemsText"), LocalizationManager::trans(getActiveTab() == TAB_MATERIAL_SELL ? "MOB253" : "MOB007"));
    // A missing or zero scrollToSale leaves the list where it is.
    if (int sale = readInt(_data["scrollToSale"])) scrollOnItem(std::to_string(sale));
}

GUIElement* ShopScreen::scrollOnItem(const std::string& saleId) {
    if (isChangingTab()) return nullptr;
    // Text that is no number becomes 0 and is then looked up like any other id.
    int id = parseInt(saleId).value_or(0);
    auto sale = std::find_if(_activeSales.begin(), _activeSales.end(), [id](const SaleItemStruct& entry) { return entry.sale_id == id; });
    if (sale == _activeSales.end()) return nullptr;
    auto isWanted = [&](int item) { return _activeSales[size_t(item)].sale_id == id; };
    // It scrolls only when no card shows the sale yet, and then asks again. The result can still
    // be null, so callers must check it.
    if (!getCard(isWanted)) scrollToItem(int(sale - _activeSales.begin()));
    return getCard(isWanted);
}

// What is sold

void ShopScreen::loadShopItems() {
    _shopItemsAll.clear();
    SalesLoaderCSV* table = _core->getLoadersManager()->getSalesLoader();
    // A sale without an event is always a candidate unless it is hidden; one with an event needs
    // its story to be active.
    for (int id : table->getKeys())
        if (table->getHide(id) != 1 && (!table->getEventId(id) || _core->getTreasureManager()->isStoryActive(table->getEventId(id)))) _shopItemsAll.push_back(table->getSale(id));
}

ShopScreen::CampSkin ShopScreen::isCampSkinAvailable(const Core& core, const std::string& reqType, int reqObject) {
    if (reqObject < 1 || reqType != ItemType::CAMP_SKIN || core.getDataManager()->isSkinAvailable(std::to_string(reqObject))) return CAMPSKIN_OK;
    RegionsManager* regions = core.getGameManagers()->getRegionsManager();
    int region = core.getDataManager()->getLastRegion();
    // The lock counts as a region lock only if the skin belongs to the very next region and the
    // map goes that far. With last region 3, a skin of region 4 gives CAMPSKIN_REGION_LOCK and one
    // of region 5 gives CAMPSKIN_LOCK.
    return region < regions->getMaxRegion() && regions->getRegionBySkin(reqObject) == region + 1 ? CAMPSKIN_REGION_LOCK : CAMPSKIN_LOCK;
}

int ShopScreen::getLock(const SaleItemStruct& sale) const {
    // The camp skin is asked first, so its code 2 hides any lock by level or quest.
    if (isCampSkinAvailable(*_core, sale.sale_req_type, sale.sale_req_object) != CAMPSKIN_OK) return 2;
    return GameHelper::getLockType(*_core, sale.level, 0, sale.sale_req_quest_id);
}

int ShopScreen::listItems() {
    _activeSales.clear();
    // isListed lets through all levels up to one above his own. With level 2 owned, 1, 2 and 3
    // arrive here and only 3 stays; at the top level, that one stays and shows as reached.
    std::map<int, SaleItemStruct> upgrades;                // the highest level that he has or can have, of each
    std::vector<int> owned;                                // what he has already is shown once
    for (const SaleItemStruct& sale : _shopItemsAll) {
        if (!isListed(sale)) continue;
        if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION) {
            SaleItemStruct& best = upgrades[sale.sale_object_id];
            if (best.sale_object_level < sale.sale_object_level) best = sale;
            continue;
        }
        // Several sales can offer the same extension. While he lacks it all are listed; once he
        // has it, only the first one met.
        if (sale.sale_type == ItemType::EXTENSION && isLimitReached(sale)) {
            if (std::find(owned.begin(), owned.end(), sale.sale_object_id) != owned.end()) continue;
            owned.push_back(sale.sale_object_id);
        }
        _activeSales.push_back(sale);
    }
    for (const auto& [effect, sale] : upgrades) _activeSales.push_back(sale);
    sortSales();
    return int(_activeSales.size());
}

bool ShopScreen::isListed(const SaleItemStruct& sale) const {
    const std::string &tab = getActiveTab(), &type = sale.sale_type;
    LoadersManager& tables = *_core->getLoadersManager();
    InventoryManager& owned = *_core->getInventoryManager();
    if (sale.shop_id != (tab == TAB_MATERIAL_SELL ? MATERIAL_SELLER : SHOP)) return false;
    // The test for an empty list has to precede front(). The material must also be in his
    // possession, so the tab lists only what he can hand over.
    if (tab == TAB_MATERIAL_SELL) return type == ItemType::MATERIAL && !sale.saleRequirements.empty() && owned.hasItem(ItemType::MATERIAL, sale.saleRequirements.front().object_id, 1);
    CampSkin skin = isCampSkinAvailable(*_core, sale.sale_req_type, sale.sale_req_object);
    // On their own tab buildings of the next region are shown although locked; in the news the
    // camp skin must be available.
    if (type == ItemType::BUILDING) return tab == TAB_BUILDING ? skin != CAMPSKIN_LOCK && isBuildingListed(sale) : skin == CAMPSKIN_OK && canShowInNewsTab(sale);
    if (skin != CAMPSKIN_OK && (type != ItemType::MATERIAL || skin != CAMPSKIN_REGION_LOCK)) return false;
    bool isNews = canShowInNewsTab(sale);
    if (type == ItemType::MURRO_SKIN) return tab == TAB_SKINS || isNews;
    // What gives stamina belongs to the usables, the rest, such as potions, to the extras. In the
    // news both appear.
    if (type == ItemType::USABLE) return isNews || tab == (tables.getUsablesLoader()->getAction(sale.sale_object_id) == InventoryManager::ADD_STAMINA ? TAB_USABLE : TAB_EXTRAS);
    if (tab != TAB_EXTRAS && !isNews) return false;
    if ((type == ItemType::EXTENSION || type == ItemType::EXTRA) && tables.getExtrasLoader()->getHideTablet(sale.sale_object_id) == 1) return false;
    // Levels are bought one after another: with level 2 owned, level 3 passes and level 4 does
    // not.
    return type != ItemType::PASSIVE_EFFECT_EXTENSION || owned.getPassiveEffectLevel(sale.sale_object_id) >= sale.sale_object_level - 1;
}

bool ShopScreen::isBuildingListed(const SaleItemStruct& sale) const {
    using Filter = BuildingFilter;
    constexpr int KINDS = Filter::STORAGE | Filter::REGEN, SIZES = Filter::SIZE2 | Filter::SIZE3 | Filter::SIZE4;
    int filter = getBuildingFilter(), id = sale.sale_object_id;
    // A group in which nothing is chosen counts as wholly chosen. With SIZE2 alone, both kinds are
    // shown, but only in that size.
    if (!(filter & KINDS)) filter |= KINDS;
    if (!(filter & SIZES)) filter |= SIZES;
    BuildingsLoaderCSV* table = _core->getLoadersManager()->getBuildingsLoader();
    // A building with other than 2, 3 or 4 rows gets no size bit and is therefore never listed on
    // this tab.
    int rows = table->getRows(id), size = rows == 2 ? Filter::SIZE2 : rows == 3 ? Filter::SIZE3 : rows == 4 ? Filter::SIZE4 : 0;
    bool isOfKind = (filter & Filter::STORAGE && table->getMaxStamina(id)) || (filter & Filter::REGEN && table->getStaminaReg(id));
    return isOfKind && filter & size && isForRegionOrEvent(sale);
}

bool ShopScreen::isForRegionOrEvent(const SaleItemStruct& sale) const {
    // The clamp keeps the loop within the eight region bits. With last region 3, the bits of
    // REGIONS[0] to REGIONS[2] are set.
    int filter = getBuildingFilter(), reached = std::clamp(_core->getDataManager()->getLastRegion(), 0, 8), regions = 0;
    for (int i = 0; i < reached; ++i) regions |= BuildingFilter::REGIONS[i];
    if (!(filter & regions)) filter |= regions;            // none chosen: all that he knows
    if (sale.event_id) return filter & BuildingFilter::REGION_EVENT;
    // A result below 1 counts as region 1 and one above 8 as region 8, which keeps the index
    // between 0 and 7.
    int region = std::max(1, _core->getGameManagers()->getRegionsManager()->getRegionBySkin(sale.sale_req_object));
    return filter & BuildingFilter::REGIONS[std::min(region, 8) - 1];
}

bool ShopScreen::canShowInNewsTab(const SaleItemStruct& sale) const {
    return getActiveTab() == TAB_NEWS && (sale.event_id || sale.version_id >= _core->getLoadersManager()->getConfigsLoader()->getContentVer() - 1);
}

/// Buildings by their strength, those that he can have first; the news by their age; all else as the table says.
void ShopScreen::sortSales() {
    // Keys sort upwards, so a minus puts the greatest first, and false comes before true. The sort
    // is stable: equal keys keep the order in which listItems added them.
    auto sort = [this](auto key) { std::stable_sort(_activeSales.begin(), _activeSales.end(), [&](const SaleItemStruct& a, const SaleItemStruct& b) { return key(a) < key(b); }); };
    if (getActiveTab() == TAB_BUILDING) {
        BuildingsLoaderCSV* table = _core->getLoadersManager()->getBuildingsLoader();
        sort([&](const SaleItemStruct& sale) {
            // The lock outweighs strength: a weak building that is open stands before a strong one
            // that is locked.
            return std::tuple(getLock(sale) != 0, -table->getStaminaRegPerColumn(sale.sale_object_id), -table->getMaxStaminaPerColumn(sale.sale_object_id), -sale.order_id);
        });
    } else if (getActiveTab() == TAB_NEWS) {
        static const std::vector<std::string> kinds = {ItemType::TOKEN, ItemType::EXTENSION, ItemType::MATERIAL, ItemType::USABLE, ItemType::BUILDING};
        sort([&](const SaleItemStruct& sale) {
            // Sales without an event precede those with one, then higher event ids and newer
            // versions lead. A type not in kinds gets the position after the last, here 5, and so
            // follows the five named ones.
            return std::tuple(getLock(sale) != 0, sale.event_id != 0, -sale.event_id, -sale.version_id, std::find(kinds.begin(), kinds.end(), sale.sale_type) - kinds.begin(), -sale.order_id);
        });
    } else {
        sort([](const SaleItemStruct& sale) { return std::pair(sale.order_id, sale.sale_id); });
    }
}

// What counts as the limit depends on the type: a skin or extension is used up once owned, an
// effect once its level is reached, a building by the number held. Only the remaining types use
// the sale's own limit, where 0 means none.
bool ShopScreen::isLimitReached(const SaleItemStruct& sale) const {
    InventoryManager& owned = *_core->getInventoryManager();
    if (sale.sale_type == ItemType::MURRO_SKIN) return _core->getGameManagers()->getMurroSkinManager()->isSkinOwned(sale.sale_object_id);
    if (sale.sale_type == ItemType::EXTENSION) return owned.hasItem(ItemType::EXTENSION, sale.sale_object_id, 1);
    if (sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION) return owned.getPassiveEffectLevel(sale.sale_object_id) >= sale.sale_object_level;
    if (sale.sale_type == ItemType::BUILDING) {
        int limit = _core->getLoadersManager()->getBuildingsLoader()->getLimit(sale.sale_object_id);
        return limit > 0 && owned.getBuildingCount(sale.sale_object_id) >= limit;
    }
    return sale.limit > 0 && owned.getSaleBought(sale.sale_id, sale.offer) >= sale.limit;
}

// Food: for the store, or eaten at once

void ShopScreen::setEatFilter(bool eat) {
    // A touch that is part of a drag must not switch the filter, and a second tap on the active
    // one does nothing.
    if (_activeEatFilter == eat || DragController::isDragging()) return;
    // The flag is set before the two calls below, as the toggles and the button labels are both
    // drawn from it.
    _activeEatFilter = eat;
    _core->getSoundManager()->playSound(SoundManager::SND_BTN_2);
    refreshFilters();
    invalidate(false);
}

void ShopScreen::refreshFilters() {
    for (const auto& [toggle, isOn] : {std::pair("storeFilter", !_activeEatFilter), {"eatFilter", _activeEatFilter}})
        if (GUIElement* element = getGUIElement(toggle)) element->setSkin(GUISkinManager::getSkin(isOn ? "shop_filter_on" : "shop_filter_off"));
}
