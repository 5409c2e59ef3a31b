#include "game/story/tutorial/TutorialGuiHandler.h"
#include "base/Dynamic.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/LocationReplacesManager.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/SalesLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/inventory/StorageScreen.h"
#include "game/player/production/ProductionScreen.h"
#include "game/player/production/ProductionSlotOptionsScreen.h"
#include "game/player/shop/SaleRules.h"
#include "game/player/shop/ShopScreen.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/utils/GameHelper.h"
#include "game/screens/utils/TutorialUtils.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/quests/QuestScreen.h"
#include "game/story/quests/QuestScreenOld.h"
#include "game/story/tutorial/TutorialManager.h"
#include "game/story/tutorial/TutorialShade.h"
#include "game/world/camp/CampLowerScreen.h"
#include "game/world/camp/CampUpperScreen.h"
#include <algorithm>
#include <map>

using Action = TutorialAction;

/// What can be led to, and its form: 1 glows, the others darken the screen around it and point with a hand.
static const std::map<std::string, std::pair<std::string, int>> WAYS = {
    {"show_screen", {Action::TYPE_SHOW_SCREEN, 2}},
    {"visit_shop_new", {Action::VISIT_SHOP_NEW, 2}},
    {"buy_building", {Action::TYPE_BUY_BUILDING, 1}},
    {"buy_building2", {Action::TYPE_BUY_BUILDING, 2}},
    {"eat_usable", {Action::TYPE_EAT_USABLE, 1}},
    {"eat_usable2", {Action::TYPE_EAT_USABLE, 2}},
    {"show_quest", {Action::TYPE_SHOW_QUEST, 1}},
    {"show_quest2", {Action::TYPE_SHOW_QUEST, 2}},
    {"show_production", {Action::TYPE_SHOW_PRODUCTION, 1}},
    {"show_production2", {Action::TYPE_SHOW_PRODUCTION, 2}},
    {"show_production3", {Action::TYPE_SHOW_PRODUCTION, 3}},
    {"remove_grid", {Action::TYPE_REMOVE_GRID, 1}},
    {"remove_grid2", {Action::TYPE_REMOVE_GRID, 2}}};
static constexpr double HAND_WIDTH = 200; // that it needs beside what it points at

TutorialGuiHandler::TutorialGuiHandler(Core* core) : _core(core), _shade(make<TutorialShade>(core)) {}

bool TutorialGuiHandler::isWay(const TutorialAction& action) { return WAYS.contains(action.type); }

/// Who knows the way to a screen, but is elsewhere again, is reminded: nothing holds him any more.
void TutorialGuiHandler::start(const TutorialAction& action) {
    constexpr double LOOKS_AROUND = 3;
    bool isKnown = _finished.contains(action.id);
    if (!isWay(action) || (isKnown && action.type != Action::TYPE_SHOW_SCREEN)) return;
    stop();
    _isReminder = isKnown;
    _lostFrames = 0;
    _action = action;
    std::tie(_type, _form) = WAYS.at(action.type);
    _before = countWanted();
    _waiting = GTween::delay(isKnown ? LOOKS_AROUND : action.delay, bind(this, [this] { _running = true; }));
}

/// What the way leads to, and the player may have already: food, or such a building.
int TutorialGuiHandler::countWanted() const {
    InventoryManager& owned = *_core->getInventoryManager();
    if (_type == TutorialAction::TYPE_EAT_USABLE) return owned.getItemAmountOfType(ItemType::USABLE);
    if (_type != TutorialAction::TYPE_BUY_BUILDING) return 0;
    return owned.getBuildingCount(
        _core->getLoadersManager()->getSalesLoader()->getObjectId(Dynamic(_action->value).toInt()));
}

void TutorialGuiHandler::stop(const TutorialAction& action) {
    if (_action && *_action == action) stop();
}

void TutorialGuiHandler::stop() {
    _waiting.stop();
    if (_handElement) TutorialUtils::stopHand(_handElement);
    if (_glowElement) TutorialUtils::stopGlow(_glowElement);
    _handElement = _glowElement = nullptr;
    watch(nullptr);
    _running = false;
    _action.reset();
    _shade->hide();
}

