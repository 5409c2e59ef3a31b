#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"

using LevelupsRewardsABTestLoaderCSV = ItemsABTestLoaderCSV;

/// What a level-up pays, one reward a row.
class LevelupsRewardsLoaderCSV : public TestedItemsLoaderCSV<ItemsLoaderCSV> {
public:
    LevelupsRewardsLoaderCSV() : TestedItemsLoaderCSV("levelups_reward_ab_tests") {}
};
