#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"
#include <map>

/// Floors that take turns in a location.
class LocationsRotationLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getLevel{this, "level"};
    IntColumn getProgress{this, "progress"}; // tiles to dig
    IntColumn getChance{this, "chance"};
};

/// Other experience for the regions of an event.
class LocationsOverridesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getRegionId{this, "region_id"};
    IntColumn getOverrideRewardExp{this, "override_reward_exp"};
};

/// How many tiles there are to dig on each floor.
class LocationsFloorsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    LocationsFloorsLoaderCSV() { _addFakeIncrementColumn = true; }
    IntColumn getLocationId{this, "location_id"};
    IntColumn getOrderId{this, "order_id"};
    IntColumn getProgress{this, "progress"};
};

/// All mines: where they are, when they open, what they pay.
class LocationsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    LocationsLoaderCSV();
    IntColumn getRewardExp{this, "reward_exp"};
    IntColumn getEventPassXP{this, "eventpass_xp"};
    IntColumn getProgress{this, "progress"};
    IntColumn getChance{this, "chance"}; // not 0: its floors take turns
    IntColumn getVisQuest{this, "vis_quest"};
    IntColumn getVisQuestStep{this, "vis_quest_step"};
    // the map page: story, side, god, father, refresh, tutorial
    TextColumn getMobileFilter{this, "mobile_filter"};
    IntColumn getRegionId{this, "region_id"};
    TextColumn getPlatform{this, "platform"};
    IntColumn getTest{this, "test"};
    IntColumn getOrderId{this, "order_id"};
    TextColumn getMobileAsset{this, "mobile_asset"};
    IntColumn getResetCd{this, "reset_cd"}; // seconds until it is new again
    IntColumn getGroupId{this, "group_id"};
    TextColumn getNameLoc{this, "name_loc"};
    TextColumn getLockedLoc{this, "locked_loc"};
    IntColumn getReqLevel{this, "req_level"};
    IntColumn getReqQuestF{this, "req_quest_f"}; // finished
    IntColumn getReqQuestA{this, "req_quest_a"}; // active or finished
    IntColumn getReqQuestStep{this, "req_quest_step"};
    NumberColumn getReqStartTime{this, "req_start_time"}; // of the server's clock
    IntColumn getEventId{this, "event_id"};
    IntColumn getResetGems{this, "reset_gems"};
    IntsColumn getRotationKeys{this, "rotation"};
    IntColumn getRewardPostcard{this, "reward_postcard"};
    TextColumn getFilter{this, "filter"};
    IntColumn getFloors{this, "floors"};
    IntColumn getTowerId{this, "tower_id"};
    IntColumn getTowerFloor{this, "tower_floor"};
    std::vector<ItemDef> getLootDrop(int id); // what one may find there
    int getSegmentedRewardExp(int id, int segmentedRegionId);
    std::vector<int> getLocationsByQuest(int questId);
    std::vector<int> getLocationsByTowerId(int towerId); // from the top floor down
    int getProgressForLocationFloor(int id, int floor);
    const std::map<int, int>& getAllFloorProgressesForLocation(int id); // tiles by floor
    LocationsRotationLoaderCSV& rotation() const { return *_locationsRotationLoader; }

private:
    Column _index_overrides{this, "overrides"};
    Column _index_loot_drop{this, "loot_drop"};
    Ref<LocationsRotationLoaderCSV> _locationsRotationLoader;
    Ref<LocationsOverridesLoaderCSV> _locationsOverridesLoader;
    Ref<LocationsFloorsLoaderCSV> _locationsFloorsLoader;
    std::map<int, std::vector<int>> _locationsByQuest; // made when they are first asked for
    std::map<int, std::map<int, int>> _floors;
};
