/*
 * Keeps the player's tasks for the team chest: it counts their progress, lets finished ones be
 * claimed and draws successors for those that leave. claimTask() and changeTask() check the task
 * and the time left, then call replace(), which swaps the entry in place and returns the new id
 * for the DataManager. In the first part of the event all of this works. In the last hours only
 * finished tasks can still be claimed, and no new ones follow.
 */
#include "game/people/teams/chest/TeamChestTaskManager.h"
#include "base/Random.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamChestsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/people/teams/chest/TeamChestManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/CampRope.h"
#include "game/player/inventory/InventoryManager.h"
#include <algorithm>

constexpr int FOUNDRY = 4; // the building's id
constexpr int PRICE_WITHOUT_TABLE = 99;

TeamChestTaskManager::TeamChestTaskManager(Core* core, TeamChestManager* manager, std::vector<TaskDef> tasks)
    : TaskManager(std::move(tasks), core->getGlobalTaskManager()), _core(core), _teamChestManager(manager) {
    for (TaskDef& task : _tasks) task.evaluateStaticProgress(*core->getEnergyManager());
    // Runs backwards because replace() shortens the list when no successor is found. With tasks A,
    // B, C and B dropped at index 1, the next index 0 is still A; a forward loop would step over
    // C.
    for (int i = getTasksLength() - 1; i >= 0; --i)
        if (!core->getLoadersManager()->getTeamChestsLoader()->tasks().exists(_tasks[size_t(i)].def_id))
            replace(i); // it has left the game
    // In the last hours nothing more can be done for them.
    if (!manager->isRunningFirstPart()) std::erase_if(_tasks, [](const TaskDef& task) { return !task.isFinished(); });
}

int TeamChestTaskManager::addProgress(const std::string& p_actionType, double p_progress) {
    return _teamChestManager && _teamChestManager->isRunningFirstPart()
               ? TaskManager::addProgress(p_actionType, p_progress)
               : 0;
}

int TeamChestTaskManager::getTaskChangeGemCost() const {
    int id = _teamChestManager ? _teamChestManager->getTeamChestId() : 0;
    // An id of 0 stands for no chest, and then there is no table row to read the price from.
    return id > 0 ? _core->getLoadersManager()->getTeamChestsLoader()->getGemsCancelTask(id) : PRICE_WITHOUT_TABLE;
}

bool TeamChestTaskManager::claimTask(int taskId) {
    TaskDef* task = getTaskByDefId(taskId);
    if (!task || !task->isFinished() || !_teamChestManager->isRunning()) {
        MurroError::warning("TeamChestTaskManager.claimTask", "can't be claimed: " + std::to_string(taskId));
        return false;
    }
    // Copied first, because replace() removes the entry that the pointer leads to.
    int tokens = task->tokens_reward;
    // The new id goes along with the old one; it is 0 when no task follows.
    _core->getDataManager()->claimTeamChestTask(taskId, replace(getTaskIndex(taskId)));
    _teamChestManager->addMapTokens(tokens);
    return true;
}

bool TeamChestTaskManager::changeTask(int taskId, const VideoRewardGeneratedId* video) {
    TaskDef* task = getTaskByDefId(taskId);
    // A finished task can't be changed, only claimed.
    if (!task || task->isFinished() || !_teamChestManager->isRunningFirstPart()) {
        MurroError::warning("TeamChestTaskManager.cancelTask", "can't be changed: " + std::to_string(taskId));
        return false;
    }
    _core->getDataManager()->changeTeamChestTask(taskId, replace(getTaskIndex(taskId)), video);
    return true;
}

int TeamChestTaskManager::replace(int index) {
    // Drawn up before the removal, while the entry still holds the id that must not come back at
    // once.
    std::vector<int> allowed = getAllowedTasks(_tasks[size_t(index)].def_id);
    removeTaskAtIndex(index);
    // The entry is gone by now, so in these cases the list simply stays one shorter.
    if (!_teamChestManager->isRunningFirstPart() || allowed.empty()) return 0;
    TeamChestTasksLoaderCSV& table = _core->getLoadersManager()->getTeamChestsLoader()->tasks();
    int sum = 0;
    for (int id : allowed) sum += table.getChance(id);
    // Weighted draw: each chance is taken off the drawn number until it falls below 0. With
    // chances 1, 3, 2 the sum is 6; a drawn 3 becomes 2, then -1, so the second task is chosen.
    // The search stops before the last entry, which is the result if no earlier one fits, also
    // when all chances are 0. At least 1 is passed so that the range is never empty.
    int drawn = Random::below(std::max(1, sum));
    auto chosen =
        std::find_if(allowed.begin(), allowed.end() - 1, [&](int id) { return (drawn -= table.getChance(id)) < 0; });
    TaskDef task = table.getTask(*chosen);
    task.evaluateStaticProgress(*_core->getEnergyManager());
    // The same index as before, so the other tasks keep their places.
    addTaskAtIndex(task, index);
    return *chosen;
}

/// None that he has already, and none that he can't do yet.
std::vector<int> TeamChestTaskManager::getAllowedTasks(int replaced) const {
    TeamChestsLoaderCSV& table = *_core->getLoadersManager()->getTeamChestsLoader();
    std::vector<int> allowed =
        table.getTaskIdsForChest(_teamChestManager->getTeamChestId(), _core->getDataManager()->getLastRegion());
    // The rubble counted now must cover the whole task: one that asks for 10 is left out at 9 and
    // allowed at 10.
    std::erase_if(allowed, [&](int id) {
        TaskDef task = table.tasks().getTask(id);
        bool lacksFoundry = task.type == TaskDef::TASK_PRODUCE_ALLOY &&
                            !_core->getInventoryManager()->hasItem(ItemType::ADDON_BUILDING, FOUNDRY, 1),
             lacksRubble = task.type == TaskDef::TASK_REMOVE_DEBRIS && task.maxProgress > CampRope::countRubble(*_core);
        return lacksFoundry || lacksRubble || id == replaced || getTaskIndex(id) >= 0;
    });
    return allowed;
}
