#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"
#include <map>

class LocationReplacesManager;
class LocationsLoaderCSV;

/// Texts, pictures and sizes of single mini-games.
class MiniGameConfigsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getKey{this, "key"};
    TextColumn getValue{this, "value"};
};

/// What solving one pays.
class MiniGameRewardsLoaderCSV : public RegionItemsLoaderCSV {};

/// The puzzles that wait in mines.
class MiniGamesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    MiniGamesLoaderCSV();
    TextColumn getName{this, "name"};
    TextColumn getType{this, "type"};
    IntColumn getDifficulty{this, "difficulty"}; // pieces to place, or pushes to undo
    // seconds until it can be solved by itself; below 0: never
    IntColumn getAutoSolve{this, "auto_solve"};
    IntColumn getLocation{this, "location"};
    IntColumn getFloor{this, "floor"};
    IntColumn getRowY{this, "row_y"};
    IntColumn getColumnX{this, "column_x"};
    // what starts it: tile, step, npc
    TextColumn getShowObjectType{this, "show_object_type"};
    IntColumn getShowObjectId{this, "show_object_id"};
    FlagColumn getActive{this, "active"};
    std::vector<int> getMiniGamesForLocation(int locationId, int floorId);
    std::map<std::string, std::string> getConfig(int id);
    std::vector<ItemDef> getRewards(int id, int forRegion);
    bool hasAnyRewards(int id); // in any region
    int getEventIdByMinigame(int id, LocationsLoaderCSV* locationsLoader,
                             const LocationReplacesManager* locationReplacesManager);

private:
    Column _index_configs{this, "configs"};
    Column _index_rewards{this, "rewards"};
    Ref<MiniGameConfigsLoaderCSV> _configs;
    Ref<MiniGameRewardsLoaderCSV> _rewards;
};
