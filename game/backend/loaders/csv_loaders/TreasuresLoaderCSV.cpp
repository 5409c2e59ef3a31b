#include "game/backend/loaders/csv_loaders/TreasuresLoaderCSV.h"
#include "base/Register.h"

static const Register<TreasuresLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TreasuresLoaderCSV");

TreasuresLoaderCSV::TreasuresLoaderCSV() : _rewards(make<TreasuresRewardLoaderCSV>()) {
    addSubmodule(_rewards.get(), "collections_reward");
}

std::vector<ItemDef> TreasuresLoaderCSV::getRewards(int id) {
    std::vector<ItemDef> rewards;
    for (int reward : getValueVectorInt(id, _index_reward)) rewards.push_back(_rewards->getReward(reward));
    return rewards;
}

std::vector<ItemDef> TreasuresLoaderCSV::getRewardsForSegmentedRegion(int id, int region) {
    std::vector<ItemDef> rewards = getRewards(id);
    std::erase_if(rewards,
                  [region](const ItemDef& reward) { return reward.region_id != 0 && reward.region_id != region; });
    return rewards;
}
