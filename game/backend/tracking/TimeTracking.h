#pragma once
#include <string>

class DataManager;
class Dynamic;

/// How long players wait: for the login, the tables, and while they learn the game for each screen and mine. The server
/// gets every beginning and end; times are whole seconds.
class TimeTracking {
public:
    static inline const std::string TRACK_LOGIN = "login", TRACK_GENERATOR = "generator",
                                    TRACK_DEFINITIONS = "definitions", TRACK_INITIALIZE_GAME = "initialize_game",
                                    TRACK_MINE = "enter_mine", TRACK_CHANGE_MINE_LEVEL = "change_level",
                                    TRACK_CITY = "enter_city", TRACK_MAP = "view_map", TRACK_QUEST = "view_quest",
                                    TRACK_SHOP = "view_shop", TRACK_STORAGE = "view_storage",
                                    TRACK_MAP_MANAGER = "view_map_manager", TRACK_CAMP = "visit_camp";

    static inline bool tutorialTrackingEnabled = false; // screens and mines are measured too
    static inline int bytesDownloaded = 0; // of tables, since the current track began

    static void startTrack(const std::string& id, DataManager* dataManager, int locationId = 0);
    static void stopTrack(const std::string& id, DataManager* dataManager);
    static void startTrackSwitchScreen(const std::string& screenId, const Dynamic& screenData,
                                       DataManager* dataManager);
    static void stopTrackSwitchScreen(const std::string& screenId, DataManager* dataManager);
    static void startTrackMineChangedLevel(int mineId, DataManager* dataManager); // ends as a change of screens does
    static void setMineLoadedFirstTime(); // its floors had to be fetched
    static void setMineChangedLocationLevel(int floorId);

private:
    static bool canTrack(const std::string& id);
    static void send(const std::string& type, int loadingTime, DataManager* dataManager);
    static inline std::string _currentTrack;
    static inline int _startTrackTime = 0, _locationId = 0, _locationLevel = 0, _mineFirstTime = 0, _gameFirstTime = 0,
                      _order = 0;
};
