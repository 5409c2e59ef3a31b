#pragma once
#include "game/backend/loaders/InfosLoaderCSV.h"
#include "game/backend/loaders/ItemsLoaderCSV.h"

/// The pages that explain a tower.
class TowerInfoLoaderCSV : public InfosLoaderCSV {
    std::string getTitle(int id) const override { return _title(id); }
    TextColumn _title{this, "title"};
};

class TowersLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TowersLoaderCSV() { addSubmodule(_infosLoader.get(), "towers_infos"); }
    TextColumn getName{this, "name"};
    IntColumn getEnergyId{this, "energy_id"};
    std::vector<int> getAvailableCharacterSkins(int id) {
        return getValueVectorInt(id, _index_available_character_skins);
    }
    IntColumn getHighestFloorLevel{this, "highest_floor_level"};
    InfoScreensDef getInfos(int id) { return _infosLoader->getInfos(getValueVectorInt(id, _index_infos)); }

private:
    Column _index_available_character_skins{this, "available_character_skins"};
    Column _index_infos{this, "infos"};
    Ref<TowerInfoLoaderCSV> _infosLoader = make<TowerInfoLoaderCSV>();
};

class LeaderBoardsPositionsRewardsLoaderCSV : public RegionItemsLoaderCSV {};

class LeaderBoardsPositionsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getLeaderBoardPosition{this, "position"};
    std::vector<int> getRewards(int id) { return getValueVectorInt(id, _index_rewards); }

private:
    Column _index_rewards{this, "rewards"};
};

/// What the best players of an event get at its end.
class LeaderBoardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    LeaderBoardsLoaderCSV();
    TextColumn getName{this, "name"};
    std::vector<ItemDef> getRewards(int leaderboardId, int position, int regionId); // none for most places

private:
    Column _index_positions{this, "positions"};
    Ref<LeaderBoardsPositionsLoaderCSV> _positionsLoader = make<LeaderBoardsPositionsLoaderCSV>();
    Ref<LeaderBoardsPositionsRewardsLoaderCSV> _rewardsLoader = make<LeaderBoardsPositionsRewardsLoaderCSV>();
};
