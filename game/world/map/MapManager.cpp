#include "game/world/map/MapManager.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "game/backend/records/IQuestStates.h"
#include "game/backend/records/ScreenType.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/PopupManager.h"
#include "game/world/mine/MineEnterPopup.h"
#include <algorithm>
#include <set>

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
        for (const Dynamic& each : readList(_dataManager->getMainXml()["loc_prog"]))
            if (readInt(each["id"]) == id && record.isNull()) record = each;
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
    std::set<int> taken; // or hidden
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
    if (reqQuestF > 0 && !isFinished(reqQuestF)) return true;
    if (reqQuestA > 0 && !isQuestReached(reqQuestA, reqQuestStep)) return true;
    if (visQuest > 0 && !isFinished(visQuest) && !isQuestReached(visQuest, visQuestStep)) return true;
    return test != 0 && !Session::isTester();
}

bool MapManager::isQuestReached(int questId, int step) const {
    return _questManager && _questManager->isQuestActiveOrFinished(questId, step);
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

// Into a mine

bool MapManager::isMineDisabled(Core* core, int mineId) {
    LocationsLoaderCSV* locations = core->getLoadersManager()->getLocationLoader();
    if (mineId == 0 || !locations || !locations->exists(mineId)) return true;
    bool isForOthers =
        locations->getPlatform(mineId) == PLATFORM_DESKTOP_ONLY || (locations->getTest(mineId) && !Session::isTester());
    int eventId = locations->getEventId(mineId);
    bool isOver = eventId > 0 && !core->getStoriesManager()->isStoryActive(eventId);
    return isForOthers || isOver || MineGuest::ask(&MineGuest::closes, mineId);
}

bool MapManager::isReachable(Core* core, int mineId) {
    ITutorialLocations* tutorial = ITutorialLocations::instance;
    bool isOnMap = core->getReplacesManager()->getReplaceID(mineId) == mineId &&
                   !(tutorial && contains(tutorial->getLocationsToHide(), mineId));
    return isOnMap && !isMineDisabled(core, mineId) && !core->getMapManager()->isMineLocked3(mineId);
}

void MapManager::checkAndEnterMine(Core* core, int mineId, bool delay) {
    if (LocationReplacesManager* replaces = core->getReplacesManager()) mineId = replaces->getReplaceID(mineId);
    MapLocation* location = core->getMapManager()->getLocation(mineId);
    if (!location)
        return MurroError::warning("MapManager.checkAndEnterMine",
                                   "mineMouseUp_handler: mine location not found " + formatNumber(mineId));
    if (isMineDisabled(core, mineId)) return;
    if (location->isRefreshing())
        core->getPopupManager()->showDialog<MineEnterPopup>(
            Dynamic::object({{"delay", delay}, {"location", location}}));
    else core->showScreen(ScreenType::MINE, Dynamic::object({{"mineId", location->def_id}}));
}

void MapManager::openMapOf(Core* core, int mineId) {
    const MapLocation& mine = *core->getMapManager()->getLocation(mineId);
    int event = mine.getEventId();
    Dynamic page = Dynamic::object({{"force_open_tab", "Map Tab"}, {"eventId", event}});
    if (core->getStoriesManager()->getGlobalContractId(event)) // its map has no other pages
        page.set("hide_other_tabs", true).set("no_title", true).set("hide_hud", true);
    if (event > 0) return core->showScreen(ScreenType::EVENT_SCREEN, page);
    ITutorialLocations* tutorial = ITutorialLocations::instance;
    bool isLesson = tutorial && std::ranges::count(tutorial->getTutorialRegionLocations(), mineId);
    std::string filter = isLesson ? "tutorial" : mine.mobile_filter;
    core->showMapScreen(mine.getRegionId(), filter, 0, filter, mineId);
}

/// From a mine to the page of the map that it lies on.
static bool openMapOfMine(Core* core) {
    if (core->getActiveScreen() != ScreenType::MINE) return false;
    MapManager::openMapOf(core, core->getDataManager()->getLastMine());
    return true;
}

static const BottomMenu::Guest ways([](BottomMenu& menu, Core*) {
    menu.addWay(
        BottomMenu::MINE,
        {.isOpen = [](Core* core) { return !MapManager::isMineDisabled(core, core->getDataManager()->getLastMine()); },
         .go =
             [](Core* core) {
                 MapManager::checkAndEnterMine(core, core->getDataManager()->getLastMine());
                 return true;
             }});
    menu.addWay(BottomMenu::MAP, {.go = openMapOfMine});
    return Ref<Object>();
});
