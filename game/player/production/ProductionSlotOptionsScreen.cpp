#include "game/player/production/ProductionSlotOptionsScreen.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/input/GPointer.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ProductionsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/production/ProductionCargo.h"
#include "game/player/production/ProductionFilters.h"
#include "game/player/production/ProductionScreen.h"
#include "game/player/shop/PriceList.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/player/unlocks/SpecialWeeks.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/CalendarChanged.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include "gui/scroll/SlideController.h"
#include <algorithm>

static const Register<ProductionSlotOptionsScreen, AbstractScreen>
    registered("ProductionSlotOptionsScreen", [](auto& c) {
        c.method("scrollMouseDown_handler", &ProductionSlotOptionsScreen::scrollMouseDown_handler);
        c.method("backMouseUp_handler", &ProductionSlotOptionsScreen::backMouseUp_handler);
    });

namespace {

constexpr int GAP_H = 35, CARAVAN_TICKET = 347, EDGE = 40;
constexpr int OPEN = 0, LEVEL = 1, REGION = 2; // locks

std::string trans(const char* key) { return LocalizationManager::trans(key); }

} // namespace

/// What differs between the kinds.
struct ProductionSlotOptionsScreen::Mode {
    std::string kind;
    const std::string& parent;
    const char *title, *hint, *shop;
    void (DataManager::*activate)(int);
};

const ProductionSlotOptionsScreen::Mode& ProductionSlotOptionsScreen::mode() const {
    static const Mode modes[] = {{ProductionType::TYPE_CARAVAN, ScreenType::PRODUCTION_CARAVAN, "MOB150", "MOB069",
                                  "caravan_destinations", &DataManager::activateDestination},
                                 {ProductionType::TYPE_KITCHEN, ScreenType::PRODUCTION_KITCHEN, "MOB149", "MOB067",
                                  "kitchen_recipes", &DataManager::activateRecipe},
                                 {ProductionType::TYPE_METALURG, ScreenType::PRODUCTION_METALURG, "MOB151", "MOB068",
                                  "foundry_alloys", &DataManager::activateAlloy}};
    for (const Mode& known : modes)
        if (known.kind == getData()["mode"].toText()) return known;
    return modes[0];
}

ProductionManager* ProductionSlotOptionsScreen::production() const {
    return _core->getGameManagers()->getProductionManager();
}
/// It shows the same pictures as the screen below, and shares them.
Ref<ScreenAssetWrapper> ProductionSlotOptionsScreen::getAssetWrapperInstance() {
    auto* shared = getData()["wrapper"].to<ScreenAssetWrapper>();
    return shared ? Ref<ScreenAssetWrapper>(shared)
                  : Ref<ScreenAssetWrapper>(make<ProductionAssetWrapper>(_core.get()));
}

std::string ProductionSlotOptionsScreen::getTopTitle() const { return trans(mode().title); }
std::string ProductionSlotOptionsScreen::getParentType() const { return mode().parent; }

// Showing

void ProductionSlotOptionsScreen::initBeforeFirstShow_custom() {
    setupUI();
    _core->getEventAggregator()->Register<CalendarChanged>(bind(this, [this](const CalendarChanged&) { renewList(); }));
}

void ProductionSlotOptionsScreen::showStart() {
    setContent("assets/production/production_slot_prototype.xml");
    _prototypeInstance->setState(mode().kind);
    GameHelper::setTextModel(getGUIElement("productionHintText"), trans(mode().hint));
    int region = _core->getDataManager()->getLastRegion();
    if (GUIElement* header = getGUIElement("header"))
        if (auto* skin = dynamic_cast<AssetSkin*>(header->getSkin())) {
            skin->attachAsset(_assetWrapper->createAsset(
                _core->getGameManagers()->getRegionsManager()->getProductionHeaderAsset(region, mode().kind), false,
                "graphics/gui/"));
            skin->setScale(2);
        }
    _btnBack = Button::create(getGUIElement("btn_back"), bind(this, [this] { handleSystemBackButton(); }), _core);
    _btnFilter =
        Button::create(getGUIElement("btn_filter"), bind(this, [this] { toggleRegionFiltersVisibility(); }), _core);
    _filters = make<ProductionFilters>(mode().kind, region);
    if (!_core->isTutorialFinished()) _filters->add(1);
    _core->setTitle(getTopTitle());
    createList();
    buildList();
    if (double place = _places[mode().kind]) scrollTo(place); // where he has left it
    showEnd();
    DWHEvents::sendShopOpened(mode().shop, "");
}