static std::string getMealSetting() { return "first_meal_" + Session::getUid(); }

/// Nobody has to eat again because he has started the game anew.
bool TutorialGuiHandler::isLearnt(const TutorialStep& step) {
    return std::ranges::any_of(step.actions, [](const Action& action) {
        auto way = WAYS.find(action.type);
        return way != WAYS.end() && way->second.first == Action::TYPE_EAT_USABLE &&
               PersistentStorageService::instance().getBool(getMealSetting());
    });
}

void TutorialGuiHandler::finish() {
    if (_type == Action::TYPE_EAT_USABLE && countWanted() < _before)
        PersistentStorageService::instance().setBool(getMealSetting(), true);
    _finished.insert(_action->id);
    stop();
}

void TutorialGuiHandler::watch(GUIElement* control) {
    if (_control.get() == control) return;
    if (_control) _control->onMouseUp().remove(bind(this, &TutorialGuiHandler::controlPressed));
    _control = control;
    if (_control) _control->onMouseUp().add(bind(this, &TutorialGuiHandler::controlPressed));
}

void TutorialGuiHandler::controlPressed(const GMouseInput&) { onPressed.dispatch(); }

/// Popups go first: nothing points at what lies below them.
void TutorialGuiHandler::update() {
    if (!_running || !_core) return;
    _pointed = false;
    if (!_core->isChangingScreen() && (_isCalledToAct || !_core->getPopupManager()->isVisiblePopup())) {
        process();
        _lostFrames = _pointed ? 0 : _lostFrames + 1;
    }
    if (!_pointed) {
        watch(nullptr);
        if (_handElement) TutorialUtils::stopHand(std::exchange(_handElement, nullptr));
        if (_glowElement) TutorialUtils::stopGlow(std::exchange(_glowElement, nullptr));
        _shade->hide();
    }
    _shade->update();
}

void TutorialGuiHandler::process() {
    std::string shown = TutorialManager::convertScreenParam(_action->value);
    // which page of the map is his choice
    bool isThere = shown == _core->getActiveScreen() ||
                   (shown == ScreenType::MAP && _core->getActiveScreen() == ScreenType::MAP_SHELVES);
    if (_type == TutorialAction::TYPE_SHOW_SCREEN && isThere) finish();
    else if (_type == TutorialAction::TYPE_SHOW_SCREEN) showScreen(shown);
    else if (_type == TutorialAction::TYPE_BUY_BUILDING) processBuyBuilding();
    else if (_type == TutorialAction::TYPE_EAT_USABLE) processEatUsable();
    else if (_type == TutorialAction::TYPE_SHOW_QUEST) processQuest();
    else if (_type == TutorialAction::TYPE_SHOW_PRODUCTION) processProduction();
    else if (_type == TutorialAction::TYPE_REMOVE_GRID) processDebris();
    else showItem(ScreenType::SHOP, ShopScreen::TAB_NEWS, "");
}

// Pointing

void TutorialGuiHandler::point(GUIElement* control, int side, bool shaded) {
    if (!control) return;
    _pointed = true;
    watch(control);
    if (_form == 1) {
        if (_glowElement.get() != control && _glowElement) TutorialUtils::stopGlow(_glowElement);
        _glowElement = control;
        return TutorialUtils::startGlow(control);
    }
    GUIElement* target = shaded && !_isReminder ? _shade->show(control) : control;
    if (!target) return;
    if (_handElement.get() != target && _handElement) TutorialUtils::stopHand(_handElement);
    _handElement = target;
    TutorialUtils::startHand(target, side);
}

void TutorialGuiHandler::point(GUIElement* holder, const char* button, int side) {
    point(holder ? holder->getChildByName(button, true) : nullptr, side);
}

// Ways

