#include "game/backend/loaders/csv_loaders/TowersLoaderCSV.h"
#include "base/Register.h"

static const Register<TowersLoaderCSV, DefinitionLoaderCSVBaseClass> towersLoaderCSV("TowersLoaderCSV");
static const Register<LeaderBoardsLoaderCSV, DefinitionLoaderCSVBaseClass>
    leaderBoardsLoaderCSV("LeaderBoardsLoaderCSV");

LeaderBoardsLoaderCSV::LeaderBoardsLoaderCSV() {
    addSubmodule(_positionsLoader.get(), "leaderboards_positions");
    addSubmodule(_rewardsLoader.get(), "leaderboards_positions_rewards");
}

std::vector<ItemDef> LeaderBoardsLoaderCSV::getRewards(int leaderboardId, int position, int regionId) {
    for (int row : getValueVectorInt(leaderboardId, _index_positions)) {
        if (_positionsLoader->getLeaderBoardPosition(row) != position) continue;
        std::vector<ItemDef> rewards = _rewardsLoader->getItems(_positionsLoader->getRewards(row), regionId);
        std::erase_if(rewards, &ItemsLoaderCSV::isNothing);
        return rewards;
    }
    return {};
}