int ProductionSlotOptionsScreen::getRoom() const {
    const GViewport& view = getCamera()->getViewport();
    return int(view.getVisibleWidth() / 500 + 3);
}

void ProductionSlotOptionsScreen::fitScreen() {
    if (!_slide) return;
    double place = getGUIElement("list")->getAnchorX();
    if (int(_cards.size()) != getRoom()) {
        createList();
        buildList();
    }
    scrollTo(place);
}

void ProductionSlotOptionsScreen::scrollTo(double place) {
    _slide->setPlace(place, int(getCamera()->getViewport().getVisibleWidth()));
}

/// What a week makes of times and amounts, and what an event brings, ends while he chooses.
void ProductionSlotOptionsScreen::renewList() {
    if (!_slide) return;
    double place = getGUIElement("list")->getAnchorX();
    buildList();
    scrollTo(place);
    getGUIElement("list")->renew();
}

/// As many cards as the screen has room for, and one that comes into view.
void ProductionSlotOptionsScreen::createList() {
    for (const Ref<Button2>& button : std::exchange(_cardButtons, {})) button->dispose();
    _cards.clear();
    GUIElement* list = getGUIElement("list");
    list->disposeChildren();
    int count = getRoom();
    for (int i = 0; i < count; ++i) {
        Ref<GUIElement> card = _assetWrapper->createGUIElement("assets/production/production_slot_card_prototype.xml");
        list->addChild(card);
        _cards.push_back(card);
        if (GUIElement* send = card->getChildByName("cardSendButton", true))
            _cardButtons.push_back(Button2::create(i, send, bind(this, &ProductionSlotOptionsScreen::sendCard), _core));
        if (GUIElement* activate = card->getChildByName("cardActivateButton", true))
            _cardButtons.push_back(
                Button2::create(i, activate, bind(this, &ProductionSlotOptionsScreen::activateCard), _core));
    }
}

void ProductionSlotOptionsScreen::buildList() {
    if (GUIElement* banner = getGUIElement("banner_1a1"))
        banner->setVisible(SpecialWeeks::isRunning(SpecialWeeks::PRODUCTION));
    fillList();
    std::vector<GUIElement*> cards(_cards.begin(), _cards.end());
    if (_slide) _slide->dispose();
    getGUIElement("list")->setAnchorX(0);
    _slide = make<SlideController>(getGUIElement("list"), cards, bind(this, &ProductionSlotOptionsScreen::refreshCard),
                                   int(cards.front()->getPreferredWidth()) + GAP_H, int(_items.size()),
                                   SlideController::MODE_HORIZONTAL, EDGE + GameHelper::getNotchOffset(*_core));
    for (GUIElement* card : cards) card->setVisible(false);
    _slide->invalidate(false);
    _assetWrapper->loadAssets();
}

void ProductionSlotOptionsScreen::hideStart() {
    _places[mode().kind] = getGUIElement("list")->getAnchorX();
    if (_slide) _slide->dispose();
    _slide = nullptr;
    for (std::vector<Ref<Button2>>* buttons : {&_cardButtons, &_filterButtons})
        for (const Ref<Button2>& button : std::exchange(*buttons, {})) button->dispose();
    for (Ref<Button>* button : {&_btnBack, &_btnFilter}) {
        if (*button) (*button)->dispose();
        *button = nullptr;
    }
    for (const Ref<GUIElement>& card : std::exchange(_cards, {})) card->dispose();
    _items.clear();
    _filters = nullptr;
    _assetWrapper = nullptr; // the next kind brings its own, and may do so right now
    hideEnd();
}

bool ProductionSlotOptionsScreen::handleSystemBackButton() {
    GPointer::letGoOn(); // the next arrow back lies there, too
    return _core->back(false);
}

