#include "game/backend/loaders/csv_loaders/TreasuresLoaderCSV.h"
#include "base/Register.h"

static const Register<TreasuresLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TreasuresLoaderCSV");

TreasuresLoaderCSV::TreasuresLoaderCSV() : _rewards(make<TreasuresRewardLoaderCSV>()) {
    addSubmodule(_rewards.get(), "collections_reward");
}

std::vector<ItemDef> TreasuresLoaderCSV::getRewards(int id) {
    return _rewards->getItems(getValueVectorInt(id, _index_reward));
}
std::vector<ItemDef> TreasuresLoaderCSV::getRewardsForSegmentedRegion(int id, int region) {
    return _rewards->getItems(getValueVectorInt(id, _index_reward), region);
}
