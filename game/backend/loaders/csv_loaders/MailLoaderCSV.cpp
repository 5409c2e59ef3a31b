#include "game/backend/loaders/csv_loaders/MailLoaderCSV.h"
#include "base/Register.h"

static const Register<MailLoaderCSV, DefinitionLoaderCSVBaseClass> registered("MailLoaderCSV");

std::vector<ItemDef> MailLoaderCSV::getRewards(int id) {
    std::vector<ItemDef> rewards;
    for (int line : getValueVectorInt(id, _index_rewards)) {
        ItemDef reward = _rewardsLoader->getReward(line);
        if (reward.object_id && reward.amount) rewards.push_back(reward);
    }
    return rewards;
}