void TutorialGuiHandler::showScreen(const std::string& target) {
    std::string active = _core->getActiveScreen();
    if (target.empty() || target == active) return;
    ScreenManager& screens = *_core->getScreenManager();
    bool isProduction = target == ScreenType::PRODUCTION_CARAVAN || target == ScreenType::PRODUCTION_KITCHEN ||
                        target == ScreenType::PRODUCTION_METALURG;
    if (auto* camp = dynamic_cast<CampUpperScreen*>(screens.getActiveScreenComponent())) {
        if (target == ScreenType::CAMP_LOWER) return point(camp->getElevator(), 8);
        if (isProduction) return point(camp->getProuctionElement(target), 8);
    }
    GUIElement* back =
        screens.getActiveScreenComponent() ? screens.getActiveScreenComponent()->getGUIElement("btn_back") : nullptr;
    BottomMenu* menu = _core->getBottomMenu();
    if (!menu->getNode()->isActive()) return point(back, 3); // above it lies the top bar
    if (target == ScreenType::CAMP_UPPER && active == ScreenType::CAMP_LOWER)
        return point(screens.getActiveScreenComponent()->getGUIElement("campButton"), 8);
    GUIElement* button =
        menu->getButtonElement(isProduction || target == ScreenType::CAMP_LOWER ? ScreenType::CAMP_UPPER : target);
    if (_form == 1 && _glowElement.get() != button) {
        if (_glowElement) TutorialUtils::stopGlow(_glowElement);
        TutorialUtils::startShake(button);
    }
    point(button, 8);
}

void TutorialGuiHandler::showItem(const std::string& screenId, const std::string& tab, const std::string& itemId) {
    showScreen(screenId);
    auto* cards = dynamic_cast<CardsScreen*>(_core->getScreenManager()->getActiveScreenComponent());
    if (_pointed || !cards || cards->screenId != screenId) return;
    if (cards->getActiveTab() != tab) return point(cards->getTabElement(tab), 2);
    if (_type == TutorialAction::VISIT_SHOP_NEW) return finish();
    auto* shop = dynamic_cast<ShopScreen*>(cards);
    GUIElement* card = shop ? shop->scrollOnItem(itemId) : static_cast<StorageScreen*>(cards)->scrollOnItem(itemId);
    GUIElement* button = card ? card->getChildByName(shop ? "button" : "buttonUse", true) : nullptr;
    if (button) point(button, button->getWorldLeft() < HAND_WIDTH ? 9 : 7);
}

/// Who can't pay isn't held before a button that sends him away.
void TutorialGuiHandler::processBuyBuilding() {
    int id = Dynamic(_action->value).toInt();
    SaleItemStruct sale = _core->getLoadersManager()->getSalesLoader()->getSale(id);
    if (countWanted() > _before) return finish();
    if (auto* camp = dynamic_cast<CampLowerScreen*>(_core->getScreenManager()->getActiveScreenComponent());
        camp && camp->canCancel()) {
        // Something else may be his own: that he can place all the same.
        if (camp->getBuildingIdToBuy() != id) return point(camp->getGUIElement("cancelPlacementButton"), 8, false);
        point(camp->getGUIElement("confirmPlacementButton"), 8);
        return _shade->thin(); // he looks at the room that he furnishes
    }
    if (SaleRules(_core).canPay(sale, false)) showItem(ScreenType::SHOP, ShopScreen::TAB_BUILDING, _action->value);
}

/// One meal shows him how; then he is led back to where he came from.
void TutorialGuiHandler::processEatUsable() {
    int food = countWanted();
    if (food > 0 && food >= _before) {
        _before = food;
        return showItem(ScreenType::STORAGE, StorageScreen::TAB_USABLE, "");
    }
    if (_core->getActiveScreen() != ScreenType::STORAGE) return finish();
    constexpr bool SHADED = false;
    _shade->hide(); // he sees his energy rise
    point(_core->getScreenManager()->getActiveScreenComponent()->getGUIElement("btn_back"), 3, SHADED);
}

bool TutorialGuiHandler::isThere(const ObjectiveInstance& objective) const {
    QuestsStepsObjectivesLoaderCSV& table = _core->getQuestManager()->getTable().objectives();
    std::string type = table.getLocationType(objective.def_id), active = _core->getActiveScreen();
    if (type == "camp") return active == ScreenType::CAMP_UPPER;
    if (type == "city") return active == ScreenType::CITY;
    int mine = _core->getReplacesManager()->getReplaceID(table.getLocationId(objective.def_id));
    return type == "floor" && active == ScreenType::MINE && mine == _core->getDataManager()->getLastMine();
}

