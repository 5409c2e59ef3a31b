#include "game/player/shop/ShopScreen.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ProductionsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/hud/HudButton.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionState.h"
#include "game/player/shop/OffersManager.h"
#include "game/player/shop/SaleCards.h"
#include "game/player/shop/ShopEvents.h"
#include "game/player/shop/Shopkeeper.h"
#include "game/player/unlocks/MurroSkinManager.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/player/unlocks/SpecialWeeksManager.h"
#include "game/screens/CalendarChanged.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>
#include <map>
#include <tuple>

static const Register<ShopScreen, CardsScreen> registered("ShopScreen", [](auto& c) {
    c.template members<&ShopScreen::storeFilterMouse_handler, &ShopScreen::eatFilterMouse_handler,
                       &ShopScreen::changeMaterialFilter>();
});

static constexpr int SHOP = 0, MATERIAL_SELLER = 1;

// The special offers have a button of their own, as long as there are some.

static int getOffersTimeLeft(const Core& core) {
    OffersManager* offers = core.getGameManagers() ? core.getGameManagers()->getOffersManager() : nullptr;
    return offers ? std::max(0, int(offers->getSpecialOfferFinishTime() - ServerTime::getTimestamp())) : 0;
}

static const HudButton::Register
    offers({.name = "offerButton",
            .icon = "ico_offer",
            .isShown =
                [](Core& core) {
                    return HudButton::isInCamp(core) && getOffersTimeLeft(core) > 0 &&
                           core.getInventoryManager()->getLevel() >= ShopScreen::OFFER_MIN_LEVEL;
                },
            .open =
                [](Core& core) {
                    core.showScreen(ScreenType::SHOP, Dynamic::object({{"activeTab", ShopScreen::TAB_OFFER}}));
                },
            .getText = [](Core& core) { return LocalizationManager::formatTime(getOffersTimeLeft(core)); },
            .getClip = [](Core& core) -> std::string { // it moves for who has been away since they began
                int start = core.getGameManagers()->getOffersManager()->getSpecialOfferStartTime();
                return Session::lastAction < start ? "gui/special_offer/so_button" : "";
            }});

Ref<ScreenAssetWrapper> ShopScreen::getAssetWrapperInstance() {
    return make<ScreenAssetWrapper>(_core, "ShopAssetWrapper");
}
std::string ShopScreen::getTopTitle() const { return LocalizationManager::trans("MOB006"); }

void ShopScreen::setup(Core* core) {
    CardsScreen::setup(core);
    core->getEventAggregator()->Register<CalendarChanged>(
        bind(this, [this](const CalendarChanged&) { calendarChanged(); }));
}

/// What an event brings is sold until its shop days end, and the merchant leaves with his week.
void ShopScreen::calendarChanged() {
    if (!isShown() || isHidden()) return;
    if (getActiveTab() == TAB_MATERIAL_SELL && !_core->getGameManagers()->getSpecialWeeksManager()->getMaterialSeller())
        return _core->showScreen(ScreenType::CAMP_UPPER,
                                 Dynamic::object({{"showWarning", LocalizationManager::trans("SHP045")}}));
    loadShopItems();
    filterItems();
}

void ShopScreen::showStart() {
    _shopkeeper = make<Shopkeeper>(_core);
    _sales = make<SaleCards>(_core, _assetWrapper, _shopkeeper);
    loadShopItems();
    std::string wanted = readText(_data["activeTab"]);
    bool isHungry = !_data["fromNoEnergyPopup"].isNull();
    if (isHungry && !_data["back"].toBool()) wanted = TAB_USABLE;
    std::vector<std::string> tabs = {TAB_BUILDING, TAB_USABLE, TAB_EXTRAS, TAB_SKINS, TAB_OFFER, TAB_NEWS};
    bool hasSkins = std::any_of(_shopItemsAll.begin(), _shopItemsAll.end(),
                                [](const SaleItemStruct& sale) { return sale.sale_type == ItemType::MURRO_SKIN; });
    if (!hasSkins || !_core->isUnlockedUI(TAB_SKINS) ||
        !_core->getGameManagers()->getMurroSkinManager()->areSkinsEnabled())
        std::erase(tabs, TAB_SKINS);
    if (wanted == TAB_MATERIAL_SELL) tabs = {TAB_MATERIAL_SELL};
    else if (isHungry && !_core->isTutorialFinished()) tabs = {TAB_USABLE};
    if (!contains(tabs, wanted)) wanted = contains(tabs, getActiveTab()) ? getActiveTab() : tabs.front();
    showCards("assets/shop/shop_prototype.xml", tabs, wanted);
    refreshFilters();
}