bool ProductionSlotOptionsScreen::closePanel() {
    GUIElement* filters = getGUIElement("filter_popup");
    bool isOpen = filters && filters->isVisible() && !isPaused();
    if (isOpen) filters->setVisible(false);
    return isOpen;
}

void ProductionSlotOptionsScreen::scrollMouseDown_handler(const GMouseInput& input) {
    const GViewport& view = getCamera()->getViewport();
    if (!_slide) return;
    DragController* drag = _slide->onMouseDown_handler(0, int(view.getVisibleWidth()), view.zoom, int(input.contextX));
    // maybe the screen has closed under the finger
    if (drag)
        drag->onDragFinished.add(bind(this, [this] {
            if (_assetWrapper) _assetWrapper->loadAssets();
        }));
}

// What there is to choose, in its order

bool ProductionSlotOptionsScreen::isShown(const ProductionItemDef& item) const {
    bool isCaravan = mode().kind == ProductionType::TYPE_CARAVAN,
         needsTicket = isCaravan && item.hasItemInRequirements(ItemType::MATERIAL, CARAVAN_TICKET),
         hasTicket = !needsTicket || _filters->has(ProductionFilters::CARAVAN_TICKET_FILTER);
    if (getEventId(item)) return hasTicket && isShownOfEvent(item);
    if (needsTicket && _filters->isOnly(ProductionFilters::CARAVAN_TICKET_FILTER)) return true;
    return _filters->has(std::max(1, item.getRegionID())) && hasTicket;
}

/// It comes with its event, for the region in which the player has that.
bool ProductionSlotOptionsScreen::isShownOfEvent(const ProductionItemDef& item) const {
    if (!production()->isOffered(item)) return false;
    if (mode().kind != ProductionType::TYPE_CARAVAN && !_filters->has(ProductionFilters::EVENT_REGION)) return false;
    int region = item.getRegionID(), here = _core->getDataManager()->getLastRegion();
    return region < 1 || _filters->isOnly(ProductionFilters::EVENT_REGION) || (region == here && _filters->has(here));
}

int ProductionSlotOptionsScreen::getEventId(const ProductionItemDef& item) const {
    return std::max(0, _core->getLoadersManager()->getProductionLoader()->getEventId(item.getDefId()));
}

bool ProductionSlotOptionsScreen::hasMaterials(const ProductionItemDef& item) const {
    const std::vector<ItemDef>& needed = item.getRequirements();
    return std::all_of(needed.begin(), needed.end(), [&](const ItemDef& material) {
        return _core->getInventoryManager()->hasItem(material.type, material.object_id, material.amount);
    });
}

/// First what a running event brings, then what belongs to this region, then others, and among these first what there are
/// materials for. What the player's level doesn't allow yet comes last.
void ProductionSlotOptionsScreen::fillList() {
    enum Group { EVENT, HERE, ELSEWHERE, OLD_EVENT, SHORT, SHORT_OLD_EVENT, LOCKED, GROUPS };
    std::vector<Ref<ProductionItemDef>> groups[GROUPS];
    int region = _core->getDataManager()->getLastRegion(), level = _core->getInventoryManager()->getLevel();
    for (const Ref<ProductionItemDef>& item : production()->getItems(mode().kind)) {
        item->setLocked(item->getRegionID() > region ? REGION : item->getReqLevel() > level ? LEVEL : OPEN);
        if (item->getLocked() == REGION || !isShown(*item)) continue;
        bool isShort = mode().kind == ProductionType::TYPE_KITCHEN && !hasMaterials(*item);
        int event = getEventId(*item);
        groups[item->getLocked() == LEVEL                                  ? LOCKED
               : event && _core->getStoriesManager()->isStoryActive(event) ? EVENT
               : event                                                     ? isShort ? SHORT_OLD_EVENT : OLD_EVENT
               : item->getRegionID() == region                             ? HERE
               : isShort                                                   ? SHORT
                                                                           : ELSEWHERE]
            .push_back(item);
    }
    auto byRegion = [](const Ref<ProductionItemDef>& a, const Ref<ProductionItemDef>& b) {
        return ProductionItemDef::compareByRegion(*a, *b);
    };
    std::sort(groups[ELSEWHERE].begin(), groups[ELSEWHERE].end(), byRegion);
    std::sort(groups[SHORT].begin(), groups[SHORT].end(), byRegion);
    std::stable_sort(groups[LOCKED].begin(), groups[LOCKED].end(),
                     [](const Ref<ProductionItemDef>& a, const Ref<ProductionItemDef>& b) {
                         return ProductionItemDef::compare(*a, *b);
                     });
    _items.clear();
    for (const std::vector<Ref<ProductionItemDef>>& group : groups)
        _items.insert(_items.end(), group.begin(), group.end());
}

