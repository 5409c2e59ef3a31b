/*
 * Joins the tables of team chests, their rewards and their tasks. TeamChestsLoaderCSV owns the
 * loaders of chests and tasks as submodules, and the one of chests owns that of rewards. Rewards
 * and tasks are both narrowed to a region by isOf, so the rule for region 0 is the same for them.
 */
#include "game/backend/loaders/csv_loaders/TeamChestsLoaderCSV.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include <algorithm>

static const Register<TeamChestsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TeamChestsLoaderCSV");

/// Region 0 on either side means all.
static bool isOf(int region, int asked) { return region == asked || region < 1 || asked < 1; }

TeamChestChestsLoaderCSV::TeamChestChestsLoaderCSV() : _rewards(make<TeamChestChestRewardsLoaderCSV>()) {
    addSubmodule(_rewards.get(), "team_chests_chests_rewards");
}

int TeamChestChestsLoaderCSV::getMapTokens(int id) {
    // A row with 250 gives 250; one with 0 or less is logged and gives USUAL_MAP_TOKENS.
    if (int tokens = getValueInt(id, _index_map_tokens); tokens > 0) return tokens;
    MurroError::warning("TeamChestRewardsTab.displayChest", "max progress 0 for chest " + std::to_string(id));
    return USUAL_MAP_TOKENS;
}

std::vector<ItemDef> TeamChestChestsLoaderCSV::getRewardsByRegion(int regionId, int id) {
    // The items are fetched without a region and filtered here: for region 2 those of 0 and 2
    // stay, for region 0 all do.
    std::vector<ItemDef> rewards = _rewards->getItems(getValueVectorInt(id, _index_rewards));
    std::erase_if(rewards, [regionId](const ItemDef& item) { return !isOf(item.region_id, regionId); });
    return rewards;
}

TaskDef TeamChestTasksLoaderCSV::getTask(int id) {
    TaskDef task;
    task.def_id = id;
    task.type = getValueString(id, _index_type);
    task.maxProgress = getValueInt(id, _index_amount);
    task.tokens_reward = getValueInt(id, _index_map_tokens_reward);
    return task;
}

TeamChestsLoaderCSV::TeamChestsLoaderCSV()
    : _chests(make<TeamChestChestsLoaderCSV>()), _tasks(make<TeamChestTasksLoaderCSV>()) {
    addSubmodule(_chests.get(), "team_chests_chests");
    addSubmodule(_tasks.get(), "team_chests_tasks");
}

std::vector<int> TeamChestsLoaderCSV::getChests(int id) {
    std::vector<int> chests = getValueVectorInt(id, _index_chests);
    // Chests with the same order_id stay as the column lists them, so the result doesn't change
    // between calls.
    std::stable_sort(chests.begin(), chests.end(),
                     [this](int a, int b) { return _chests->getOrderId(a) < _chests->getOrderId(b); });
    return chests;
}

std::vector<int> TeamChestsLoaderCSV::getTaskIdsForChest(int id, int regionId) {
    // The id is a row of this table, not that of a single chest.
    std::vector<int> tasks = getValueVectorInt(id, _index_tasks);
    // Ids without a row are dropped first, so the region is asked just of tasks that exist.
    std::erase_if(tasks, [&](int task) { return !_tasks->exists(task) || !isOf(_tasks->getRegionId(task), regionId); });
    return tasks;
}
