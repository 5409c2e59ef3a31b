/*
 * Turns rows of the daily task tables into records. A campaign row only lists the ids of its tasks
 * and main rewards; the submodules added in the constructors hold the rows behind those ids, and
 * item tables nested below them supply the reward items. Both lists that a campaign hands out are
 * sorted here, so the order in its row decides only between equals.
 */
#include "game/backend/loaders/csv_loaders/DailyTasksLoaderCSV.h"
#include "base/Register.h"
#include <algorithm>

static const Register<DailyTasksLoaderCSV, DefinitionLoaderCSVBaseClass> registered("DailyTasksLoaderCSV");

DailyTasksRewardsLoaderCSV::DailyTasksRewardsLoaderCSV() : _items(make<ItemsLoaderCSV>()) {
    addSubmodule(_items.get(), "daily_tasks_rewards_rewards");
}

// The values are positional, so they must follow the field order of DailyTaskMainRewardDef.
DailyTaskMainRewardDef DailyTasksRewardsLoaderCSV::getReward(int id) {
    return {id, getValueInt(id, _index_order_id), getValueInt(id, _index_req_total_tokens),
            _items->getItems(getValueVectorInt(id, _index_rewards))};
}

DailyTasksTasksLoaderCSV::DailyTasksTasksLoaderCSV() : _items(make<ItemsLoaderCSV>()) {
    addSubmodule(_items.get(), "daily_tasks_tasks_rewards");
}

TaskDef DailyTasksTasksLoaderCSV::getTask(int id) {
    return {.def_id = id,
            .type = getValueString(id, _index_type),
            .maxProgress = double(getValueInt(id, _index_amount)),
            .tokens_reward = getValueInt(id, _index_token_reward)};
}

DailyTasksLoaderCSV::DailyTasksLoaderCSV()
    : _rewards(make<DailyTasksRewardsLoaderCSV>()), _tasks(make<DailyTasksTasksLoaderCSV>()) {
    addSubmodule(_rewards.get(), "daily_tasks_rewards");
    addSubmodule(_tasks.get(), "daily_tasks_tasks");
}

std::vector<int> DailyTasksLoaderCSV::getTaskIds(int id) {
    std::vector<int> ids = getValueVectorInt(id, _index_tasks);
    // Compares the order ids from the tasks table, not the task ids: tasks 7 and 9 with order ids
    // 2 and 1 come out as 9, 7.
    std::stable_sort(ids.begin(), ids.end(),
                     [this](int a, int b) { return _tasks->getOrderId(a) < _tasks->getOrderId(b); });
    return ids;
}

std::vector<DailyTaskMainRewardDef> DailyTasksLoaderCSV::getRewards(int id) {
    std::vector<DailyTaskMainRewardDef> rewards;
    for (int reward : getValueVectorInt(id, _index_rewards)) rewards.push_back(_rewards->getReward(reward));
    std::stable_sort(rewards.begin(), rewards.end(),
                     [](const auto& a, const auto& b) { return a.order_id < b.order_id; });
    return rewards;
}
