#include "game/story/tutorial/TutorialManager.h"
#include "base/Lists.h"
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/PopupLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TutorialsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/PushNotificationText.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/inventory/StorageScreen.h"
#include "game/player/shop/ShopEvents.h"
#include "game/player/shop/ShopScreen.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/utils/TutorialUtils.h"
#include "game/story/events/StoryStart1Popup.h"
#include "game/story/quests/QuestManager.h"
#include "game/story/tutorial/TutorialGuiHandler.h"
#include "game/world/camp/CampUpperScreen.h"
#include "game/world/hero/Character.h"
#include "game/world/hero/HeroEvents.h"
#include "game/world/hero/Npc.h"
#include "game/world/mine/BeaconPart.h"
#include "game/world/mine/Glance.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"
#include "game/world/museum/AchievementManager.h"
#include "host/services/IVideoManager.h"
#include <algorithm>
#include <utility>

namespace {

constexpr double AFTER_DEED = 0.7; // seconds
constexpr int FRAMES_TO_LOOK = 15;
constexpr int READ_NEWS = 2; // what a quest's step "client" counts

constexpr const char* SKINS = "skins"; // the tabs with costumes

/// Parts of the menus that can be closed.
constexpr const char* UI_IDS[] = {"camp",  "journal", "gifts",      "map",        "mine", "rizavid",  "shop", "inv",
                                  "treas", "debris",  "camp_lower", "camp_upper", "city", "building", "gems"};

MineScreen* mineOf(const Core& core) {
    return dynamic_cast<MineScreen*>(core.getScreenManager()->getActiveScreenComponent());
}

bool isOn(const std::vector<TutorialAction>& list, const TutorialAction& action) { return contains(list, action); }

MineTile* tileAt(MineScreen* mine, double x, double y) {
    return mine && mine->getMineLoader() ? mine->getMineLoader()->getTileAt(int(x), int(y)) : nullptr;
}

} // namespace

TutorialManager::TutorialManager(Core* core, QuestManager* quests, int tutorialId)
    : _core(core), _quests(quests), _guiHandler(make<TutorialGuiHandler>(core)), _ownId(tutorialId), _id(tutorialId) {
    constexpr int WITH_HANDS = 9;
    TutorialUtils::isHandVariant = tutorialId == WITH_HANDS;
    for (const char* id : UI_IDS) _unlocked[id] = true;
    for (StoryDef* story : core->getStoriesManager()->getStoryInstances())
        if (story->getTutorialEventId() > 0 && core->getStoriesManager()->isStoryActiveByDef(story))
            setTutorialEvent(story->getTutorialEventId());
    if (!isFinished() && !_eventId) initUiLock();
    quests->onStepStart.add(bind(this, &TutorialManager::stepStarted));
    quests->onStepFinished.add(bind(this, &TutorialManager::stepFinished));
    quests->onQuestFinished.add(bind(this, &TutorialManager::questFinished));
    // its reward waits in the museum
    core->getAchievementManager()->onAchievementLevelUp.add(bind(this, [this] { unlockUI("treas"); }));
    ITutorialLocations::instance = this;
}

std::pair<int, int> TutorialManager::getCompanionQuest() {
    return {table().getCompanionReqQuest(_id), table().getCompanionReqStep(_id)};
}

