#include "game/story/quests/QuestManager.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/NpcLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/TokenMechanicsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/backend/records/TaskDef.h"
#include "game/backend/storage/UnreadPages.h"
#include "game/backend/tracking/TimeTracking.h"
#include "game/managers/GameManagers.h"
#include "game/player/inventory/CardsScreen.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/tasks/TaskManager.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/player/unlocks/RegionsManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/utils/GameHelper.h"
#include "game/story/tutorial/TutorialManager.h"
#include "game/world/city/CityScreen.h"
#include "game/world/hero/Npc.h"
#include "game/world/hero/QuestMark.h"
#include "game/world/map/MapManager.h"
#include "game/world/mine/Glance.h"
#include "game/world/mine/MineLoader.h"
#include "game/world/mine/MineRenderer.h"
#include "game/world/mine/MineScreen.h"
#include "game/world/museum/RizavidManager.h"
#include <algorithm>
#include <array>
#include <tuple>

QuestManager::QuestManager(Core* core, LoadersManager* loadersManager, DataManager* dataManager)
    : _core(core), _loadersManager(loadersManager), _dataManager(dataManager) {
    INpcQuests::instance = this;
}

QuestsLoaderCSV& QuestManager::getTable() const { return *_loadersManager->getQuestsLoader(); }

// From the profile

void QuestManager::load() {
    std::vector<Ref<QuestDef>> found;
    for (const Dynamic& record : readList(_dataManager->getMainXml()["quests_a"])) {
        int id = record["def_id"].toInt();
        if (!isQuestAvailable(id) || !_core->getStoriesManager()->isStoryActive(getTable().getEventId(id))) continue;
        Ref<QuestDef> quest = make<QuestDef>(id);
        quest->init(*this, record);
        if (!isQuestFinished(id)) found.push_back(quest);
    }
    // What events ask for comes first.
    auto rank = [this](const QuestDef& quest) {
        static constexpr std::array KINDS = {QuestType::MAIN, QuestType::FATHER, QuestType::SIDE, QuestType::TECHNICAL};
        int event = getTable().getEventId(quest.getDefId());
        auto kind = std::find(KINDS.begin(), KINDS.end(), getTable().getQuestType(quest.getDefId())) - KINDS.begin();
        bool isOfEvent = event && KINDS[size_t(kind) % KINDS.size()] == QuestType::SIDE;
        return std::tuple(isOfEvent ? -1 : kind, isOfEvent ? event : 0, quest.getDefId());
    };
    std::stable_sort(found.begin(), found.end(), [&](const auto& a, const auto& b) { return rank(*a) < rank(*b); });
    _activeQuests = found;
    _available.clear();
    for (int id : getTable().getKeys())
        if (!isQuestActive(id) && isQuestAvailable(id)) _available.push_back(id);
    std::sort(_available.begin(), _available.end());
}

void QuestManager::setInventoryManager(InventoryManager* inventory) {
    _inventoryManager = inventory;
    inventory->onQuestAction.add(bind(this, &QuestManager::doQuestAction));
    for (const Ref<QuestDef>& quest : _activeQuests) calculateQuestProgress(quest);
}

static const UnreadPages unread("unread_quests_");

void QuestManager::pageRead(int questId) { unread.set(questId, false); }

void QuestManager::begin() {
    _hasBegun = true;
    for (const Ref<QuestDef>& quest : std::vector<Ref<QuestDef>>(_activeQuests)) {
        bool isFull = !quest->getObjectives().empty() && quest->isCurrentStepDone();
        if (!isFull || getActiveQuest(quest->getDefId()) != quest) continue;
        quest->finishStep(*this);
        calculateQuestProgress(quest);
    }
    checkAutoQuests();
}

/// Who put the phone away at "Well done" reads now how the story goes on.
void QuestManager::tellUnread() {
    for (int id : unread.get()) {
        QuestDef* quest = getActiveQuest(id);
        if (!quest) pageRead(id);
        else if (!hasNews(id)) notify(quest);
    }
}

