#include "game/backend/loaders/csv_loaders/LevelupsLoaderCSV.h"
#include "base/Register.h"
#include <algorithm>

static const Register<LevelupsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("LevelupsLoaderCSV");

LevelupsLoaderCSV::LevelupsLoaderCSV() : _levelupsRewardsLoaderCSV(make<LevelupsRewardsLoaderCSV>()) {
    addSubmodule(_levelupsRewardsLoaderCSV.get(), "levelups_reward");
}

double LevelupsLoaderCSV::getXp(int level) {
    if (_max_key < 0) {
        _max_key = 0;
        for (int id : getKeys()) _max_key = std::max(_max_key, id);
    }
    return level < _max_key ? getValueNumber(level, _index_xp) : 0;
}

std::vector<ItemDef> LevelupsLoaderCSV::getRewards(int level) {
    std::vector<ItemDef> rewards;
    for (int id : getValueVectorInt(level, _index_reward)) {
        ItemDef reward{_levelupsRewardsLoaderCSV->getObjectId(id), _levelupsRewardsLoaderCSV->getType(id),
                       _levelupsRewardsLoaderCSV->getAmount(id)};
        if (reward.object_id && reward.amount) rewards.push_back(reward);
    }
    return rewards;
}