void TutorialManager::start() {
    _started = true;
    _core->getScreenManager()->onScreenChanged.add(bind(this, [this](AbstractScreen*) { checkTriggers(); }));
    _core->getEventAggregator()->Register<ShopTabOpened>(bind(this, [this](const ShopTabOpened& shop) {
        _isNewsOpen = shop.tab == ShopScreen::TAB_NEWS;
        if (_isNewsOpen) _quests->doQuestAction(QuestAction::create("client", READ_NEWS));
        checkTriggers();
    }));
    _core->getEventAggregator()->Register<StorageLeft>(bind(this, [this](const StorageLeft&) {
        if (isFinished() || !canAddSpecificMechanicToken(ItemType::MECHANIC_TOKEN_CLOSE_STORAGE_SCREEN)) return;
        _core->getInventoryManager()->addMechanicToken(ItemType::MECHANIC_TOKEN_CLOSE_STORAGE_SCREEN);
        _core->getDataManager()->closeStorageScreen();
    }));
    // What he did shows on the floor a moment later.
    _core->getEventAggregator()->Register<HeroActed>(bind(this, [this](const HeroActed&) {
        if (!isFinished()) GTween::delay(AFTER_DEED, bind(this, &TutorialManager::checkTriggers));
    }));
    _core->getInventoryManager()->onItemsChanged.add(bind(this, [this](const std::string&, int, int) {
        if (!_activeActions.empty()) checkTriggers();
    }));
}

/// People come and go, and things move: the hints follow them.
void TutorialManager::update() {
    _guiHandler->update();
    if (_paused || ++_frames < FRAMES_TO_LOOK) return;
    _frames = 0;
    for (const TutorialAction& action : _activeActions)
        if (action.isPointing()) {
            pointAt(action);
            bringIntoView(action);
        }
    pointToCamp();
    if (_guiHandler->isAtLoss()) letOtherLead();
}

/// Two may want to lead him, and one waits, say until he can pay: then it is the next one's turn.
void TutorialManager::letOtherLead() {
    auto isRunning = [this](const TutorialAction& action) { return _guiHandler->isRunning(action); };
    auto next = std::ranges::find_if(_activeActions, isRunning);
    for (size_t i = 1; next != _activeActions.end() && i < _activeActions.size(); ++i) {
        if (++next == _activeActions.end()) next = _activeActions.begin();
        _guiHandler->start(*next);
        if (isRunning(*next)) return;
    }
}

/// Who has nothing left to do below is called up: there somebody has a quest for him.
void TutorialManager::pointToCamp() {
    if (isFinished() || _core->getActiveScreen() != ScreenType::CAMP_LOWER) return;
    GUIElement* button = _core->getScreenManager()->getActiveScreenComponent()->getGUIElement("campButton");
    if (!button) return;
    if (!_quests->getActiveQuests().empty()) TutorialUtils::stopHints(button);
    else TutorialUtils::startHint(button, 6);
}

TutorialTableCSV& TutorialManager::table() const {
    LoadersManager& tables = *_core->getLoadersManager();
    if (_eventId) return *tables.getTutorialEventsLoader();
    return *tables.getTutorialsLoader();
}

bool TutorialManager::isFinished() const {
    if (_eventId) // once its time is over, the event leaves the list
        return !_core->getStoriesManager()->getStoryDef(_eventId) ||
               _core->getStoriesManager()->getStoryRemainingTime(_eventId) < 0;
    return isOwnFinished();
}

bool TutorialManager::isOwnFinished() const {
    int end = _core && _quests ? _core->getLoadersManager()->getTutorialsLoader()->getEndQuest(_ownId) : 0;
    return end < 1 || _quests->isQuestFinished(end);
}

int TutorialManager::getStartQuest() const { return table().getStartQuest(_id); }
int TutorialManager::getEndQuest() const { return table().getEndQuest(_id); }

bool TutorialManager::hasQuest(int questId) const {
    const std::vector<TutorialStep>& steps = table().getSteps(_id);
    return questId == getStartQuest() || questId == getEndQuest() ||
           std::any_of(steps.begin(), steps.end(),
                       [questId](const TutorialStep& step) { return step.activeQuest == questId; });
}

// Tutorials of events

void TutorialManager::setTutorialEvent(int id) {
    int event = _core->getLoadersManager()->getStoriesLoader()->getEventIdByTutorialEventId(id);
    if (event < 1 || !_core->getLoadersManager()->getTutorialEventsLoader()->exists(id)) return;
    _id = id;
    _eventId = event;
    TutorialUtils::isHandVariant = false;
    if (!isOwnFinished()) return;
    for (auto& [id, isUnlocked] : _unlocked) isUnlocked = true; // his own has left some of them closed
}

