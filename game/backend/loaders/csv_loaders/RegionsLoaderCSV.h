#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include <map>

/// The parts of the world, by the region's id (not the row's).
class RegionsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getRegionId(int row) { return getValueInt(row, _index_region_id); }
    int getId(int regionId);                               // its row; 0: none
    std::string getName(int regionId) { return getValueString(getId(regionId), _index_name); }
    std::string getNameLoc(int regionId) { return getValueString(getId(regionId), _index_name_loc); }
    std::vector<std::string> getMusic(int regionId);       // of its mines
    std::vector<std::string> getCampMusic(int regionId);
    int getSkinId(int regionId) { return getId(regionId) ? getValueInt(getId(regionId), _index_skin_id) : 0; }
    std::string getIconMobileAsset(int regionId) { return getValueString(getId(regionId), _index_icon_mobile_asset); }

private:
    Column _index_name{this, "name"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_music{this, "music"};
    Column _index_camp_music{this, "camp_music"};
    Column _index_region_id{this, "region_id"};
    Column _index_skin_id{this, "skin_id"};
    Column _index_icon_mobile_asset{this, "icon_mobile_asset"};
};

/// The camps' cities.
class CitiesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getReqQuestA(int id) { return getValueInt(id, _index_req_quest_a); }   // opens it
    int getReqQuestStep(int id) { return getValueInt(id, _index_req_quest_step); }
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }

private:
    Column _index_req_quest_a{this, "req_quest_a"};
    Column _index_req_quest_step{this, "req_quest_step"};
    Column _index_region_id{this, "region_id"};
};

/// Groups of locations that have a name of their own.
class MapFiltersLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getFilter(int id) { return getValueString(id, _index_filter); }
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }

private:
    Column _index_filter{this, "filter"};
    Column _index_region_id{this, "region_id"};
    Column _index_name_loc{this, "name_loc"};
};

/// The pages of the map.
class AtlasLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }
    std::string getFilter(int id) { return getValueString(id, _index_filter); }   // the kind of locations on it
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    std::string getBgGraphics(int id) { return getValueString(id, _index_bg_graphics); }
    // one of these opens it; "": it is open
    std::string getQuests(int id) { return getValueString(id, _index_quests); }
    int getByRegionFilter(int regionId, const std::string& filter);        // 0: none

private:
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_order_id{this, "order_id"};
    Column _index_region_id{this, "region_id"};
    Column _index_filter{this, "filter"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_bg_graphics{this, "bg_graphics"};
    Column _index_quests{this, "quests"};
};

/// Mines that took the place of others.
class LocationReplacesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getLocationId(int id) { return getValueInt(id, _index_location_id); }
    int getReplaceId(int id) { return getValueInt(id, _index_replace_id); }
    int getActive(int id) { return getValueInt(id, _index_active); }
    int getPreferredLocation(int id) { return getValueInt(id, _index_preferred_location); }
    int getABTest(int id) { return getValueInt(id, _index_ab_test); }   // 1: for half of the players

private:
    Column _index_location_id{this, "location_id"};
    Column _index_replace_id{this, "replace_id"};
    Column _index_active{this, "active"};
    Column _index_preferred_location{this, "preferred_location"};
    Column _index_ab_test{this, "ab_test"};
};
