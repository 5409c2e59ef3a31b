#pragma once
#include "client/AbstractGameObject.h"
#include "game/backend/LocationReplacesManager.h"
#include "game/backend/records/ITutorialLocations.h"
#include "game/world/map/MapLocation.h"
#include <map>
#include <vector>

class Core;
class DataManager;
class IQuestStates;
class InventoryManager;
class LoadersManager;

/// All locations of the player, and the one rule for which are locked.
class MapManager : public AbstractGameObject {
public:
    static constexpr const char* PLATFORM_DESKTOP_ONLY = "desktop_only";
    MapManager(LoadersManager* loadersManager, DataManager* dataManager, IQuestStates* questManager,
               InventoryManager* inventoryManager, LocationReplacesManager* replacesManager);

    MapLocation* getLocation(int id); // made when it is first asked for
    /// Those of a page of the map, locked ones too; with ids, those of them that the player may see at all.
    std::vector<MapLocation*> getLocations(int region, const std::string& filter,
                                           const std::vector<int>* locationIds = nullptr,
                                           ITutorialLocations* tutorialManager = nullptr);

    bool isMineLocked(int regionId, int reqLevel, double reqStartTime, int reqQuestF, int reqQuestA, int reqQuestStep,
                      int visQuest, int visQuestStep, int test);
    bool isMineLocked2(const MapLocation& location, bool ignoreReqStartTime = false);
    bool isMineLocked3(int locationId);
    bool isMineUnlockedWithFilter(const std::string& filter); // one of them at least
    bool isQuestReached(int questId, int step = 0) const; // it is active from that step on, or finished

    // The one way into a mine
    static bool isMineDisabled(Core* core, int mineId);
    static bool isReachable(Core* core, int mineId); // it lies on his map, and is neither locked nor closed
    /// Enters it, or asks first while it is still being renewed.
    static void checkAndEnterMine(Core* core, int mineId, bool delay = true);

    static void openMapOf(Core* core, int mineId); // the page on which it lies

    void resetMineProgress(int id) { getLocation(id)->resetProgress(); }
    void refreshLocalizations(); // the language changed

protected:
    void dispose_protected() override;

private:
    std::map<int, Ref<MapLocation>> _cachedLocations;
    WeakRef<LoadersManager> _loadersManager;
    WeakRef<DataManager> _dataManager;
    WeakRef<IQuestStates> _questManager;
    WeakRef<InventoryManager> _inventoryManager;
    Ref<LocationReplacesManager> _replacesManager;
};