bool TutorialManager::isTutorialEventActive() const { return _eventId && !isFinished(); }

/// Only one event at a time may bring a pass.
bool TutorialManager::canStartEvent(int eventId) const {
    StoriesManager& stories = *_core->getStoriesManager();
    StoriesLoaderCSV& table = *_core->getLoadersManager()->getStoriesLoader();
    int begin = eventId > 0 ? table.getStartQuest(eventId) : 0;
    if (begin < 1 || _quests->isQuestActiveOrFinished(begin)) return false;
    std::vector<StoryDef*> running = stories.getStoryInstances();
    return table.getEventPassId(eventId) < 1 || std::none_of(running.begin(), running.end(), [&](StoryDef* story) {
               return story->getEventPassId() > 0 && stories.isStoryActiveByDef(story);
           });
}

/// The end of a quest may bring an event as a present, together with its tutorial.
void TutorialManager::questFinished(int questId) {
    LoadersManager& tables = *_core->getLoadersManager();
    for (int tutorial : tables.getTutorialEventsLoader()->getKeys()) {
        if (!TUTORIA_EVENT_ENABLED || tables.getTutorialEventsLoader()->getStartQuest(tutorial) != questId) continue;
        int event = tables.getStoriesLoader()->getEventIdByTutorialEventId(tutorial);
        if (!canStartEvent(event)) break;
        setTutorialEvent(tutorial);
        _core->getDataManager()->purchaseEvent(event);
        _core->getStoriesManager()->buyPremiumStory(event);
        StoryStart1Popup::tellInCamp(*_core, event);
    }
    checkTriggers();
}

TutorialScreenStruct TutorialManager::getFirstScreen() const {
    TutorialScreenStruct first{ScreenType::CAMP_UPPER};
    for (const TutorialStep& step : _core->getLoadersManager()->getTutorialsLoader()->getSteps(_ownId)) {
        if (!appliesAtStart(step)) continue;
        for (const TutorialAction& action : step.actions) {
            std::string screen = convertScreenParam(action.position);
            if (action.type != TutorialAction::TYPE_BEGIN || screen.empty()) continue;
            first = {screen, 0};
            if (screen == ScreenType::MINE)
                first.mineId =
                    action.value.empty() ? _core->getDataManager()->getLastMine() : Dynamic(action.value).toInt();
        }
    }
    return first;
}

bool TutorialManager::appliesAtStart(const TutorialStep& step) const {
    bool isActive = _quests->getActiveQuest(step.activeQuest);
    bool canStart =
        !isActive && !_quests->isQuestFinished(step.activeQuest) && _quests->meetStartRequirements(step.activeQuest);
    return step.activeQuestStep == -1 ? isActive || canStart : step.activeQuestStep == 0 ? canStart : isActive;
}

// Which hints belong here

std::string TutorialManager::convertScreenParam(const std::string& word) {
    static const std::map<std::string, std::string> screens = {{"storage", ScreenType::STORAGE},
                                                               {"quest", ScreenType::QUEST},
                                                               {"city", ScreenType::CITY},
                                                               {"camp_lower", ScreenType::CAMP_LOWER},
                                                               {"camp", ScreenType::CAMP_UPPER},
                                                               {"kitchen", ScreenType::PRODUCTION_KITCHEN},
                                                               {"metallurg", ScreenType::PRODUCTION_METALURG},
                                                               {"caravan", ScreenType::PRODUCTION_CARAVAN},
                                                               {"shop", ScreenType::SHOP},
                                                               {"shop_new", ScreenType::SHOP},
                                                               {"mine", ScreenType::MINE},
                                                               {"map", ScreenType::MAP}};
    auto found = screens.find(word);
    return found != screens.end() ? found->second : "";
}