/// Whether this player ever gets it.
bool QuestManager::isQuestAvailable(int questId) {
    QuestsLoaderCSV& table = getTable();
    if (!table.exists(questId) || isQuestFinished(questId) || (table.getHide(questId) && !Session::isTester()) ||
        table.getDesktopOnly(questId))
        return false;
    return table.getAuto(questId) || table.getNpcId(questId);
}

// Questions

QuestDef* QuestManager::getActiveQuest(int questId) const {
    auto quest = std::find_if(_activeQuests.begin(), _activeQuests.end(),
                              [questId](const auto& each) { return each->getDefId() == questId; });
    return quest == _activeQuests.end() ? nullptr : quest->get();
}

const std::vector<int>& QuestManager::getFinishedQuests() const { return _dataManager->getProfile().finishedQuests; }

bool QuestManager::isQuestFinished(int questId) { return _dataManager->isQuestFinished(questId); }

bool QuestManager::isQuestActiveOrFinished(int questId, int step) {
    if (questId < 1 || isQuestFinished(questId)) return true;
    QuestDef* quest = getActiveQuest(questId);
    if (quest && quest->getStepOrder() >= step) return true;
    return _dataManager->isQuestActive(questId, step); // of a story that isn't running now
}

bool QuestManager::meetStartRequirements(int questId) {
    QuestsLoaderCSV& table = getTable();
    auto isFinished = [this](int id) { return isQuestFinished(id); };
    auto hasBegun = [this](int id) { return isQuestActiveOrFinished(id); };
    const std::vector<int>&all = table.getReqQuest(questId), &any = table.getReqOr(questId),
          &denied = table.getDenyQuest(questId);
    bool hasEarlierQuests = hasBegun(table.getReqActive(questId)) && std::all_of(all.begin(), all.end(), isFinished);
    bool hasOneOfThese = any.empty() || std::any_of(any.begin(), any.end(), isFinished);
    // What needs nothing at all belongs to a tutorial.
    bool needsNothing = table.getReqActive(questId) < 1 && all.empty() && any.empty() && table.getEventId(questId) < 1;
    TutorialManager* tutorial = _core->getTutorialManager();
    if (needsNothing && !(tutorial && tutorial->hasQuest(questId))) return false;
    if (!hasEarlierQuests || !hasOneOfThese || std::any_of(denied.begin(), denied.end(), hasBegun)) return false;
    return ServerTime::getTimestamp() >= table.getStart(questId) &&
           _core->getStoriesManager()->canStartQuest(questId, table.getEventId(questId));
}

bool QuestManager::isTechQuest(int questId) { return getTable().getQuestType(questId) == QuestType::TECHNICAL; }

/// Some go on beside the story for long: those don't count.
bool QuestManager::hasQuestOfType(const std::string& type) {
    const std::vector<int>& excluded = _loadersManager->getConfigsLoader()->getIndexQuestFinderExcludedQuests();
    return std::any_of(_activeQuests.begin(), _activeQuests.end(), [&](const auto& quest) {
        return getTable().getQuestType(quest->getDefId()) == type && !contains(excluded, quest->getDefId());
    });
}

/// One that somebody has for him, or else one of a father's.
int QuestManager::getNextMainQuest() {
    if (hasQuestOfType(QuestType::MAIN)) return 0;
    int found = 0;
    for (int id : getTable().getKeys()) {
        std::string type = getTable().getQuestType(id);
        bool isWanted = type == QuestType::MAIN || (type == QuestType::FATHER && !hasQuestOfType(QuestType::FATHER));
        if (!isWanted || isQuestFinished(id) || !meetStartRequirements(id)) continue;
        if (type == QuestType::MAIN) return id;
        found = id;
    }
    return found;
}

/// Those that count for a god of the pantheon.
std::vector<int> QuestManager::getGodQuests(const RizavidStruct& god) {
    std::vector<int> quests = getTable().getKeys();
    std::erase_if(quests, [&](int id) { return !god.isQuestLineForThisGod(getTable().getQuestLine(id)); });
    return quests;
}

