#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"

/// Events in which things are crafted from what their mines hold.
class CraftingEventLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    static constexpr int PROGRESS_LOCK_DURATION =
        172800; // seconds before an event's end from which its mines are closed
    TextColumn getNameLoc{this, "name_loc"};
    ItemDef getReward(int id) {
        return {getValueInt(id, _index_reward_object_id), getValueString(id, _index_reward_object_type),
                getValueInt(id, _index_reward_amount)};
    }

private:
    Column _index_material_name_loc{this, "material_name_loc"};
    Column _index_reward_step{this, "reward_step"};
    Column _index_reward_object_type{this, "reward_object_type"};
    Column _index_reward_object_id{this, "reward_object_id"};
    Column _index_reward_amount{this, "reward_amount"};
};
