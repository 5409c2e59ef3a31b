#include "game/seasons/daily/DailyTasksManager.h"
#include "base/Lists.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/QuestsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/hud/HudButton.h"
#include "game/player/inventory/CampRope.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/seasons/daily/DailyTasksTaskManager.h"
#include "game/story/quests/QuestManager.h"
#include "game/world/map/MapLocation.h"
#include "game/world/map/MapManager.h"
#include <algorithm>
#include <limits>

static DailyTasksManager* managerOf(Core& core) {
    return core.getGameManagers() ? core.getGameManagers()->getDailyTasksManager() : nullptr;
}

static const HudButton::Register
    button({.name = "dailyTaskButton",
            .icon = "ico_calendar",
            .isShown =
                [](Core& core) {
                    bool isPlace =
                        core.getActiveScreen() == ScreenType::CAMP_UPPER || core.getActiveScreen() == ScreenType::MINE;
                    return isPlace && !BottomMenu::isOnTowerFloor(core) && managerOf(core) &&
                           managerOf(core)->isRunning();
                },
            .open = [](Core& core) { managerOf(core)->openDailyTaskScreen(); },
            .getBadge = [](Core& core) { return managerOf(core)->isAnyTaskOrRewardNew() ? 1 : 0; },
            .getNews = [](Core& core) { // in a mine it would hide what he digs
                return managerOf(core)->isFreshlyStarted() && core.getActiveScreen() == ScreenType::CAMP_UPPER
                           ? LocalizationManager::trans("GUI3599") + "\n" + LocalizationManager::trans("GUI3600")
                           : std::string();
            }});

DailyTasksLoaderCSV& DailyTasksManager::table() const { return *_core->getLoadersManager()->getDailyTasksLoader(); }

void DailyTasksManager::init(Core* core) {
    _core = core;
    core->getQuestManager()->onQuestAccepted.add(bind(this, &DailyTasksManager::checkToStartDailyTask));
}

/// Events and the tower have a say in which mines are left.
void DailyTasksManager::begin() {
    Dynamic record = _core->getDataManager()->getMainXml()["daily_task"];
    int id = readInt(record["def_id"]);
    if (id < 1) return;
    _tokenAmount = readInt(record["tokens"]);
    _claimedRewards = readIntList(record["claimed_rewards"].toText());
    std::vector<TaskDef> active, claimed;
    for (const Dynamic& entry : readList(record["tasks"])) {
        int task = readInt(entry["def_id"]);
        if (!table().tasks().exists(task)) { // it may have left the game
            MurroError::warning("TaskChestManager.initTaskManager invalid data", "data: " + entry.toJson());
            continue;
        }
        TaskDef def = table().tasks().getTask(task);
        def.progress = readInt(entry["progress"]);
        def.created_at = readInt(entry["created_at"]);
        def.completed_at = readInt(entry["completed_at"]);
        (def.isClaimed() ? claimed : active).push_back(def);
    }
    start(id, active, claimed);
    _isAnyTaskOrRewardNew = _tasksManager->isAnyTaskFinished() || getFirstIndex(RewardState::FINISHED) >= 0;
    evaluateCompleted();
}

void DailyTasksManager::checkToStartDailyTask(QuestDef* quest) {
    if (isRunning() || !DAILY_TASKS_ENABLED) return;
    for (int id : table().getKeys()) {
        if (table().getStartQuest(id) != quest->getDefId()) continue;
        _tokenAmount = 0;
        _claimedRewards.clear();
        _isFreshlyStarted = _isAnyTaskOrRewardNew = true;
        start(id, {}, {});
        return onChanged.dispatch();
    }
}

static int countQuestsLeft(QuestManager& quests) {
    return int(std::ranges::count_if(quests.getTable().getKeys(), [&](int id) {
        bool canBegin = !quests.isQuestFinished(id) && quests.meetStartRequirements(id);
        return !quests.isTechQuest(id) && (quests.isQuestActive(id) || canBegin);
    }));
}

static int countMinesLeft(Core& core) {
    return int(std::ranges::count_if(core.getLoadersManager()->getLocationLoader()->getKeys(), [&](int id) {
        const MapLocation& mine = *core.getMapManager()->getLocation(id);
        return !mine.isRefreshable() && mine.getDiggableTiles() > 0 && MapManager::isReachable(&core, id);
    }));
}

/// Rubble ends, until a longer rope reaches more of it; and so do quests and mines, until there are new ones.
static int countLeft(Core& core, const std::string& type) {
    if (type == TaskDef::TASK_REMOVE_DEBRIS) return CampRope::countRubble(core);
    if (type == TaskDef::TASK_COMPLETE_QUEST) return countQuestsLeft(*core.getQuestManager());
    if (type == TaskDef::TASK_COMPLETE_MINE) return countMinesLeft(core);
    return std::numeric_limits<int>::max();
}

