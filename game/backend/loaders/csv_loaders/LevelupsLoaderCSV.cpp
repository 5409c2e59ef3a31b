/*
 * Registers the level table and joins each level's reward ids to the rows of the "levelups_reward"
 * submodule.
 */
#include "game/backend/loaders/csv_loaders/LevelupsLoaderCSV.h"
#include "base/Register.h"
#include <algorithm>

static const Register<LevelupsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("LevelupsLoaderCSV");

LevelupsLoaderCSV::LevelupsLoaderCSV() : _levelupsRewardsLoaderCSV(make<LevelupsRewardsLoaderCSV>()) {
    addSubmodule(_levelupsRewardsLoaderCSV.get(), "levelups_reward");
}

// The highest key is found on the first call and kept, so the rows must be loaded by then. With
// levels 1 to 50, 49 reads its row and 50 gives 0.
double LevelupsLoaderCSV::getXp(int level) {
    if (_max_key < 0) {
        _max_key = 0;
        for (int id : getKeys()) _max_key = std::max(_max_key, id);
    }
    return level < _max_key ? getValueNumber(level, _index_xp) : 0;
}

std::vector<ItemDef> LevelupsLoaderCSV::getRewards(int level) {
    std::vector<ItemDef> rewards = _levelupsRewardsLoaderCSV->getItems(getValueVectorInt(level, _index_reward));
    std::erase_if(rewards, &ItemsLoaderCSV::isNothing);
    return rewards;
}