std::vector<int> QuestManager::getQuestNpcsForCampInit() {
    std::vector<int> found;
    for (const Ref<QuestDef>& quest : _activeQuests)
        for (const QuestChange& change : getTable().getStepChanges(quest->getStepDefId(), true))
            if (change.place == QuestChange::CAMP && change.kind == QuestChange::SPAWN_NPC)
                found.push_back(change.objectId);
    return found;
}

std::vector<int> QuestManager::getNextMines(int questId) {
    std::vector<int> quests = getTable().getNextQuestIds(questId), found;
    quests.insert(quests.begin(), questId);
    for (int quest : quests)
        for (int mine : _loadersManager->getLocationLoader()->getLocationsByQuest(quest)) addUnique(found, mine);
    return found;
}

// Texts and pictures

std::string QuestManager::getHeading(int questId) {
    return LocalizationManager::trans(getTable().getHeadingText(questId)) +
           (getTable().getHide(questId) ? " (HIDDEN)" : "");
}

std::string QuestManager::getObjectiveTitle(const ObjectiveInstance& objective) {
    std::string text = getTable().objectives().getDesc(objective.def_id);
    bool isPlace = objective.object_type == ObjectiveType::MINE_CREATE ||
                   objective.object_type == ObjectiveType::MINE_CLEAR ||
                   objective.object_type == ObjectiveType::BUILDING_REG ||
                   objective.object_type == ObjectiveType::BUILDING_STORAGE;
    if (objective.type == ObjectiveType::TALK)
        return LocalizationManager::trans(
            text, {LocalizationManager::trans(_loadersManager->getNpcLoader()->getNameLoc(objective.object_id))});
    if (objective.type == ObjectiveType::CLIENT || objective.type == ObjectiveType::SPEND || isPlace)
        return LocalizationManager::trans(text);
    if (objective.type != ObjectiveType::GET && !objective.isStock()) return ""; // it is seen where it happens
    std::string name =
        _loadersManager->getObjectNameLoc(objective.object_id, objective.object_type, "QuestScreen.getObjectiveTitle");
    return LocalizationManager::trans(
        text, {GameHelper::formatNumber(objective.amount), name.empty() ? "ITEM" : LocalizationManager::trans(name)});
}

std::string QuestManager::getObjectiveMobileAsset(const ObjectiveInstance& objective) {
    if (objective.type == ObjectiveType::TALK)
        return _loadersManager->getNpcLoader()->getMobileAsset(objective.object_id);
    if (objective.object_type == ObjectiveType::MINE_CREATE || objective.object_type == ObjectiveType::MINE_CLEAR)
        return _loadersManager->getLocationLoader()->getMobileAsset(objective.object_id);
    return _loadersManager->getObjectMobileAsset(objective.object_id, objective.object_type,
                                                 "QuestManager.getObjectiveMobileAsset");
}

// People

int QuestManager::getAvailableQuestForNpc(int npcId) {
    for (int id : _available)
        if (!getTable().getAuto(id) && getTable().getNpcId(id) == npcId && meetStartRequirements(id)) return id;
    return 0;
}

int QuestManager::getActiveQuestWithNpc(int npcId) {
    for (const Ref<QuestDef>& quest : _activeQuests)
        if (quest->getReadyTalk(npcId)) return quest->getDefId();
    return 0;
}

/// What he offers, what the player owes him a talk about, or what he waits for.
std::string QuestManager::getTextForNpc(int npcId) {
    QuestsLoaderCSV& table = getTable();
    if (int offered = getAvailableQuestForNpc(npcId)) return table.getActiveText(offered); // the popup tells the rest
    for (const Ref<QuestDef>& quest : _activeQuests)
        if (const ObjectiveInstance* talk = quest->getReadyTalk(npcId))
            return table.objectives().getNpcText(talk->def_id);
    for (const Ref<QuestDef>& quest : _activeQuests)
        for (const ObjectiveInstance& objective : quest->getObjectives())
            if (objective.type == ObjectiveType::TALK && objective.object_id == npcId)
                return table.steps().getHintText(quest->getStepDefId());
    return "";
}

