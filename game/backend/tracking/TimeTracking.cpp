/*
 * Measures one track at a time in state shared by the whole program. A start notes time and place
 * and reports `start_` with the id; the matching stop reports the id with the seconds that passed.
 * Whatever is learnt in between is noted by the setters and goes out with the stop.
 */
#include "game/backend/tracking/TimeTracking.h"
#include "client/Config.h"
#include "client/SystemUtil.h"
#include "client/timers/TimeUtils.h"
#include "game/backend/DataManager.h"
#include "game/backend/records/ScreenType.h"
#include <map>

// The four tracks of the game's start are reported without the tutorial switch, though not from an
// emulator. With the switch on, every id passes, on an emulator too.
bool TimeTracking::canTrack(const std::string& id) {
    bool isStart = id == TRACK_LOGIN || id == TRACK_GENERATOR || id == TRACK_DEFINITIONS || id == TRACK_INITIALIZE_GAME;
    return tutorialTrackingEnabled || (isStart && !Config::isEmulator());
}

void TimeTracking::send(const std::string& type, int loadingTime, DataManager* dataManager) {
    // The order number rises only when a report is handed over, so calls without a manager leave
    // no gap.
    if (dataManager)
        dataManager->trackLoading(type, loadingTime, _gameFirstTime, _locationId, _locationLevel, _mineFirstTime,
                                  bytesDownloaded, _order++);
}

void TimeTracking::startTrack(const std::string& id, DataManager* dataManager, int locationId) {
    if (!canTrack(id)) return;
    _currentTrack = id;
    _startTrackTime = GetTimer::getTotalTime();
    _locationId = locationId;
    // Cleared before the report, so a start carries zeros; the setters therefore have to be called
    // after it. `_gameFirstTime` is kept until the next login.
    _mineFirstTime = _locationLevel = bytesDownloaded = 0;
    if (id == TRACK_LOGIN) _gameFirstTime = SystemUtil::instance().isSessionFirst();
    send("start_" + id, 0, dataManager);
}

void TimeTracking::stopTrack(const std::string& id, DataManager* dataManager) {
    // A start of another track in the meantime replaces this one, and its stop then reports
    // nothing.
    if (canTrack(id) && id == _currentTrack) send(id, GetTimer::getTotalTime() - _startTrackTime, dataManager);
}

// Screens

static std::string getTrack(const std::string& screenId) {
    // Both halves of the camp count as one track. A screen that is not listed gives an empty id,
    // which the callers take as not measured.
    static const std::map<std::string, std::string> TRACKS = {
        {ScreenType::STORAGE, TimeTracking::TRACK_STORAGE}, {ScreenType::MAP_SHELVES, TimeTracking::TRACK_MAP_MANAGER},
        {ScreenType::CITY, TimeTracking::TRACK_CITY},       {ScreenType::QUEST, TimeTracking::TRACK_QUEST},
        {ScreenType::CAMP_UPPER, TimeTracking::TRACK_CAMP}, {ScreenType::CAMP_LOWER, TimeTracking::TRACK_CAMP},
        {ScreenType::SHOP, TimeTracking::TRACK_SHOP},       {ScreenType::MAP, TimeTracking::TRACK_MAP},
        {ScreenType::MINE, TimeTracking::TRACK_MINE}};
    auto track = TRACKS.find(screenId);
    return track != TRACKS.end() ? track->second : "";
}

void TimeTracking::startTrackSwitchScreen(const std::string& screenId, const Dynamic& screenData,
                                          DataManager* dataManager) {
    if (std::string track = getTrack(screenId); tutorialTrackingEnabled && !track.empty())
        startTrack(track, dataManager, track == TRACK_MINE ? screenData["mineId"].toInt() : 0);
}

void TimeTracking::stopTrackSwitchScreen(const std::string& screenId, DataManager* dataManager) {
    if (std::string track = getTrack(screenId); tutorialTrackingEnabled && !track.empty())
        stopTrack(track, dataManager);
    // Changing levels replaced the mine's own track, so of these two stops only the one that is
    // current reports.
    if (tutorialTrackingEnabled && screenId == ScreenType::MINE) stopTrack(TRACK_CHANGE_MINE_LEVEL, dataManager);
}

void TimeTracking::startTrackMineChangedLevel(int mineId, DataManager* dataManager) {
    if (tutorialTrackingEnabled) startTrack(TRACK_CHANGE_MINE_LEVEL, dataManager, mineId);
}

void TimeTracking::setMineLoadedFirstTime() {
    if (_currentTrack == TRACK_MINE) _mineFirstTime = 1;
}

void TimeTracking::setMineChangedLocationLevel(int floorId) {
    if (_currentTrack == TRACK_MINE || _currentTrack == TRACK_CHANGE_MINE_LEVEL) _locationLevel = floorId;
}