void ShopScreen::hideStart() {
    _sales->dispose();
    _shopkeeper->dispose();
    _activeSales.clear();
    _shopItemsAll.clear();
    CardsScreen::hideStart();
}

void ShopScreen::tabOpened(const std::string& tab) {
    static const std::map<std::string, const char*> names = {{TAB_BUILDING, "shop_equipment"},
                                                             {TAB_USABLE, "shop_consumables"},
                                                             {TAB_EXTRAS, "shop_extra"},
                                                             {TAB_SKINS, "shop_costumes"},
                                                             {TAB_OFFER, "shop_offer"},
                                                             {TAB_NEWS, "shop_whats_new"},
                                                             {TAB_MATERIAL_SELL, "shop_material_seller"}};
    if (auto name = names.find(tab); name != names.end()) DWHEvents::sendShopOpened(name->second, "");
    _core->getEventAggregator()->Trigger(ShopTabOpened{tab});
}

void ShopScreen::tabShown() {
    GameHelper::setTextModel(
        getGUIElement("noItemsText"),
        getActiveTab() == TAB_OFFER && _core->getInventoryManager()->getLevel() < OFFER_MIN_LEVEL
            ? LocalizationManager::trans("MOB047", {OFFER_MIN_LEVEL}) + "\n" + LocalizationManager::trans("MOB048")
            : LocalizationManager::trans(getActiveTab() != TAB_MATERIAL_SELL                  ? "MOB007"
                                         : _currentMaterialSellerFilter == FILTER_INGREDIENTS ? "MOB307"
                                                                                              : "MOB253"));
    if (int sale = readInt(_data["scrollToSale"])) scrollOnItem(std::to_string(sale));
}

GUIElement* ShopScreen::scrollOnItem(const std::string& saleId) {
    if (isChangingTab()) return nullptr;
    int id = parseInt(saleId).value_or(0);
    auto sale = std::find_if(_activeSales.begin(), _activeSales.end(),
                             [id](const SaleItemStruct& entry) { return entry.sale_id == id; });
    if (sale == _activeSales.end()) return nullptr;
    auto isWanted = [&](int item) { return _activeSales[size_t(item)].sale_id == id; };
    if (hasMixedCards() || !getCard(isWanted)) scrollToItem(int(sale - _activeSales.begin()));
    return getCard(isWanted);
}

// What is sold

void ShopScreen::loadShopItems() {
    _shopItemsAll.clear();
    SalesLoaderCSV* table = _core->getLoadersManager()->getSalesLoader();
    for (int id : table->getKeys())
        if (_shopkeeper->rules.isOffered(id, SalesPlace::SHOP)) _shopItemsAll.push_back(table->getSale(id));
}

/// In the order of their manager. They are sold at other prices than the rest, and for a while.
std::vector<SaleItemStruct> ShopScreen::getOffers() const {
    if (_core->getInventoryManager()->getLevel() < OFFER_MIN_LEVEL) return {};
    return _core->getGameManagers()->getOffersManager()->filterSales(*_core);
}

