#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"
#include "game/backend/records/TaskDef.h"

/// One reward for the tokens that a player has gathered with daily tasks.
struct DailyTaskMainRewardDef {
    int def_id = 0, order_id = 0;
    int req_total_tokens = 0; // since the campaign began
    std::vector<ItemDef> rewards;
};

/// The main rewards.
class DailyTasksRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    DailyTasksRewardsLoaderCSV();
    DailyTaskMainRewardDef getReward(int id);

private:
    Column _index_order_id{this, "order_id"};
    Column _index_req_total_tokens{this, "req_total_tokens"};
    Column _index_rewards{this, "rewards"};
    Ref<ItemsLoaderCSV> _items;
};

/// The single tasks.
class DailyTasksTasksLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    DailyTasksTasksLoaderCSV();
    TextColumn getNameLoc{this, "name_loc"};
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }
    std::vector<ItemDef> getTaskRewards(int id) { return _items->getItems(getValueVectorInt(id, _index_rewards)); }
    TaskDef getTask(int id); // nothing is done for it yet

private:
    Column _index_order_id{this, "order_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_token_reward{this, "token_reward"};
    Column _index_rewards{this, "rewards"};
    Ref<ItemsLoaderCSV> _items;
};

/// Campaigns of daily tasks. Each begins with a quest.
class DailyTasksLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    DailyTasksLoaderCSV();
    IntColumn getStartQuest{this, "start_quest"};
    IntColumn getNewTaskCooldown{this, "new_task_cooldown"}; // seconds
    std::vector<int> getTaskIds(int id); // in the order in which they are handed out
    std::vector<DailyTaskMainRewardDef> getRewards(int id); // from the cheapest
    DailyTasksTasksLoaderCSV& tasks() const { return *_tasks; }

private:
    Column _index_rewards{this, "rewards"};
    Column _index_tasks{this, "tasks"};
    Ref<DailyTasksRewardsLoaderCSV> _rewards;
    Ref<DailyTasksTasksLoaderCSV> _tasks;
};