int QuestManager::getMarkColor(int questId) {
    std::string type = getTable().getQuestType(questId);
    if (type == QuestType::TECHNICAL) return -1;
    return getTable().getEventId(questId) ? QuestMark::BUBBLE_RED
           : type == QuestType::SIDE      ? QuestMark::BUBBLE_BLUE
                                          : QuestMark::BUBBLE_GOLD;
}

void QuestManager::acceptQuestForNpc(int npcId, int questId) {
    if (getTable().getNpcId(questId) == npcId && contains(_available, questId)) acceptQuest(questId);
}

// They begin

bool QuestManager::checkAutoQuest(int questId) {
    if (!contains(_available, questId) || !getTable().getAuto(questId) || isQuestActive(questId) ||
        isQuestFinished(questId) || !meetStartRequirements(questId))
        return false;
    acceptQuest(questId);
    return true;
}

void QuestManager::checkAutoQuests() {
    _nextStart.stop();
    if (!_loadersManager || isDisposed()) return;
    double next = 0, now = ServerTime::getTimestamp();
    for (int id : std::vector<int>(_available)) {
        if (checkAutoQuest(id) || !getTable().getAuto(id)) continue;
        if (double start = getTable().getStart(id); start > now) next = next ? std::min(next, start) : start;
    }
    if (next) _nextStart.set(next, bind(this, &QuestManager::checkAutoQuests));
}

void QuestManager::acceptQuest(int questId) {
    if (isQuestActive(questId)) return;
    std::erase(_available, questId);
    Ref<QuestDef> quest = make<QuestDef>(questId);
    _activeQuests.insert(_activeQuests.begin(), quest);
    quest->init(*this, {});
    _dataManager->acceptQuest(questId);
    int step = quest->getStepOrder();
    calculateQuestProgress(quest);
    // a step that went on has told already
    if (isQuestActive(questId) && quest->getStepOrder() == step) notify(quest);
    onQuestAccepted.dispatch(quest);
    onStepStart.dispatch(quest);
    _core->getStoriesManager()->checkStoryStartQuestAccepted(questId, getTable().getEventId(questId),
                                                             _dataManager->getLastRegion());
    TutorialManager* tutorial = _core->getTutorialManager();
    if (tutorial && tutorial->getStartQuest() == questId) onTutorialStart.dispatch(questId);
    checkAutoQuests(); // some wait for this one to be active
}

/// What the player has already counts for objectives that ask for having it, also in the steps that this opens.
void QuestManager::calculateQuestProgress(QuestDef* quest) {
    if (!_inventoryManager) return;
    bool isAnyCompleted = false;
    int step;
    do {
        step = quest->getStepOrder();
        for (size_t i = 0; quest->getStepOrder() == step && i < quest->getObjectives().size(); ++i) {
            ObjectiveInstance objective = quest->getObjectives()[i];
            if (!objective.isStock()) continue;
            int missing =
                _inventoryManager->getItemAmount(objective.object_type, objective.object_id) - objective.progress;
            if (missing > 0) // two that ask for the same have got it together
                isAnyCompleted |= quest->doAction(
                    *this, QuestAction::create("get", objective.object_id, objective.object_type, missing, "initial"));
        }
    } while (quest->getStepOrder() > step);
    if (isAnyCompleted && quest->getReadyTalk()) onActiveObjectiveWithNpcReady.dispatch();
}

// They go on

void QuestManager::doQuestAction(const QuestAction& action) {
    bool isTalkReady = false;
    // A quest may end and others begin meanwhile: those of the start count.
    for (const Ref<QuestDef>& quest : std::vector<Ref<QuestDef>>(_activeQuests)) {
        if (getActiveQuest(quest->getDefId()) != quest) continue;
        int step = quest->getStepOrder();
        if (!quest->doAction(*this, action)) continue;
        isTalkReady |= quest->getReadyTalk() != nullptr;
        if (isQuestActive(quest->getDefId()) && quest->getStepOrder() > step) calculateQuestProgress(quest);
    }
    if (isTalkReady) onActiveObjectiveWithNpcReady.dispatch();
}