bool TutorialManager::isStepActive(const TutorialStep& step) const {
    if (step.activeQuest == 0) return true;
    QuestDef* quest = _quests->getActiveQuest(step.activeQuest);
    if (quest) return step.activeQuestStep == -1 || quest->getStepOrder() == step.activeQuestStep;
    return step.activeQuestStep == 0 && !_quests->isQuestFinished(step.activeQuest) &&
           _quests->meetStartRequirements(step.activeQuest);
}

TutorialManager::Place TutorialManager::getPlace(const TutorialStep& step) const {
    if (step.screen.empty()) return HERE;
    if (convertScreenParam(step.screen) != _core->getActiveScreen()) return ELSEWHERE;
    if (convertScreenParam(step.screen) != ScreenType::MINE) return HERE;
    MineScreen* mine = mineOf(*_core);
    if (!mine || !mine->getMineLoader() || (step.mineId && step.mineId != mine->getMineId())) return ELSEWHERE;
    return step.floorId && step.floorId != mine->getMineLoader()->getFloorId() ? OTHER_FLOOR : HERE;
}

bool TutorialManager::holds(const TutorialTrigger& trigger) const {
    auto [first, second] = trigger.getPosition();
    int value = Dynamic(trigger.value).toInt(), x = Dynamic(first).toInt(), y = Dynamic(second).toInt();
    if (trigger.type == TutorialTrigger::END_QUEST) return _quests->isQuestFinished(value);
    if (trigger.type == TutorialTrigger::END_STEP) {
        QuestDef* quest = _quests->getActiveQuest(value);
        return x > 0 ? quest && quest->getStepOrder() > x
                     : !quest && !_quests->isQuestFinished(value) && _quests->meetStartRequirements(value);
    }
    MineScreen* mine = mineOf(*_core);
    if (trigger.type == TutorialTrigger::SCREEN) {
        if (convertScreenParam(trigger.value) != _core->getActiveScreen()) return false;
        if (_core->getActiveScreen() == ScreenType::SHOP) return trigger.value == "shop_new" && _isNewsOpen;
        return !mine || first.empty() ||
               ((!x || x == mine->getMineId()) && mine->getMineLoader()->getFloorId() == std::max(1, y));
    }
    if (trigger.type == TutorialTrigger::DRAGGING) {
        Character* hero = mine && mine->getMineRenderer() ? mine->getMineRenderer()->getCharacter() : nullptr;
        return hero && hero->isState(CharacterState::START_DRAG) && hero->getHandlingTile() &&
               hero->getHandlingTile()->draggableId == value;
    }
    MineTile* tile = tileAt(mine, x, y);
    if (!tile) return false;
    if (trigger.type == TutorialTrigger::TILE_STATUS) return tile->tileStatus == value;
    if (trigger.type == TutorialTrigger::VISION) return tile->isVisible() == (value == 1);
    if (trigger.type == TutorialTrigger::DRAGGABLE_ID) return tile->draggableId == value;
    if (trigger.type == TutorialTrigger::BP_ACTIVATED)
        return (value == 0 || value == 1) && (tile->beacon && tile->beacon->beaconActive) == (value == 1);
    return false;
}

/// A hint that has begun stays until its end, though what began it may be over. A way that leads over several screens goes
/// on while the player follows it; all other hints belong to one screen.
bool TutorialManager::isWanted(const TutorialAction& action, Place place) const {
    if (place == OTHER_FLOOR || (place == ELSEWHERE && !_guiHandler->isRunning(action))) return false;
    bool isAboutTiles = action.endTrigger && action.endTrigger->isAboutTiles();
    if (action.endTrigger && (place == HERE || !isAboutTiles) && holds(*action.endTrigger)) return false;
    return !action.startTrigger || isOn(_activeActions, action) || holds(*action.startTrigger);
}