void ShopScreen::update_protected(double deltaMs) {
    CardsScreen::update_protected(deltaMs);
    GUIElement* holder = getGUIElement("countdownHolder");
    if (!holder) return;
    int finish = _core->getGameManagers()->getOffersManager()->getSpecialOfferFinishTime();
    bool isShown = getActiveTab() == TAB_OFFER && !_activeSales.empty();
    double left = finish - ServerTime::getTimestamp();
    bool areThese = finish == _offersUntil && left >= 0;
    holder->setVisible(isShown && areThese);
    if (isShown && areThese)
        GameHelper::setTextModel(getGUIElement("countdown"), LocalizationManager::formatTime(int(left)));
    else if (isShown && !isChangingTab()) showTab(TAB_OFFER, {.force = true}); // others may have come
}

int ShopScreen::listItems() {
    if (getActiveTab() == TAB_OFFER) {
        _activeSales = getOffers();
        _offersUntil = _core->getGameManagers()->getOffersManager()->getSpecialOfferFinishTime();
        return int(_activeSales.size());
    }
    std::vector<SaleItemStruct> listed = _shopItemsAll;
    std::erase_if(listed, [this](const SaleItemStruct& sale) { return !isListed(sale); });
    _activeSales = _shopkeeper->rules.chooseLevels(listed);
    sortSales();
    return int(_activeSales.size());
}

/// What no tab names belongs to the shop of an event.
bool ShopScreen::isListed(const SaleItemStruct& sale) const {
    const std::string &tab = getActiveTab(), &type = sale.sale_type;
    InventoryManager& owned = *_core->getInventoryManager();
    if (sale.shop_id != (tab == TAB_MATERIAL_SELL ? MATERIAL_SELLER : SHOP)) return false;
    if (tab == TAB_MATERIAL_SELL)
        return type == ItemType::MATERIAL && !sale.saleRequirements.empty() &&
               owned.hasItem(ItemType::MATERIAL, sale.saleRequirements.front().object_id, 1) && itemIsInFilter(sale);
    bool isNews = canShowInNewsTab(sale);
    if (type == ItemType::BUILDING && tab == TAB_BUILDING) // newcomers see only what they can have
        return isBuildingListed(sale) && (_core->isTutorialFinished() || !_shopkeeper->rules.getLock(sale));
    SaleRules::CampSkin skin = SaleRules::isCampSkinAvailable(*_core, sale.sale_req_type, sale.sale_req_object);
    if (skin != SaleRules::CAMPSKIN_OK && (type != ItemType::MATERIAL || skin != SaleRules::CAMPSKIN_REGION_LOCK))
        return false;
    if (type == ItemType::BUILDING) return isNews;
    if (type == ItemType::MURRO_SKIN) return tab == TAB_SKINS || isNews;
    if (type == ItemType::USABLE) {
        const std::string action = _core->getLoadersManager()->getUsablesLoader()->getAction(sale.sale_object_id);
        return (action == InventoryManager::ADD_STAMINA && (tab == TAB_USABLE || isNews)) ||
               (action == InventoryManager::SPEEDUP_CTRL && (tab == TAB_EXTRAS || isNews));
    }
    static const std::vector<std::string> extras = {ItemType::MATERIAL, ItemType::EXTENSION, ItemType::EXTRA,
                                                    ItemType::TOKEN, ItemType::PASSIVE_EFFECT_EXTENSION};
    return (tab == TAB_EXTRAS || isNews) && contains(extras, type);
}

bool ShopScreen::isBuildingListed(const SaleItemStruct& sale) const {
    using Filter = BuildingFilter;
    constexpr int KINDS = Filter::STORAGE | Filter::REGEN, SIZES = Filter::SIZE2 | Filter::SIZE3 | Filter::SIZE4;
    int filter = getBuildingFilter(), id = sale.sale_object_id;
    if (!(filter & KINDS)) filter |= KINDS;
    if (!(filter & SIZES)) filter |= SIZES;
    BuildingsLoaderCSV* table = _core->getLoadersManager()->getBuildingsLoader();
    int rows = table->getRows(id), size = rows == 2   ? Filter::SIZE2
                                          : rows == 3 ? Filter::SIZE3
                                          : rows == 4 ? Filter::SIZE4
                                                      : 0;
    bool isOfKind =
        (filter & Filter::STORAGE && table->getMaxStamina(id)) || (filter & Filter::REGEN && table->getStaminaReg(id));
    return isOfKind && filter & size && isForRegionOrEvent(sale);
}

