#include "game/people/teams/chest/TeamChestManager.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamChestsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/chest/TeamChestTaskManager.h"
#include "game/player/hud/HudButton.h"
#include "game/player/unlocks/SpecialWeeksManager.h"

static TeamChestManager* managerOf(Core& core) {
    return core.getGameManagers() ? core.getGameManagers()->getTeamChestManager() : nullptr;
}

static const HudButton::Register button(
    {.name = "teamChestButton",
     .icon = "ico_team_chest",
     .isShown =
         [](Core& core) {
             return core.getActiveScreen() == ScreenType::CAMP_UPPER && managerOf(core) &&
                    managerOf(core)->isRunning() && managerOf(core)->isUnlocked();
         },
     .open = [](Core& core) { core.showScreen(ScreenType::TEAM_CHEST, Dynamic::object()); },
     .getText =
         [](Core& core) {
             return LocalizationManager::formatTime(std::max(0, managerOf(core)->getSecondsToChange()), 24);
         },
     .getBadge =
         [](Core& core) {
             return managerOf(core)->getTaskManager() && managerOf(core)->getTaskManager()->isAnyTaskFinished() ? 1 : 0;
         }});

void TeamChestManager::init(Core* core) {
    _core = core;
    _mapTokens = readInt(core->getDataManager()->getMainXml()["team_chest"]["map_tokens"]);
    core->getGameManagers()->getSpecialWeeksManager()->onWeeksChanged.add(bind(this, &TeamChestManager::readWeek));
}

void TeamChestManager::readWeek() {
    const SpecialWeeksInstance* week = _core->getGameManagers()->getSpecialWeeksManager()->getSpecialWeekTeamChest();
    if (!week) return;
    int id = ReflectUtil::stringToIntDef(week->info, 0);
    if (id < 1)
        return MurroError::warning("TeamChestkManager.evaluate", "invalid team chest special week info: " + week->info);
    _teamChestId = id;
    _timeEnd = week->time_finish;
    _timeSecondPartStart = _timeEnd - _core->getLoadersManager()->getTeamChestsLoader()->getEndLockSeconds(id);
    waitForChange();
    update();
}

void TeamChestManager::waitForChange() {
    int left = getSecondsToChange();
    if (left < 1) return _change.stop();
    _change.set(ServerTime::now() + left, bind(this, [this] {
                    onStateChanged.dispatch();
                    waitForChange();
                }));
}

/// The tasks begin when he joins a team: a chest that a team fills is nothing for somebody who digs alone.
void TeamChestManager::update() {
    if (!_tasksManager && isRunning() && isUnlocked()) createTasks();
}

void TeamChestManager::createTasks() {
    Dynamic record = _core->getDataManager()->getMainXml()["team_chest"];
    std::vector<TaskDef> tasks;
    for (const Dynamic& entry : readList(record["tasks"]["item"])) {
        if (readInt(entry["def_id"]) < 1 || readInt(entry["id"]) < 1) {
            MurroError::warning("TaskChestManager.initTaskManager invalid data", "data: " + entry.toJson());
            continue;
        }
        tasks.push_back(_core->getLoadersManager()->getTeamChestsLoader()->tasks().getTask(readInt(entry["def_id"])));
        tasks.back().progress = readInt(entry["progress"]);
    }
    if (tasks.empty())
        MurroError::warning("TaskChestManager.initTaskManager", "no task data present, but team chest running");
    _tasksManager = make<TeamChestTaskManager>(_core.get(), this, tasks);
}

bool TeamChestManager::isRunning() const { return ServerTime::now() < _timeEnd; }
bool TeamChestManager::isUnlocked() const {
    return _core->getGameManagers()->getTeamsManager()->currentPlayerHasTeam();
}
bool TeamChestManager::isRunningFirstPart() const { return ServerTime::now() < _timeSecondPartStart; }
int TeamChestManager::getSecondsToChange() const {
    return isRunning() ? (isRunningFirstPart() ? _timeSecondPartStart : _timeEnd) - ServerTime::now() : -1;
}

void TeamChestManager::addMapTokens(int amount) { _mapTokens += amount; }

TeamChestManager::Chest TeamChestManager::getChest() const {
    TeamChestsLoaderCSV& table = *_core->getLoadersManager()->getTeamChestsLoader();
    Chest chest;
    int left = _mapTokens;
    for (int id : _teamChestId ? table.getChests(_teamChestId) : std::vector<int>()) {
        if (chest.id) {
            left -= chest.maxTokens;
            ++chest.filledBefore;
        }
        chest.id = id;
        chest.maxTokens = table.chests().getMapTokens(id);
        chest.tokens = std::min(left, chest.maxTokens);
        if (left < chest.maxTokens) break;
    }
    return chest;
}

void TeamChestManager::dispose_protected() {
    if (_tasksManager) _tasksManager->dispose();
    GameManagerInstance::dispose_protected();
}
