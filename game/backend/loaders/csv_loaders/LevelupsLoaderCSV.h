#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/csv_loaders/LevelupsRewardsLoaderCSV.h"
#include "game/backend/records/ItemDef.h"

/// The player's levels: the experience that each needs, and what reaching it pays.
class LevelupsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    LevelupsLoaderCSV();
    /// What a level needs until the next; 0 at the highest.
    double getXp(int level);
    std::vector<ItemDef> getRewards(int level);

private:
    Column _index_xp{this, "xp"};
    Column _index_reward{this, "reward"};

    Ref<LevelupsRewardsLoaderCSV> _levelupsRewardsLoaderCSV;
    int _max_key = -1; // the highest level; -1: not asked for yet
};
