#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// What a member gets for helping another one, by region; -1 where nothing is said.
class TeamRequestHelpsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getXpByRegion(int regionId) { return getByRegion(regionId, _index_xp, "xp"); }
    int getCoinsByRegion(int regionId) { return getByRegion(regionId, _index_coins, "coins"); }

private:
    int getByRegion(int regionId, int column, const char* what);
    Column _index_region_id{this, "region_id"};
    Column _index_xp{this, "xp"};
    Column _index_coins{this, "coins"};
};
