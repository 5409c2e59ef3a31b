#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/InfoScreensDef.h"
#include "game/backend/records/ItemDef.h"

/// The pages that explain a tower.
class TowerInfoLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    InfoScreenItemDef getPage(int id) {
        return {getValueInt(id, _index_order_id), getValueString(id, _index_title), getValueString(id, _index_desc),
                getValueString(id, _index_asset)};
    }

private:
    Column _index_order_id{this, "order_id"};
    Column _index_title{this, "title"};
    Column _index_desc{this, "desc"};
    Column _index_asset{this, "asset"};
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
    InfoScreensDef getInfos(int id);

private:
    Column _index_available_character_skins{this, "available_character_skins"};
    Column _index_infos{this, "infos"};
    Ref<TowerInfoLoaderCSV> _infosLoader = make<TowerInfoLoaderCSV>();
};

class LeaderBoardsPositionsRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    ItemDef getReward(int id) {
        return {getValueInt(id, _index_object_id), getValueString(id, _index_type), getValueInt(id, _index_amount),
                getValueInt(id, _index_region_id)};
    }

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_region_id{this, "region_id"};
};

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
    std::vector<ItemDef> getRewards(int leaderboardId, int position, int regionId);       // none for most places

private:
    Column _index_positions{this, "positions"};
    Ref<LeaderBoardsPositionsLoaderCSV> _positionsLoader = make<LeaderBoardsPositionsLoaderCSV>();
    Ref<LeaderBoardsPositionsRewardsLoaderCSV> _rewardsLoader = make<LeaderBoardsPositionsRewardsLoaderCSV>();
};