void TutorialGuiHandler::processQuest() {
    QuestDef* quest = _core->getQuestManager()->getActiveQuest(Dynamic(_action->value).toInt());
    const ObjectiveInstance* objective = quest ? quest->getFirstIncompletedObjective() : nullptr;
    if (!objective || isThere(*objective)) return stop();
    AbstractScreen* journal = _core->getScreenManager()->getActiveScreenComponent();
    if (auto* screen = dynamic_cast<QuestScreen*>(journal)) pointInJournal(*screen, *quest);
    else if (auto* old = dynamic_cast<QuestScreenOld*>(journal)) pointInJournal(*old, *quest);
    else {
        _hasScrolled = false;
        showScreen(ScreenType::QUEST);
    }
}

/// It opens at the quest; then he may look around.
template<class Journal> void TutorialGuiHandler::pointInJournal(Journal& journal, const QuestDef& quest) {
    if (!std::exchange(_hasScrolled, true)) journal.scrollToQuest(quest);
    point(journal.getQuestSlideElement(quest), 8);
}

static bool hasMaterials(const ProductionManager& production, const std::string& kind, int recipe) {
    return std::ranges::any_of(production.getItems(kind), [&](const Ref<ProductionItemDef>& item) {
        return item->getDefId() == recipe && std::ranges::all_of(item->getRequirements(), [&](const ItemDef& needed) {
                   return production.getInventoryManager()->hasItem(needed.type, needed.object_id, needed.amount);
               });
    });
}

/// Who lacks what goes into the pot has to find it first.
void TutorialGuiHandler::processProduction() {
    std::string screenId = TutorialManager::convertScreenParam(_action->position);
    int recipe = Dynamic(_action->value).toInt();
    ProductionManager& production = *_core->getGameManagers()->getProductionManager();
    AbstractScreen* active = _core->getScreenManager()->getActiveScreenComponent();
    std::string kind = screenId == ScreenType::PRODUCTION_CARAVAN   ? ProductionType::TYPE_CARAVAN
                       : screenId == ScreenType::PRODUCTION_KITCHEN ? ProductionType::TYPE_KITCHEN
                                                                    : ProductionType::TYPE_METALURG;
    bool isDelivering = production.isState(kind, recipe, ProductionState::STATE_DELIVERING);
    bool isDelivered = production.isState(kind, recipe, ProductionState::STATE_DELIVERED);
    if (isDelivering ? _form != 3 : !isDelivered && !hasMaterials(production, kind, recipe)) return;
    if (auto* options = dynamic_cast<ProductionSlotOptionsScreen*>(active)) {
        GUIElement* card = options->getRecipeSlideElement(recipe);
        if (card) _hasScrolled = true; // then he may look around
        else if (!_hasScrolled) options->scrollToRecipe(recipe);
        return point(card, options->isInactive(recipe) ? "cardActivateButton" : "cardSendButton", 8);
    }
    _hasScrolled = false;
    auto* screen = dynamic_cast<ProductionScreen*>(active);
    if (!screen || screen->screenId != screenId) return showScreen(screenId);
    if (_form == 3 && !isDelivering) return;
    point(screen->getFirstSlot(),
          isDelivering  ? "slotSpeedupButton"
          : isDelivered ? "slotGetButton"
                        : "slotSendButton",
          2);
}

void TutorialGuiHandler::processDebris() {
    auto* camp = dynamic_cast<CampLowerScreen*>(_core->getScreenManager()->getActiveScreenComponent());
    if (!camp) return showScreen(ScreenType::CAMP_LOWER);
    if (!camp->canDestroyDebrisWithMaterials()) return finish(); // nor is he held before rubble
    GUIElement* popup = camp->getGUIElement("debrisPopup");
    if (popup && popup->isVisible()) return point(popup, "debrisPopupConfirmButton", 2);
    point(camp->isSelectedCampBuilding()      ? camp->getGUIElement("cancelPlacementButton")
          : camp->getDbrisUnlockHighlighted() ? camp->getDebrisUnlock()
                                              : camp->getFirstDebris(),
          8);
}

void TutorialGuiHandler::dispose_protected() {
    stop();
    _shade->dispose();
    AbstractGameObject::dispose_protected();
}