/// Until the quests have begun, nobody knows which of their pages still wait to be read. Those come first.
void TutorialManager::checkTriggers() {
    if (!_started || _paused || !_core || _core->isDisposed() || !_quests->canStepsEnd()) return;
    std::vector<TutorialAction> wanted;
    if (!isFinished())
        for (const TutorialStep& step : table().getSteps(_id)) {
            if (!isStepActive(step) || TutorialGuiHandler::isLearnt(step)) continue;
            for (const TutorialAction& action : step.actions)
                if (isWanted(action, getPlace(step))) wanted.push_back(action);
        }
    std::vector<TutorialAction> before = std::exchange(_activeActions, wanted);
    for (const TutorialAction& action : before)
        if (!isOn(wanted, action)) stopAction(action);
    for (const TutorialAction& action : wanted)
        if (!isOn(before, action) || (_guiHandler->isIdle() && TutorialGuiHandler::isWay(action))) startAction(action);
    onStateChange.dispatch();
}

std::vector<TutorialDevInfo> TutorialManager::getDevInfo() const {
    std::vector<TutorialDevInfo> lines;
    for (const TutorialStep& step : table().getSteps(_id)) {
        if (!isStepActive(step) || getPlace(step) != HERE) continue;
        lines.push_back({TutorialDevInfo::STEP, "+ " + std::to_string(step.id) + " " + step.name + "\n"});
        for (const TutorialAction& action : step.actions)
            if (isOn(_activeActions, action))
                lines.push_back(
                    {TutorialDevInfo::ACTION, "     - " + std::to_string(action.id) + " " + action.name + "\n"});
    }
    return lines;
}

void TutorialManager::pause() {
    if (std::exchange(_paused, true)) return;
    for (const TutorialAction& action : _activeActions) stopAction(action);
}

void TutorialManager::resume() {
    if (!std::exchange(_paused, false) || !_core || _core->isDisposed()) return;
    for (const TutorialAction& action : std::vector<TutorialAction>(_activeActions))
        if (action.isPointing() || TutorialGuiHandler::isWay(action)) startAction(action);
    checkTriggers();
}

// Hints

/// Of several people with one name each gets his hint; of everything else there is one, and the hint moves along.
void TutorialManager::pointAt(const TutorialAction& action) {
    AbstractScreen* screen = _core->getScreenManager()->getActiveScreenComponent();
    bool isGlow = action.type == TutorialAction::TYPE_ARROW;
    for (;;) {
        HintTarget found = screen ? screen->getHintTarget(action) : HintTarget();
        Object* target = isGlow ? found.drawing : found.place;
        if (!target) return stopPointing(action);
        if (isGlow ? TutorialUtils::isGlowing(target) : TutorialUtils::hasHand(target)) return;
        if (action.position != "npc") stopPointing(action);
        _targets[action.id].push_back(target);
        if (isGlow) TutorialUtils::startGlow(target, action.delay);
        else TutorialUtils::startHand(target, Dynamic(action.value).toInt() % 10, action.delay);
    }
}

/// On a small screen it may lie outside: the camera turns there once, as soon as the hero stands still.
void TutorialManager::bringIntoView(const TutorialAction& action) {
    MineScreen* mine = mineOf(*_core);
    if (!mine || !mine->getMineRenderer() || _brought.contains(action.id)) return;
    MineRenderer& renderer = *mine->getMineRenderer();
    auto* place = dynamic_cast<GNode*>(mine->getHintTarget(action).place);
    const Character* hero = renderer.getCharacter();
    if (!place || hero->isBusy() || _core->getPopupManager()->isVisiblePopup()) return;
    _brought.insert(action.id);
    Glance::at(renderer, int(place->getX()) / MineTile::SIZE, int(place->getY()) / MineTile::SIZE);
}

void TutorialManager::stopPointing(const TutorialAction& action) {
    for (const WeakRef<Object>& target : _targets[action.id])
        if (target) TutorialUtils::stopHints(target);
    _targets.erase(action.id);
}