void QuestManager::finishStep(QuestDef* quest, bool force, bool isLast) {
    static constexpr std::array KEPT = {"addon_building", "building", "decoration",   "tablet",
                                        "artifact",       "caravan",  "building_reg", "building_store"};
    for (const ObjectiveInstance& objective : std::vector<ObjectiveInstance>(quest->getObjectives()))
        if (objective.type == ObjectiveType::HAVE && !contains(KEPT, objective.object_type) && _inventoryManager)
            _inventoryManager->removeItem(objective.object_type, objective.object_id, objective.amount);
    int id = quest->getDefId();
    if (force) _dataManager->forceFinishQuestStep(id, isLast);
    else
        _dataManager->finishStep(id, quest->getStepOrder(), isLast,
                                 isLast ? getAfterClaimUsables(id) : std::map<int, int>());
    std::vector<ItemDef> rewards = getTable().getStepRewards(quest->getStepDefId());
    if (_inventoryManager && !rewards.empty())
        _inventoryManager->collectReward("QuestManager.finishStep", rewards, getTable().getEventId(id));
    onStepFinished.dispatch(quest, rewards);
}

std::map<int, int> QuestManager::getAfterClaimUsables(int questId) {
    int region = _core->getStoriesManager()->getSegmentedRegionId(getTable().getEventId(questId));
    return _inventoryManager ? _inventoryManager->getAfterClaimUsables(getTable().getRewards(questId, region))
                             : std::map<int, int>();
}

void QuestManager::finishQuest(QuestDef* quest) {
    int id = quest->getDefId();
    TutorialManager* tutorial = _core->getTutorialManager();
    bool wasTutorialFinished = _core->isTutorialFinished(), isTutorialsEnd = tutorial && tutorial->getEndQuest() == id;
    _dataManager->getProfile().finishedQuests.push_back(id);
    if (std::erase(_activeQuests, Ref<QuestDef>(quest)) == 0) return; // the profile told so
    if (_core->getGlobalTaskManager()) _core->getGlobalTaskManager()->doTaskAction(TaskDef::TASK_COMPLETE_QUEST, 1);
    _core->getStoriesManager()->checkStoryEndQuestFinished(id, getTable().getEventId(id));
    onQuestFinished.dispatch(id);
    if (isTutorialsEnd) onTutorialFinished.dispatch(id);
    if (_core->isTutorialFinished()) TimeTracking::tutorialTrackingEnabled = false;
    if (!wasTutorialFinished && _core->isTutorialFinished())
        _core->getStoriesManager()->checkStoryStartAfterTutorialFinished(id);
    checkAutoQuests();
}

void QuestManager::notify(QuestDef* quest) {
    if (isTechQuest(quest->getDefId())) return;
    _news.insert(quest->getDefId());
    unread.set(quest->getDefId(), true);
    onNotificationShow.dispatch(quest);
}

void QuestManager::cancelQuest(int questId) {
    std::erase_if(_activeQuests, [questId](const auto& quest) { return quest->getDefId() == questId; });
    std::erase(_available, questId);
}

void QuestManager::resetQuest(int questId) {
    cancelQuest(questId);
    std::erase(_dataManager->getProfile().finishedQuests, questId);
    _dataManager->getProfile().removeQuestFromActive(questId);
    if (isQuestAvailable(questId)) _available.push_back(questId);
}

// Where they lead

void QuestManager::goToQuestLocation(QuestDef* quest) {
    if (const ObjectiveInstance* objective = quest->getFirstIncompletedObjective())
        goToObjectiveLocation(quest, *objective);
}

/// Rubble lies below the camp, where he may be already.
static bool isAboutRubble(Core& core, const ObjectiveInstance& objective) {
    TokenMechanicsLoaderCSV& tokens = *core.getLoadersManager()->getTokenMechanisLoader();
    return objective.object_type == ItemType::TOKEN && std::ranges::any_of(tokens.getKeys(), [&](int id) {
               return tokens.getType(id) == ItemType::MECHANIC_TOKEN_UNLOCK_LINE &&
                      tokens.getTokenId(id) == objective.object_id;
           });
}

