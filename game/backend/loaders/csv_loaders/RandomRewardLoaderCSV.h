#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/csv_loaders/RandomRewardItemLoaderCSV.h"
#include "game/backend/records/RandomRewardItemDef.h"
#include <optional>

/// Pools of possible rewards. The same seed always draws the same one.
class RandomRewardLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    RandomRewardLoaderCSV();
    TextColumn getName{this, "name"};
    /// The items for a region (0: any) at the player's level.
    std::vector<RandomRewardItemDef> getItems(int id, int regionId, int level);
    std::optional<RandomRewardItemDef> getRandomRewardFromPool(int id, int regionId, double randomSeed, int level);

private:
    Column _index_items{this, "items"};

    Ref<RandomRewardItemLoaderCSV> _randomRewardItemLoader;
};