void DailyTasksManager::start(int id, const std::vector<TaskDef>& tasks, const std::vector<TaskDef>& completedTasks) {
    _dailyTaskId = id;
    _rewards = table().getRewards(id);
    _tasksManager = make<DailyTasksTaskManager>(
        id, tasks, completedTasks, &table(), _core->getDataManager(), _core->getGlobalTaskManager(),
        _core->getEnergyManager(), [core = _core](const std::string& type) { return countLeft(*core, type); });
    _tasksManager->getTaskChangedCallback().add(bind(this, [this] { onChanged.dispatch(); }));
    _tasksManager->onTaskAdded.add(bind(this, &DailyTasksManager::markAsNew));
    _tasksManager->onTaskFulfilled.add(bind(this, &DailyTasksManager::markAsNew));
}

void DailyTasksManager::evaluateCompleted() {
    if (!isRunning() || !_tasksManager->isCompleted() || getFirstIndex(RewardState::FINISHED) >= 0 ||
        getFirstIndex(RewardState::NOT_FINISHED) >= 0)
        return;
    _dailyTaskId = 0;
    onChanged.dispatch();
    std::exchange(_tasksManager, nullptr)->dispose();
}

void DailyTasksManager::openDailyTaskScreen() {
    if (!isRunning() || !_core || _core->getActiveScreen() == ScreenType::DAILY_TASKS) return;
    constexpr const char* OPENED = "opened_daily_tasks"; // by the player of that id
    _isFreshlyStarted = _isAnyTaskOrRewardNew = false;
    _core->showScreen(ScreenType::DAILY_TASKS, Dynamic::object());
    PersistentStorageService& storage = PersistentStorageService::instance();
    if (!_tasksManager->getCompletedTasks().empty() || storage.getString(OPENED) == Session::getUid()) return;
    DWHEvents::sendDailyTaskAccept(_core->getInventoryManager()->getCurrentXp());
    storage.setString(OPENED, Session::getUid());
}

void DailyTasksManager::claimTask(int taskId) {
    if (!isRunning() || !_tasksManager->claimTask(taskId)) return;
    _tokenAmount += table().tasks().getTask(taskId).tokens_reward;
    _core->getInventoryManager()->collectReward("DailyTasksManager.claimTask", table().tasks().getTaskRewards(taskId));
    if (!_tasksManager->isCompleted()) return;
    onChanged.dispatch(); // the screen counts the last tokens, too
    _core->getPopupManager()->showDialog("DailyTaskFinishedPopup", Dynamic::object()); // also tells when new ones come
    evaluateCompleted();
}

int DailyTasksManager::getRelativeReqForMainReward(int index) const {
    return _rewards[size_t(index)].req_total_tokens - (index ? _rewards[size_t(index) - 1].req_total_tokens : 0);
}

double DailyTasksManager::getFill(int index) const {
    int wanted = getRelativeReqForMainReward(index), before = _rewards[size_t(index)].req_total_tokens - wanted;
    return wanted < 1 ? 0 : std::clamp(double(_tokenAmount - before) / wanted, 0.0, 1.0);
}

DailyTasksManager::RewardState DailyTasksManager::getRewardState(int index) const {
    const DailyTaskMainRewardDef& reward = _rewards[size_t(index)];
    if (_tokenAmount < reward.req_total_tokens) return RewardState::NOT_FINISHED;
    return contains(_claimedRewards, reward.def_id) ? RewardState::CLAIMED : RewardState::FINISHED;
}

int DailyTasksManager::getFirstIndex(RewardState state) const {
    for (int i = 0; i < int(_rewards.size()); ++i)
        if (getRewardState(i) == state) return i;
    return -1;
}

void DailyTasksManager::claimMainReward(int index) {
    if (!isRunning() || getRewardState(index) != RewardState::FINISHED) return;
    const DailyTaskMainRewardDef& reward = _rewards[size_t(index)];
    _claimedRewards.push_back(reward.def_id);
    _core->getDataManager()->claimDailyTaskMainReward(reward.def_id, _dailyTaskId);
    _core->getInventoryManager()->collectReward("DailyTasksManager.claimMainReward", reward.rewards);
    onChanged.dispatch();
    evaluateCompleted();
}

void DailyTasksManager::dispose_protected() {
    if (_tasksManager) _tasksManager->dispose();
    GameManagerInstance::dispose_protected();
}
