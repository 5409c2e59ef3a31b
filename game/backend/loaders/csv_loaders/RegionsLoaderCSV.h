#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include <map>

/// The parts of the world, by the region's id (not the row's).
class RegionsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getRegionId{this, "region_id"};
    int getId(int regionId); // its row; 0: none
    std::string getName(int regionId) { return getValueString(getId(regionId), _index_name); }
    std::string getNameLoc(int regionId) { return getValueString(getId(regionId), _index_name_loc); }
    std::vector<std::string> getMusic(int regionId); // of its mines
    std::vector<std::string> getCampMusic(int regionId);
    int getSkinId(int regionId) { return getId(regionId) ? getValueInt(getId(regionId), _index_skin_id) : 0; }
    std::string getIconMobileAsset(int regionId) { return getValueString(getId(regionId), _index_icon_mobile_asset); }

private:
    Column _index_name{this, "name"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_music{this, "music"};
    Column _index_camp_music{this, "camp_music"};
    Column _index_skin_id{this, "skin_id"};
    Column _index_icon_mobile_asset{this, "icon_mobile_asset"};
};

/// The camps' cities.
class CitiesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getReqQuestA{this, "req_quest_a"}; // opens it
    IntColumn getReqQuestStep{this, "req_quest_step"};
    IntColumn getRegionId{this, "region_id"};
};

/// Groups of locations that have a name of their own.
class MapFiltersLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getFilter{this, "filter"};
    IntColumn getRegionId{this, "region_id"};
    TextColumn getNameLoc{this, "name_loc"};
};

/// The pages of the map.
class AtlasLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getMobileAsset{this, "mobile_asset"};
    IntColumn getOrderId{this, "order_id"};
    IntColumn getRegionId{this, "region_id"};
    TextColumn getFilter{this, "filter"}; // the kind of locations on it
    TextColumn getNameLoc{this, "name_loc"};
    TextColumn getBgGraphics{this, "bg_graphics"};
    // one of these opens it; "": it is open
    TextColumn getQuests{this, "quests"};
    int getByRegionFilter(int regionId, const std::string& filter); // 0: none
};

/// Mines that took the place of others.
class LocationReplacesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getLocationId{this, "location_id"};
    IntColumn getReplaceId{this, "replace_id"};
    IntColumn getActive{this, "active"};
    IntColumn getPreferredLocation{this, "preferred_location"};
    IntColumn getABTest{this, "ab_test"}; // 1: for half of the players
};
