#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/TaskDef.h"

class TeamChestChestRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    ItemDef getReward(int id) {
        return {getValueInt(id, _index_object_id), getValueString(id, _index_type), getValueInt(id, _index_amount),
                getValueInt(id, _index_region_id)};
    }

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_region_id{this, "region_id"};
    Column _index_amount{this, "amount"};
};

/// The chests that a team fills, one after the other.
class TeamChestChestsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TeamChestChestsLoaderCSV();
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }
    int getMapTokens(int id) { return getValueInt(id, _index_map_tokens); }        // that fill it
    std::string getSpineAsset(int id) { return getValueString(id, _index_spine_asset); }
    std::string getSpineSkin(int id) { return getValueString(id, _index_spine_skin); }
    std::vector<ItemDef> getRewardsByRegion(int regionId, int id);                 // region 0: all

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_order_id{this, "order_id"};
    Column _index_map_tokens{this, "map_tokens"};
    Column _index_spine_asset{this, "spine_asset"}, _index_spine_skin{this, "spine_skin"};
    Column _index_rewards{this, "rewards"};
    Ref<TeamChestChestRewardsLoaderCSV> _rewards;
};

class TeamChestTasksLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }          // 0: everywhere
    int getChance(int id) { return getValueInt(id, _index_chance); }               // against that of the others
    TaskDef getTask(int id);                               // nothing is done for it yet

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_region_id{this, "region_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_map_tokens_reward{this, "map_tokens_reward"};
    Column _index_chance{this, "chance"};
};

/// Team chests: some days in which the members of a team do small tasks for map tokens, which fill chests.
class TeamChestsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TeamChestsLoaderCSV();
    int getGemsCancelTask(int id) { return getValueInt(id, _index_gems_cancel_task); }
    // before the end, in which tasks are only handed in
    int getEndLockSeconds(int id) { return getValueInt(id, _index_end_lock_seconds); }
    std::vector<int> getChests(int id);                    // in their order
    std::vector<int> getTaskIdsForChest(int id, int regionId);
    TeamChestChestsLoaderCSV& chests() const { return *_chests; }
    TeamChestTasksLoaderCSV& tasks() const { return *_tasks; }

private:
    Column _index_gems_cancel_task{this, "gems_cancel_task"};
    Column _index_end_lock_seconds{this, "end_lock_seconds"};
    Column _index_chests{this, "chests"};
    Column _index_tasks{this, "tasks"};
    Ref<TeamChestChestsLoaderCSV> _chests;
    Ref<TeamChestTasksLoaderCSV> _tasks;
};
