#include "game/backend/loaders/csv_loaders/LevelupsRewardsLoaderCSV.h"
#include "base/Register.h"

static const Register<LevelupsRewardsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("LevelupsRewardsLoaderCSV");

LevelupsRewardsLoaderCSV::LevelupsRewardsLoaderCSV()
    : _levelupRewardABTestLoaderCSV(make<LevelupsRewardsABTestLoaderCSV>()) {
    addSubmodule(_levelupRewardABTestLoaderCSV.get(), "levelups_reward_ab_tests");
}

std::string LevelupsRewardsLoaderCSV::getType(int id) {
    int other = variant(id);
    return other ? _levelupRewardABTestLoaderCSV->getType(other) : getValueString(id, _index_type);
}

int LevelupsRewardsLoaderCSV::getObjectId(int id) {
    int other = variant(id);
    return other ? _levelupRewardABTestLoaderCSV->getObjectId(other) : getValueInt(id, _index_object_id);
}

int LevelupsRewardsLoaderCSV::getAmount(int id) {
    int other = variant(id);
    return other ? _levelupRewardABTestLoaderCSV->getAmount(other) : getValueInt(id, _index_amount);
}
