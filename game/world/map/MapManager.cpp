#include "game/world/map/MapManager.h"
#include "base/Numbers.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/records/IQuestStates.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/GameHelper.h"
#include <set>

// Replacements

void LocationReplacesManager::init(LocationReplacesLoaderCSV* replacesLoader, const Dynamic& instancedLocations) {
    _replaces.clear();
    if (!replacesLoader) return;
    std::set<int> begun, setUp;
    for (const Dynamic& record : GameHelper::getArrayFromJSON(instancedLocations).items())
        begun.insert(GameHelper::getIntFromJSON(record, "id"));
    for (int row : replacesLoader->getKeys()) {
        int location = replacesLoader->getLocationId(row), replacement = replacesLoader->getReplaceId(row);
        bool knowsOld = begun.contains(location), knowsNew = begun.contains(replacement);
        if (knowsOld && knowsNew)
            _replaces[location] = _replaces[replacement] = replacesLoader->getPreferredLocation(row);
        else if (knowsOld) _replaces[replacement] = location;
        else if (knowsNew) _replaces[location] = replacement;
        else if (replacesLoader->getActive(row) == 1) {
            if (!setUp.insert(location).second) {
                MurroError::error("LocationReplacesManager.init",
                                  "duplicate active setup for location_id: " + formatNumber(location));
                return;
            }
            // A test shows it to every other player.
            if (replacesLoader->getABTest(row) != 1 || ReflectUtil::stringToInt(Session::getUid()) % 2 == 1)
                _replaces[location] = replacement;
            else _replaces[replacement] = location;
        }
    }
}

int LocationReplacesManager::getReplaceID(int locationId) const {
    auto found = _replaces.find(locationId);
    return found == _replaces.end() ? locationId : found->second;
}

// Locations

MapManager::MapManager(LoadersManager* loadersManager, DataManager* dataManager, IQuestStates* questManager,
                       InventoryManager* inventoryManager, LocationReplacesManager* replacesManager)
    : _loadersManager(loadersManager), _dataManager(dataManager), _questManager(questManager),
      _inventoryManager(inventoryManager), _replacesManager(replacesManager) {}

MapLocation* MapManager::getLocation(int id) {
    Ref<MapLocation>& location = _cachedLocations[id];
    if (location) return location;
    Dynamic record;
    if (_dataManager)
        for (const Dynamic& each : GameHelper::getArrayFromJSON(_dataManager->getMainXml()["loc_prog"]).items())
            if (GameHelper::getIntFromJSON(each, "id") == id && record.isNull()) record = each;
    location = make<MapLocation>(id, _loadersManager->getLocationLoader(), record);
    return location;
}

std::vector<MapLocation*> MapManager::getLocations(int region, const std::string& filter,
                                                   const std::vector<int>* locationIds,
                                                   ITutorialLocations* tutorialManager) {
    std::vector<MapLocation*> found;
    if (filter == "tutorial") {
        if (tutorialManager)
            for (int id : tutorialManager->getTutorialRegionLocations()) found.push_back(getLocation(id));
        return found;
    }
    LocationsLoaderCSV& table = *_loadersManager->getLocationLoader();
    std::set<int> taken;                                   // or hidden
    if (tutorialManager)
        for (int id : tutorialManager->getLocationsToHide()) taken.insert(id);
    for (int id : locationIds ? *locationIds : table.getKeys()) {
        int shown = _replacesManager ? _replacesManager->getReplaceID(id) : id;
        if (taken.contains(shown)) continue;
        if (!locationIds) {
            std::string page = table.getMobileFilter(shown);
            if (page != filter || (table.getRegionId(shown) != region && page != "refresh" && page != "father"))
                continue;
        }
        if (table.getPlatform(shown) == PLATFORM_DESKTOP_ONLY || (table.getTest(shown) && !Session::isTester()) ||
            (table.getOrderId(shown) == 0 && filter != "story"))
            continue;
        taken.insert(shown);
        found.push_back(getLocation(shown));
    }
    return found;
}

// Locks

bool MapManager::isMineLocked(int regionId, int reqLevel, double reqStartTime, int reqQuestF, int reqQuestA,
                              int reqQuestStep, int visQuest, int visQuestStep, int test) {
    if (!_dataManager || !_inventoryManager || _dataManager->getLastRegion() < regionId ||
        _inventoryManager->getLevel() < reqLevel)
        return true;
    if (reqStartTime > 0 && ServerTime::getTimestamp() < reqStartTime) return true;
    auto isFinished = [&](int quest) { return _questManager && _questManager->isQuestFinished(quest); };
    auto isReached = [&](int quest, int step) {
        return _questManager && _questManager->isQuestActiveOrFinished(quest, step);
    };
    if (reqQuestF > 0 && !isFinished(reqQuestF)) return true;
    if (reqQuestA > 0 && !isReached(reqQuestA, reqQuestStep)) return true;
    if (visQuest > 0 && !isFinished(visQuest) && !isReached(visQuest, visQuestStep)) return true;
    return test != 0 && !Session::isTester();
}

bool MapManager::isMineLocked2(const MapLocation& l, bool ignoreReqStartTime) {
    return isMineLocked(l.getRegionId(), l.getReqLevel(), ignoreReqStartTime ? 0 : l.getReqStartTime(),
                        l.getReqQuestF(), l.getReqQuestA(), l.getReqQuestStep(), l.getVisQuest(), l.getVisQuestStep(),
                        l.getTest());
}

bool MapManager::isMineLocked3(int id) {
    LocationsLoaderCSV& t = *_loadersManager->getLocationLoader();
    return isMineLocked(t.getRegionId(id), t.getReqLevel(id), t.getReqStartTime(id), t.getReqQuestF(id),
                        t.getReqQuestA(id), t.getReqQuestStep(id), t.getVisQuest(id), t.getVisQuestStep(id),
                        t.getTest(id));
}

bool MapManager::isMineUnlockedWithFilter(const std::string& filter) {
    LocationsLoaderCSV& table = *_loadersManager->getLocationLoader();
    for (int id : table.getKeys())
        if (table.getFilter(id) == filter && !isMineLocked3(id)) return true;
    return false;
}

void MapManager::refreshLocalizations() {
    for (auto& [id, location] : _cachedLocations) location->refreshLocalizations();
}

void MapManager::dispose_protected() {
    _cachedLocations.clear();
    AbstractGameObject::dispose_protected();
}