bool ShopScreen::isForRegionOrEvent(const SaleItemStruct& sale) const {
    int filter = getBuildingFilter(), reached = std::clamp(_core->getDataManager()->getLastRegion(), 0, 8), regions = 0;
    for (int i = 0; i < reached; ++i) regions |= BuildingFilter::REGIONS[i];
    if (!(filter & regions)) filter |= regions; // none chosen: all that he knows
    if (sale.event_id) return filter & BuildingFilter::REGION_EVENT;
    int region = std::max(1, _core->getGameManagers()->getRegionsManager()->getRegionBySkin(sale.sale_req_object));
    return filter & BuildingFilter::REGIONS[std::min(region, 8) - 1];
}

bool ShopScreen::canShowInNewsTab(const SaleItemStruct& sale) const {
    return getActiveTab() == TAB_NEWS &&
           (sale.event_id || sale.version_id >= _core->getLoadersManager()->getConfigsLoader()->getContentVer() - 1);
}

/// Buildings by their strength, those that he can have first; the news by their age; all else as the table says, with the
/// upgrades at the end.
void ShopScreen::sortSales() {
    auto sort = [this](auto key) {
        std::stable_sort(_activeSales.begin(), _activeSales.end(),
                         [&](const SaleItemStruct& a, const SaleItemStruct& b) { return key(a) < key(b); });
    };
    if (getActiveTab() == TAB_BUILDING) {
        BuildingsLoaderCSV* table = _core->getLoadersManager()->getBuildingsLoader();
        sort([&](const SaleItemStruct& sale) {
            return std::tuple(_shopkeeper->rules.getLock(sale) != 0,
                              -table->getStaminaRegPerColumn(sale.sale_object_id),
                              -table->getMaxStaminaPerColumn(sale.sale_object_id), -sale.order_id);
        });
    } else if (getActiveTab() == TAB_NEWS) {
        static const std::vector<std::string> kinds = {ItemType::TOKEN, ItemType::EXTENSION, ItemType::MATERIAL,
                                                       ItemType::USABLE, ItemType::BUILDING};
        StoriesLoaderCSV* events = _core->getLoadersManager()->getStoriesLoader();
        sort([&](const SaleItemStruct& sale) {
            int start = sale.event_id ? events->getStart(sale.event_id) : 0;
            return std::tuple(_shopkeeper->rules.getLock(sale) != 0, sale.event_id != 0, -start, -sale.event_id,
                              -sale.version_id, std::find(kinds.begin(), kinds.end(), sale.sale_type) - kinds.begin(),
                              -sale.order_id);
        });
    } else {
        sort([](const SaleItemStruct& sale) {
            return std::tuple(sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION, sale.order_id, sale.sale_id);
        });
    }
}

// Food: for the store, or eaten at once

void ShopScreen::setEatFilter(bool eat) {
    if (_activeEatFilter == eat) return;
    _activeEatFilter = eat;
    _core->getSoundManager()->playSound(SoundManager::SND_BTN_2);
    refreshFilters();
    invalidate(false);
}

void ShopScreen::refreshFilters() {
    for (const auto& [toggle, isOn] : {std::pair("storeFilter", !_activeEatFilter),
                                       {"eatFilter", _activeEatFilter},
                                       {"filter_all_icon", _currentMaterialSellerFilter == FILTER_ALL},
                                       {"filter_materials_icon", _currentMaterialSellerFilter == FILTER_MATERIALS},
                                       {"filter_ingredients_icon", _currentMaterialSellerFilter == FILTER_INGREDIENTS}})
        if (GUIElement* element = getGUIElement(toggle))
            element->setSkin(GUISkinManager::getSkin(isOn ? "shop_filter_on" : "shop_filter_off"));
}