// The cards

void ProductionSlotOptionsScreen::refreshCard(int index, GUIElement* card) {
    constexpr int LONGEST_NAME = 20;
    if (!card || index < 0 || index >= int(_items.size())) return;
    ProductionItemDef& item = *_items[size_t(index)];
    auto text = [card](const char* name, const std::string& value) {
        if (GUIElement* element = card->getChildByName(name, true)) GameHelper::setTextModel(element, value);
    };
    card->setState("default");
    card->userData = Dynamic::object({{"index", index}});
    text("cardTitle", GameHelper::reduceText(item.getItemName(), LONGEST_NAME));
    text("levelText", trans("GUI0001") + std::to_string(item.getReqLevel()));
    if (item.isInactive()) {
        card->setState(item.getLocked() == LEVEL ? "level_locked" : "inactive");
        return;
    }
    ProductionCargo::show(*card->getChildByName("cargo", true), item.getOpenCargo(), item.getLocked() ? 130 : 160,
                          *_assetWrapper, *_core->getLoadersManager());
    showPriceRows(*card->getChildByName("prices", true), getPrice(item), *_assetWrapper, *_core->getLoadersManager(),
                  "assets/production/production_price_prototype.xml");
    ProductionCargo::showEvent(*_core, *_assetWrapper, item, *card);
    text("cardSendLabel", trans("MOB103"));
    bool isQuicker = item.getLocked() == OPEN && SpecialWeeks::isRunning(SpecialWeeks::PROD_TIME);
    double coefficient = isQuicker ? SpecialWeeks::getCoefficient(SpecialWeeks::PROD_TIME) : 1;
    if (isQuicker) card->setState("prodTime");
    text("cardTimeFull", item.getStandardTravel());
    text("cardTime", LocalizationManager::formatTime(int(roundHalfUp(coefficient * item.getStandardTravelTime()))));
    if (GUIElement* send = card->getChildByName("cardSendButton", true))
        send->setState(hasMaterials(item) ? "" : "disabled");
    card->setState(item.getLocked() == LEVEL ? "locked" : "unlocked");
    text("cardLockedText", LocalizationManager::trans("MOB039", {std::to_string(item.getReqLevel())}));
    if (GUIElement* mark = card->getChildByName("special_week_half_prod", true)) mark->setVisible(isQuicker);
    if (GUIElement* mark = card->getChildByName("special_week_double_prod", true))
        mark->setVisible(SpecialWeeks::isRunning(SpecialWeeks::PRODUCTION) && !item.hasTokenInCargo());
    _assetWrapper->loadAssets();
}

std::vector<PriceRow> ProductionSlotOptionsScreen::getPrice(const ProductionItemDef& item) const {
    std::vector<PriceRow> price;
    for (const ItemDef& cost : item.getRequirements())
        price.push_back({.material = cost.object_id,
                         .amount = cost.amount,
                         .owned = _core->getInventoryManager()->getItemAmount(cost.type, cost.object_id)});
    return price;
}

// What the player does

