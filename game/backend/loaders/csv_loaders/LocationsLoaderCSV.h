#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"
#include <map>

/// Floors that take turns in a location.
class LocationsRotationLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getLevel(int id) { return getValueInt(id, _index_level); }
    int getProgress(int id) { return getValueInt(id, _index_progress); }   // tiles to dig
    int getChance(int id) { return getValueInt(id, _index_chance); }

private:
    Column _index_level{this, "level"};
    Column _index_progress{this, "progress"};
    Column _index_chance{this, "chance"};
};

/// Other experience for the regions of an event.
class LocationsOverridesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }
    int getOverrideRewardExp(int id) { return getValueInt(id, _index_override_reward_exp); }

private:
    Column _index_region_id{this, "region_id"};
    Column _index_override_reward_exp{this, "override_reward_exp"};
};

/// How many tiles there are to dig on each floor.
class LocationsFloorsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    LocationsFloorsLoaderCSV() { _addFakeIncrementColumn = true; }
    int getLocationId(int id) { return getValueInt(id, _index_location_id); }
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }
    int getProgress(int id) { return getValueInt(id, _index_progress); }

private:
    Column _index_location_id{this, "location_id"};
    Column _index_order_id{this, "order_id"};
    Column _index_progress{this, "progress"};
};

/// All mines: where they are, when they open, what they pay.
class LocationsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    LocationsLoaderCSV();
    int getRewardExp(int id) { return getValueInt(id, _index_reward_exp); }
    int getEventPassXP(int id) { return getValueInt(id, _index_eventpass_xp); }
    int getProgress(int id) { return getValueInt(id, _index_progress); }
    int getChance(int id) { return getValueInt(id, _index_chance); }   // not 0: its floors take turns
    int getVisQuest(int id) { return getValueInt(id, _index_vis_quest); }
    int getVisQuestStep(int id) { return getValueInt(id, _index_vis_quest_step); }
    // the map page: story, side, god, father, refresh, tutorial
    std::string getMobileFilter(int id) { return getValueString(id, _index_mobile_filter); }
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }
    std::string getPlatform(int id) { return getValueString(id, _index_platform); }
    int getTest(int id) { return getValueInt(id, _index_test); }
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    int getResetCd(int id) { return getValueInt(id, _index_reset_cd); }   // seconds until it is new again
    int getGroupId(int id) { return getValueInt(id, _index_group_id); }
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    std::string getLockedLoc(int id) { return getValueString(id, _index_locked_loc); }
    int getReqLevel(int id) { return getValueInt(id, _index_req_level); }
    int getReqQuestF(int id) { return getValueInt(id, _index_req_quest_f); }   // finished
    int getReqQuestA(int id) { return getValueInt(id, _index_req_quest_a); }   // active or finished
    int getReqQuestStep(int id) { return getValueInt(id, _index_req_quest_step); }
    double getReqStartTime(int id) { return getValueNumber(id, _index_req_start_time); }   // of the server's clock
    int getEventId(int id) { return getValueInt(id, _index_event_id); }
    int getResetGems(int id) { return getValueInt(id, _index_reset_gems); }
    const std::vector<int>& getRotationKeys(int id) { return getValueVectorInt(id, _index_rotation); }
    int getRewardPostcard(int id) { return getValueInt(id, _index_reward_postcard); }
    std::string getFilter(int id) { return getValueString(id, _index_filter); }
    int getFloors(int id) { return getValueInt(id, _index_floors); }
    int getTowerId(int id) { return getValueInt(id, _index_tower_id); }
    int getTowerFloor(int id) { return getValueInt(id, _index_tower_floor); }
    std::vector<ItemDef> getLootDrop(int id);              // what one may find there
    int getSegmentedRewardExp(int id, int segmentedRegionId);
    std::vector<int> getLocationsByQuest(int questId);
    std::vector<int> getLocationsByTowerId(int towerId);   // from the top floor down
    int getProgressForLocationFloor(int id, int floor);
    const std::map<int, int>& getAllFloorProgressesForLocation(int id);    // tiles by floor
    LocationsRotationLoaderCSV& rotation() const { return *_locationsRotationLoader; }

private:
    Column _index_reward_exp{this, "reward_exp"};
    Column _index_eventpass_xp{this, "eventpass_xp"};
    Column _index_progress{this, "progress"};
    Column _index_chance{this, "chance"};
    Column _index_vis_quest{this, "vis_quest"};
    Column _index_vis_quest_step{this, "vis_quest_step"};
    Column _index_mobile_filter{this, "mobile_filter"};
    Column _index_region_id{this, "region_id"};
    Column _index_platform{this, "platform"};
    Column _index_test{this, "test"};
    Column _index_order_id{this, "order_id"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_reset_cd{this, "reset_cd"};
    Column _index_group_id{this, "group_id"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_locked_loc{this, "locked_loc"};
    Column _index_req_level{this, "req_level"};
    Column _index_req_quest_f{this, "req_quest_f"};
    Column _index_req_quest_a{this, "req_quest_a"};
    Column _index_req_quest_step{this, "req_quest_step"};
    Column _index_req_start_time{this, "req_start_time"};
    Column _index_event_id{this, "event_id"};
    Column _index_reset_gems{this, "reset_gems"};
    Column _index_rotation{this, "rotation"};
    Column _index_reward_postcard{this, "reward_postcard"};
    Column _index_filter{this, "filter"};
    Column _index_floors{this, "floors"};
    Column _index_tower_id{this, "tower_id"};
    Column _index_tower_floor{this, "tower_floor"};
    Column _index_overrides{this, "overrides"};
    Column _index_loot_drop{this, "loot_drop"};
    Ref<LocationsRotationLoaderCSV> _locationsRotationLoader;
    Ref<LocationsOverridesLoaderCSV> _locationsOverridesLoader;
    Ref<LocationsFloorsLoaderCSV> _locationsFloorsLoader;
    std::map<int, std::vector<int>> _locationsByQuest;     // made when they are first asked for
    std::map<int, std::map<int, int>> _floors;
};
