#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"
#include "game/backend/records/TaskDef.h"

class TeamChestChestRewardsLoaderCSV : public RegionItemsLoaderCSV {};

/// The chests that a team fills, one after the other.
class TeamChestChestsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TeamChestChestsLoaderCSV();
    TextColumn getNameLoc{this, "name_loc"};
    IntColumn getOrderId{this, "order_id"};
    static constexpr int USUAL_MAP_TOKENS = 1000;
    int getMapTokens(int id); // that fill it: what needs none would always be full
    TextColumn getSpineAsset{this, "spine_asset"};
    TextColumn getSpineSkin{this, "spine_skin"};
    std::vector<ItemDef> getRewardsByRegion(int regionId, int id); // region 0: all

private:
    Column _index_map_tokens{this, "map_tokens"};
    Column _index_rewards{this, "rewards"};
    Ref<TeamChestChestRewardsLoaderCSV> _rewards;
};

class TeamChestTasksLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getNameLoc{this, "name_loc"};
    IntColumn getRegionId{this, "region_id"}; // 0: everywhere
    IntColumn getChance{this, "chance"}; // against that of the others
    TaskDef getTask(int id); // nothing is done for it yet

private:
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_map_tokens_reward{this, "map_tokens_reward"};
};

/// Team chests: some days in which the members of a team do small tasks for map tokens, which fill chests.
class TeamChestsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TeamChestsLoaderCSV();
    IntColumn getGemsCancelTask{this, "gems_cancel_task"};
    // before the end, in which tasks are only handed in
    IntColumn getEndLockSeconds{this, "end_lock_seconds"};
    std::vector<int> getChests(int id); // in their order
    std::vector<int> getTaskIdsForChest(int id, int regionId);
    TeamChestChestsLoaderCSV& chests() const { return *_chests; }
    TeamChestTasksLoaderCSV& tasks() const { return *_tasks; }

private:
    Column _index_chests{this, "chests"};
    Column _index_tasks{this, "tasks"};
    Ref<TeamChestChestsLoaderCSV> _chests;
    Ref<TeamChestTasksLoaderCSV> _tasks;
};
