#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The items of random rewards, with the weight of each in its pool.
class RandomRewardItemLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getObjectId{this, "object_id"};
    TextColumn getType{this, "type"};
    TextColumn getAmount{this, "amount"}; // a formula of the level
    IntColumn getChance{this, "chance"};
    IntColumn getRegionId{this, "region_id"};
};