void ProductionSlotOptionsScreen::sendCard(Button2* button) {
    const std::vector<Ref<ProductionSlot>>& slots = production()->getSlots(mode().kind);
    int index = _cards[size_t(button->data.toInt())]->userData["index"].toInt(-1), place = getData()["slot"].toInt();
    if (index < 0 || index >= int(_items.size()) || place >= int(slots.size())) return;
    Ref<ProductionItemDef> item =
        make<ProductionItemDef>(_core->getLoadersManager(), _items[size_t(index)]->getDefId());
    ProductionSlot* slot = slots[size_t(place)];
    if (!slot->isIdle() || !hasMaterials(*item))
        return MurroError::info("sendCardMouseUp_handler:Insufficient resources!");
    if (!production()->isOffered(*item)) return renewList();
    slot->setProducedItem(item, ServerTime::getTimestamp() + item->getStandardTravelTime());
    production()->initProduction(slot);
    _core->back(false);
}

void ProductionSlotOptionsScreen::activateCard(Button2* button) {
    GUIElement* card = _cards[size_t(button->data.toInt())];
    int index = card->userData["index"].toInt(-1);
    if (index < 0 || index >= int(_items.size()) || _items[size_t(index)]->getLocked() != OPEN) return;
    _items[size_t(index)]->setInactive(false);
    refreshCard(index, card);
    (_core->getDataManager()->*mode().activate)(_items[size_t(index)]->getDefId());
}

// Filters

void ProductionSlotOptionsScreen::toggleRegionFiltersVisibility() {
    createRegionFilterPanel();
    if (GUIElement* popup = getGUIElement("filter_popup")) popup->setVisible(!popup->isVisible());
}

void ProductionSlotOptionsScreen::backMouseUp_handler(const GMouseInput& input) {
    auto* touched = dynamic_cast<GUIElement*>(input.dispatcher.get());
    if (touched && touched->getName() == "filter_popup") toggleRegionFiltersVisibility();
}

void ProductionSlotOptionsScreen::createRegionFilterPanel() {
    if (!_filterButtons.empty()) return;
    auto add = [this](const std::string& name, int value) {
        if (GUIElement* element = getGUIElement(name))
            _filterButtons.push_back(
                Button2::create(value, element, bind(this, &ProductionSlotOptionsScreen::changeFilter), _core));
    };
    int region = _core->getDataManager()->getLastRegion();
    for (int i = 1; i <= RegionsManager::REGION_MAX; ++i) {
        std::string name = "btn_region_" + std::to_string(i);
        if (i <= region) add(name, i);
        else if (GUIElement* element = getGUIElement(name)) element->setState("filter_closed");
    }
    bool isCaravan = mode().kind == ProductionType::TYPE_CARAVAN;
    getGUIElement("btn_event")->setVisible(!isCaravan);
    getGUIElement("btn_caravan_ticket")->setVisible(isCaravan);
    if (isCaravan) add("btn_caravan_ticket", ProductionFilters::CARAVAN_TICKET_FILTER);
    else add("btn_event", ProductionFilters::EVENT_REGION);
    refreshRegionButtonFilters();
}

void ProductionSlotOptionsScreen::changeFilter(Button2* button) {
    _filters->toggle(button->data.toInt());
    refreshRegionButtonFilters();
    buildList();
}

void ProductionSlotOptionsScreen::refreshRegionButtonFilters() {
    for (const Ref<Button2>& button : _filterButtons)
        button->getElement()->setState(_filters->has(button->data.toInt()) ? "filter_on" : "filter_off");
}

// For the tutorial

GUIElement* ProductionSlotOptionsScreen::getRecipeSlideElement(int recipeId) const {
    for (const Ref<GUIElement>& card : _cards)
        if (int index = card->userData["index"].toInt(-1); card->isVisible() && index >= 0 &&
                                                           index < int(_items.size()) &&
                                                           _items[size_t(index)]->getDefId() == recipeId)
            return card;
    return nullptr;
}

void ProductionSlotOptionsScreen::scrollToRecipe(int recipeId) {
    for (size_t i = 0; i < _items.size(); ++i)
        if (_slide && _items[i]->getDefId() == recipeId) return _slide->setStartIndex(double(i));
}

bool ProductionSlotOptionsScreen::isInactive(int recipeId) const {
    auto found = std::find_if(_items.begin(), _items.end(),
                              [&](const Ref<ProductionItemDef>& item) { return item->getDefId() == recipeId; });
    return found != _items.end() && (*found)->isInactive();
}
