#include "game/backend/loaders/csv_loaders/TowersLoaderCSV.h"
#include "base/Register.h"

static const Register<TowersLoaderCSV, DefinitionLoaderCSVBaseClass> towersLoaderCSV("TowersLoaderCSV");
static const Register<LeaderBoardsLoaderCSV, DefinitionLoaderCSVBaseClass>
    leaderBoardsLoaderCSV("LeaderBoardsLoaderCSV");

InfoScreensDef TowersLoaderCSV::getInfos(int id) {
    std::vector<InfoScreenItemDef> pages;
    for (int page : getValueVectorInt(id, _index_infos)) pages.push_back(_infosLoader->getPage(page));
    return InfoScreensDef(pages);
}

LeaderBoardsLoaderCSV::LeaderBoardsLoaderCSV() {
    addSubmodule(_positionsLoader.get(), "leaderboards_positions");
    addSubmodule(_rewardsLoader.get(), "leaderboards_positions_rewards");
}

std::vector<ItemDef> LeaderBoardsLoaderCSV::getRewards(int leaderboardId, int position, int regionId) {
    std::vector<ItemDef> rewards;
    for (int row : getValueVectorInt(leaderboardId, _index_positions)) {
        if (_positionsLoader->getLeaderBoardPosition(row) != position) continue;
        for (int id : _positionsLoader->getRewards(row)) {
            ItemDef reward = _rewardsLoader->getReward(id);
            if ((reward.region_id == 0 || reward.region_id == regionId) && reward.object_id && reward.amount)
                rewards.push_back(reward);
        }
        break;
    }
    return rewards;
}