void TutorialManager::startAction(const TutorialAction& action) {
    const std::string& type = action.type;
    int value = Dynamic(action.value).toInt();
    if (action.isPointing()) {
        pointAt(action);
    } else if (type == TutorialAction::TYPE_POPUP || type == TutorialAction::TYPE_PUSH_PERMISSION) {
        if (action.delay > 0) sayLater(action, action.delay);
        else say(action);
    } else if (type == TutorialAction::TYPE_PLAY_VIDEO) {
        playVideo(action);
    } else if (type == TutorialAction::TYPE_SWITCH_REGEN) {
        _core->getEnergyManager()->switchBaseRegen(EnergyManagers::STAMINA, value == 1);
        _core->getInventoryManager()->refreshStaminaStats();
    } else {
        _guiHandler->start(action);
    }
}

void TutorialManager::stopAction(const TutorialAction& action) {
    _brought.erase(action.id);
    stopPointing(action);
    _guiHandler->stop(action);
}

/// Once a session; the screen and its menus wait behind it.
void TutorialManager::playVideo(const TutorialAction& action) {
    constexpr int NO_VIDEOS = 4;
    if (readInt(_core->getDataManager()->getMainXml()["config_intro_video_log"]) == NO_VIDEOS ||
        !_said.insert(action.id).second)
        return;
    _core->getTopMenu()->hide();
    _core->getBottomMenu()->getNode()->setVisible(false);
    _core->getScreenManager()->hideScreenDuringVideo();
    _core->getVideoManager()->playVideo(action.image, !_core->getSoundManager()->isMusicOn(),
                                        action.position != "no_fade", Dynamic(action.value).toInt(), bind(this, [this] {
                                            _core->getTopMenu()->show();
                                            _core->getBottomMenu()->getNode()->setVisible(true);
                                            _core->getScreenManager()->showScreenAfterVideo();
                                        }));
}

void TutorialManager::say(const TutorialAction& action) {
    if (action.type == TutorialAction::TYPE_POPUP) showPopup(Dynamic(action.value).toInt());
    else if (_said.insert(action.id).second) _core->displayPushDialog(true, PushNotificationText::TYPE_DAILY_REWARD);
}

/// What the game itself has to say at this moment comes first.
void TutorialManager::sayLater(const TutorialAction& action, double delay) {
    constexpr double AGAIN = 0.5;
    GTween::delay(delay, bind(this, [this, action] {
                      if (!isOn(_activeActions, action)) return;
                      auto others = _core->getPopupManager()->getDialogsByClass(Class::of<AbstractPopup>(), true);
                      if (!others.empty() || _core->isChangingScreen()) sayLater(action, AGAIN);
                      else say(action);
                  }));
}

void TutorialManager::showPopup(int popupId) {
    int limit = _core->getLoadersManager()->getPopupLoader()->getViewCount(popupId);
    if (limit > 0 && _popupViews[popupId] >= limit) return;
    ++_popupViews[popupId];
    // Nobody digs on behind a speaker.
    if (auto* mine = dynamic_cast<MineScreen*>(_core->getScreenManager()->getActiveScreenComponent()))
        mine->clearDiggingQueue();
    _core->getPopupManager()->showTutorialDialog(popupId);
}

bool TutorialManager::canAddSpecificMechanicToken(const std::string& type) const {
    return std::any_of(_activeActions.begin(), _activeActions.end(),
                       [&](const TutorialAction& action) { return action.type == type; });
}

// The menus

bool TutorialManager::isUnlockedUI(const std::string& id) const {
    if (id == SKINS) return !skinsLockedByTutorial();
    auto found = _unlocked.find(id); // what isn't among them opens with the end of the player's own tutorial
    return isFinished() || (found != _unlocked.end() ? found->second : isOwnFinished());
}

bool TutorialManager::skinsLockedByTutorial() const { return !isFinished() && !isTutorialEventActive(); }