// The material seller: all, or what the kitchen needs

void ShopScreen::changeMaterialFilter(const GMouseInput& input) {
    static const std::map<std::string, int> filters = {
        {"filter_all", FILTER_ALL}, {"filter_materials", FILTER_MATERIALS}, {"filter_ingredients", FILTER_INGREDIENTS}};
    auto* element = dynamic_cast<GUIElement*>(input.target.get());
    auto filter = element ? filters.find(element->getName()) : filters.end();
    if (filter == filters.end()) return;
    _currentMaterialSellerFilter = filter->second;
    _core->getSoundManager()->playSound(SoundManager::SND_BTN_2);
    refreshFilters();
    filterItems();
    tabShown();
}

bool ShopScreen::itemIsInFilter(const SaleItemStruct& sale) const {
    return _currentMaterialSellerFilter != FILTER_INGREDIENTS || isInCookingRecipe(sale);
}

bool ShopScreen::isInCookingRecipe(const SaleItemStruct& sale) const {
    ProductionsLoaderCSV& table = *_core->getLoadersManager()->getProductionLoader();
    return std::ranges::any_of(table.getKeys(), [&](int id) {
        return table.getType(id) == ProductionType::TYPE_RECIPE &&
               std::ranges::count(table.getRequirements(id), sale.saleRequirements.front().object_id,
                                  &ItemDef::object_id);
    });
}

// Cards

bool ShopScreen::hasMixedCards() const {
    return getActiveTab() == TAB_NEWS || getActiveTab() == TAB_OFFER || getActiveTab() == TAB_EXTRAS;
}

std::string ShopScreen::getCardPrototype(int item) const {
    if (hasMixedCards() && item < int(_activeSales.size())) return _sales->getPrototype(_activeSales[size_t(item)]);
    std::string tab = getActiveTab();
    return "assets/shop/shop_" +
           std::string(tab == TAB_BUILDING        ? "building"
                       : tab == TAB_USABLE        ? "usable"
                       : tab == TAB_MATERIAL_SELL ? "material_sell"
                                                  : "extras") +
           "_card_prototype.xml";
}

void ShopScreen::initCard(Card& card) {
    addButton(card, "button", [this](Card& tapped) { buy(tapped); });
    addButton(card, "buttonMultiple", [this](Card& tapped) {
        SaleItemStruct sale = getSale(tapped);
        if (int sold = _shopkeeper->sellMultiple(sale)) wasBought(sale, tapped, sold * sale.amount);
    });
}

/// Pictures wait until the strip rests.
void ShopScreen::fillCard(Card& card, bool loadAsset) {
    _shopkeeper->isEaten = _activeEatFilter && getActiveTab() == TAB_USABLE;
    _sales->showImage = [&](GUIElement&, const std::string& asset, double width, const std::string& folder) {
        showImage(card, asset, width, loadAsset, folder);
    };
    _sales->fill(*card.element, getSale(card));
}

void ShopScreen::buy(const Card& card) {
    _shopkeeper->buy(getSale(card), bind(this, [this, sale = getSale(card), card] {
                         if (!isHidden()) wasBought(sale, card, sale.amount);
                     }));
}

/// An offer that is sold out leaves its place. The material seller's cards stay: quick taps would sell the next one.
void ShopScreen::wasBought(const SaleItemStruct& sale, const Card& card, int amount) {
    std::string icon = _core->getLoadersManager()->getObjectMobileAsset(sale.sale_object_id, sale.sale_type);
    bool isUpgrade = sale.sale_type == ItemType::PASSIVE_EFFECT_EXTENSION;
    if (sale.sale_type != ItemType::MURRO_SKIN)
        flyOut(card, icon, false, amount, isUpgrade && icon.empty() ? "GUI3781" : "");
    if (!isUpgrade && getActiveTab() != TAB_OFFER) return invalidate(false);
    filterItems();
}
