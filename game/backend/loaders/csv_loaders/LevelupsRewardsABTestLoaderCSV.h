#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Rewards that replace others for the players of one test group.
class LevelupsRewardsABTestLoaderCSV : public DefinitionLoaderCSVBaseClass, public IGroupLoader {
public:
    std::string getGroup(int id) override { return getValueString(id, _index_group); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    int getAmount(int id) { return getValueInt(id, _index_amount); }

private:
    Column _index_group{this, "group"};
    Column _index_type{this, "type"};
    Column _index_object_id{this, "object_id"};
    Column _index_amount{this, "amount"};
};