void TutorialManager::unlockUI(const std::string& id) { _unlocked[id] = true; }
void TutorialManager::lockUI(const std::string& id) { _unlocked[id] = false; }

/// All is closed, and then what the player has come past opens again, in the tables' order.
void TutorialManager::initUiLock() {
    for (auto& [id, isUnlocked] : _unlocked) isUnlocked = false;
    for (const TutorialUI& rule : table().getUi(_id)) {
        QuestDef* quest = _quests->getActiveQuest(rule.active_quest);
        bool isPast = _quests->isQuestFinished(rule.active_quest) ||
                      (quest && ((rule.active_quest_step > 0 && quest->getStepOrder() >= rule.active_quest_step) ||
                                 (rule.finished_quest_step > 0 && quest->getStepOrder() > rule.finished_quest_step)));
        if (isPast) _unlocked[rule.target] = rule.action == "unlock";
    }
}

void TutorialManager::applyUi(const QuestDef* quest, bool isStart) {
    for (const TutorialUI& rule : table().getUi(_id))
        if (rule.active_quest == quest->getDefId() &&
            (isStart ? rule.active_quest_step : rule.finished_quest_step) == quest->getStepOrder())
            _unlocked[rule.target] = rule.action == "unlock";
    if (BottomMenu* menu = _core->getBottomMenu()) menu->refreshButtons();
    ScreenManager* screens = _core->getScreenManager();
    if (auto* camp = screens ? dynamic_cast<CampUpperScreen*>(screens->getScreen(ScreenType::CAMP_UPPER)) : nullptr;
        camp && camp->isShown()) {
        camp->setMuseumVisibility(isUnlockedUI("treas"));
        camp->setElevatorButtonVisibility(isUnlockedUI("camp_lower"));
    }
}

void TutorialManager::stepStarted(QuestDef* quest) {
    applyUi(quest, true);
    checkTriggers();
}

void TutorialManager::stepFinished(QuestDef* quest, const std::vector<ItemDef>&) { applyUi(quest, false); }

// The map and the camp

bool TutorialManager::isActiveTutorialCampSkinActive() const {
    int quest = _core && _quests ? table().getTutorialSkinEndQuest(_id) : 0;
    if (quest < 1 || _quests->isQuestFinished(quest)) return false;
    int first = table().getStartQuest(_id); // it begins once the camp stands
    return _quests->isQuestActiveOrFinished(first) || _quests->meetStartRequirements(first);
}

bool TutorialManager::playIntroVideo() const { return table().getPlayIntroVideo(_id) == 1; }

int TutorialManager::getTutorialAtlasId() const {
    return isTutorialEventActive() ? 0 : _core->getLoadersManager()->getTutorialsLoader()->getTutorialAtlasId(_ownId);
}

std::vector<int> TutorialManager::getTutorialRegionLocations() {
    if (isTutorialEventActive()) return {};
    return _core->getLoadersManager()->getTutorialsLoader()->getTutorialRegionLocations(_ownId);
}

/// Those of other tutorials, which this player never had.
std::vector<int> TutorialManager::getLocationsToHide() {
    if (_ownId < 1) return {};
    TutorialsLoaderCSV& tutorials = *_core->getLoadersManager()->getTutorialsLoader();
    std::vector<int> hidden, own = tutorials.getLocations(_ownId), shown = getTutorialRegionLocations();
    own.insert(own.end(), shown.begin(), shown.end());
    for (int tutorial : tutorials.getKeys())
        for (int location : tutorials.getLocations(tutorial))
            if (tutorial != _ownId && !std::ranges::count(own, location)) hidden.push_back(location);
    return hidden;
}

void TutorialManager::dispose_protected() {
    if (ITutorialLocations::instance == this) ITutorialLocations::instance = nullptr;
    TutorialUtils::stopAll();
    if (_guiHandler) _guiHandler->dispose();
    AbstractGameObject::dispose_protected();
}
