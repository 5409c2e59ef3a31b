#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"
#include <map>

class LocationReplacesManager;
class LocationsLoaderCSV;

/// Texts, pictures and sizes of single mini-games.
class MiniGameConfigsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getKey(int id) { return getValueString(id, _index_key); }
    std::string getValue(int id) { return getValueString(id, _index_value); }

private:
    Column _index_key{this, "key"};
    Column _index_value{this, "value"};
};

/// What solving one pays.
class MiniGameRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getAmount(int id) { return getValueInt(id, _index_amount); }
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }  // 0: everywhere

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_region_id{this, "region_id"};
};

/// The puzzles that wait in mines.
class MiniGamesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    MiniGamesLoaderCSV();
    std::string getName(int id) { return getValueString(id, _index_name); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getDifficulty(int id) { return getValueInt(id, _index_difficulty); } // pieces to place, or pushes to undo
    // seconds until it can be solved by itself; below 0: never
    int getAutoSolve(int id) { return getValueInt(id, _index_auto_solve); }
    int getLocation(int id) { return getValueInt(id, _index_location); }
    int getFloor(int id) { return getValueInt(id, _index_floor); }
    int getRowY(int id) { return getValueInt(id, _index_row_y); }
    int getColumnX(int id) { return getValueInt(id, _index_column_x); }
    // what starts it: tile, step, npc
    std::string getShowObjectType(int id) { return getValueString(id, _index_show_object_type); }
    int getShowObjectId(int id) { return getValueInt(id, _index_show_object_id); }
    bool getActive(int id) { return getValueInt(id, _index_active) == 1; }
    std::vector<int> getMiniGamesForLocation(int locationId, int floorId);
    std::map<std::string, std::string> getConfig(int id);
    std::vector<ItemDef> getRewards(int id, int forRegion);
    bool hasAnyRewards(int id); // in any region
    int getEventIdByMinigame(int id, LocationsLoaderCSV* locationsLoader,
                             const LocationReplacesManager* locationReplacesManager);

private:
    Column _index_type{this, "type"};
    Column _index_name{this, "name"};
    Column _index_difficulty{this, "difficulty"};
    Column _index_auto_solve{this, "auto_solve"};
    Column _index_location{this, "location"};
    Column _index_floor{this, "floor"};
    Column _index_row_y{this, "row_y"};
    Column _index_column_x{this, "column_x"};
    Column _index_show_object_type{this, "show_object_type"};
    Column _index_show_object_id{this, "show_object_id"};
    Column _index_active{this, "active"};
    Column _index_configs{this, "configs"};
    Column _index_rewards{this, "rewards"};
    Ref<MiniGameConfigsLoaderCSV> _configs;
    Ref<MiniGameRewardsLoaderCSV> _rewards;
};
