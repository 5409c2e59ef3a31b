#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Rewards that replace others for the players of one test group.
class LevelupsRewardsABTestLoaderCSV : public DefinitionLoaderCSVBaseClass, public IGroupLoader {
public:
    std::string getGroup(int id) override { return getValueString(id, _index_group); }
    TextColumn getType{this, "type"};
    IntColumn getObjectId{this, "object_id"};
    IntColumn getAmount{this, "amount"};

private:
    Column _index_group{this, "group"};
};
