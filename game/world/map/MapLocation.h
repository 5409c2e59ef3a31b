#pragma once
#include "game/world/map/LocationProgressData.h"
#include <string>

class LocationsLoaderCSV;

/// Kinds of places that quests name.
struct MapLocationType {
    static constexpr int MINE = 0, CITY = 1, CAMP = 2;
    static constexpr const char *MINE_STR = "floor", *CITY_STR = "city", *CAMP_STR = "camp", *MAP_STR = "map";
};

/// One mine as the player knows it: its figures from the table and his progress.
class MapLocation : public Object {
public:
    MapLocation(int id, LocationsLoaderCSV* loader, const Dynamic& record);
    int def_id;
    std::string mobile_asset, mobile_filter, filter;
    int reset_cd, order_id, group_id; // seconds until it is new again
    int position = 0; // of its button on the map
    std::string loc_type;
    bool forceGenerateNextTime = false; // it was renewed: the mine screen builds it anew
    double refreshTime = 0; // of the server's clock: playable from then on

    std::string getName() const;
    std::string getLockedText() const;
    void refreshLocalizations();
    int getReqLevel() const { return _req_level; }
    int getReqQuestF() const { return _req_quest_f; }
    int getReqQuestA() const { return _req_quest_a; }
    int getReqQuestStep() const { return _req_quest_step; }
    double getReqStartTime() const { return _req_start_time; }
    int getVisQuest() const { return _vis_quest; }
    int getVisQuestStep() const { return _vis_quest_step; }
    int getTest() const { return _test; }
    int getEventPassXP() const { return _eventPassXP; }
    int getEventId() const { return _event_id; }
    int getRegionId() const { return _region_id; }
    int getResetGemCost() const { return _reset_gems; }
    int getRewardExp(int segmentedRegionId = 0) const;

    // Renewal
    bool isRefreshable() const { return getRewardExp() >= 1 && _reset_gems != 0; }
    bool isRefreshing() const { return reset_cd > 0 && remainingRefreshTime() > 0; }
    double remainingRefreshTime() const; // seconds; below 0 it is long over
    void setRefreshTime(double time) { refreshTime = time; }
    void resetProgress();

    // Progress
    ILocationProgressData* getProgressData() const { return _progressData; }
    void refreshMineCompleted() { _progressData->refreshMineCompleted(); }
    int getDiggedTiles() const { return _progressData->getDiggedTiles(); }
    int getTotalTiles() const { return _progressData->getTotalTiles(); }
    int getDiggableTiles() const { return _progressData->getDiggableTiles(); }
    int getFloorResetCount() const { return _progressData->getFloorResetCount(); }
    void setFloorResetCount(int count) { _progressData->setFloorResetCount(count); }
    bool mapIsDone() const { return _progressData->mapIsDone(); }
    GCallback0& getDiggedTilesChangeSignal() { return _progressData->getDiggedTilesChangeSignal(); }

private:
    WeakRef<LocationsLoaderCSV> _locationsLoader;
    Ref<ILocationProgressData> _progressData;
    std::string _name_loc, _locked_loc, _name, _lockedText;
    int _test, _region_id, _reset_gems, _event_id, _eventPassXP, _req_level, _req_quest_f, _req_quest_a,
        _req_quest_step, _vis_quest, _vis_quest_step;
    double _req_start_time;
};
