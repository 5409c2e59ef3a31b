#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The items of random rewards, with the weight of each in its pool.
class RandomRewardItemLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    std::string getAmount(int id) { return getValueString(id, _index_amount); }    // a formula of the level
    int getChance(int id) { return getValueInt(id, _index_chance); }
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_chance{this, "chance"};
    Column _index_region_id{this, "region_id"};
};