/// Shows him whom he shall talk to. False: nobody of that number is in this mine or town.
static bool turnTo(Core& core, int npcId) {
    AbstractScreen* screen = core.getScreenManager()->getActiveScreenComponent();
    if (auto* city = dynamic_cast<CityScreen*>(screen)) return city->lookAt(npcId);
    auto* mine = dynamic_cast<MineScreen*>(screen);
    if (!mine || !mine->getMineLoader() || !mine->getMineRenderer()) return false;
    std::vector<Npc*> people = mine->getMineLoader()->getNpc(npcId);
    auto found = std::ranges::find(people, false, &Npc::beingRemoved);
    if (found == people.end()) return false;
    Glance::at(*mine->getMineRenderer(), (*found)->getX(), (*found)->getY());
    return true;
}

void QuestManager::goToObjectiveLocation(QuestDef* quest, const ObjectiveInstance& objective) {
    if (isAboutRubble(*_core, objective)) return _core->showScreen(ScreenType::CAMP_LOWER, Dynamic::object());
    if (auto page = objective.getPageToSee())
        return CardsScreen::open(*_core, page->screen, Dynamic::object({{"activeTab", page->tab}}));
    std::string type = getTable().objectives().getLocationType(objective.def_id);
    int place = getTable().objectives().getLocationId(objective.def_id);
    auto* mine = dynamic_cast<MineScreen*>(_core->getScreenManager()->getActiveScreenComponent());
    bool isThisMine = type == "floor" && mine && mine->getMineId() == _core->getReplacesManager()->getReplaceID(place);
    // Who has given him the quest may live in two places. To look for him elsewhere would lead away from him.
    bool isGiver = objective.object_id == getTable().getNpcId(quest->getDefId());
    bool isNear = objective.type == ObjectiveType::TALK && (isThisMine || isGiver);
    if (isNear && turnTo(*_core, objective.object_id)) return;
    goToLocation(type, place, quest->getDefId());
}

void QuestManager::goToLocation(const std::string& locType, int locId, int questId) {
    if (locType == "floor") {
        int mine = _core->getReplacesManager()->getReplaceID(locId);
        if (!_core->getMapManager()->isMineLocked3(mine)) MapManager::checkAndEnterMine(_core, mine, false);
    } else if (locType == "camp") {
        _core->showScreen(ScreenType::CAMP_UPPER, Dynamic::object());
    } else if (locType == "city") {
        if (_core->getGameManagers()->getRegionsManager()->canEnterCity(locId))
            _core->showCityScreen(Dynamic::object({{"city_id", locId}}));
    } else if (locType == "map") {
        goToMapScreen(locId, questId);
    } else if (locType == "crafting_popup") {
        _core->showScreen(ScreenType::CRAFTING_EVENT_SCREEN, Dynamic::object());
    } else if (locType == "global_contract_popup") {
        MineGuest::ask(&MineGuest::openOwnScreen, 0);
    } else if (locType == "cooking_popup") {
        _core->showScreen(ScreenType::COOKING_EVENT_SCREEN, Dynamic::object());
    } else {
        MurroError::warning("QuestManager.goToLocation",
                            "invalid location locId:" + formatNumber(locId) + ", locType:" + locType);
    }
}

void QuestManager::goToMapScreen(int locId, int questId) {
    if (locId >= MAP_LOCATION_ID_EVALUATED_AS_LOCATION_ID) {
        MapLocation* location = _core->getMapManager()->getLocation(_core->getReplacesManager()->getReplaceID(locId));
        return _core->showMapScreen(location->getRegionId(), location->mobile_filter, 0, "", location->def_id);
    }
    std::string filter = locId == 2 ? "event" : locId == 1 ? "father" : "refresh";
    _core->showMapScreen(1, filter, filter == "event" ? getTable().getEventId(questId) : 0, "", 0);
}

void QuestManager::dispose_protected() {
    if (INpcQuests::instance == this) INpcQuests::instance = nullptr;
    _activeQuests.clear();
    AbstractGameObject::dispose_protected();
}
