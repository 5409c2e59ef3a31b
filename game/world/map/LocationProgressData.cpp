#include "game/world/map/LocationProgressData.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "client/utils/CustomRandom.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr int ROTATION_SEED = 7919; // the server chooses with the same

} // namespace

// Ordinary locations

LocationProgressData::LocationProgressData(int locationId, const Dynamic& record, LocationsLoaderCSV* loader)
    : _locationId(locationId) {
    if (loader) _floorMaxProgress = loader->getAllFloorProgressesForLocation(locationId);
    else MurroError::warning("LocationProgressData.calculateMaxProgress", "_loader is null!");
    for (auto& [floor, tiles] : _floorMaxProgress) _totalTiles += tiles;
    addAll(record["floors"], "level");
}

void LocationProgressData::addAll(const Dynamic& floors, const char* levelField) {
    for (const Dynamic& floor : readList(floors)) {
        int level = readInt(floor[levelField]), progress = readInt(floor["progress"]);
        if (level >= 1 && progress >= 1) addProgress(level, progress);
    }
}

void LocationProgressData::addProgress(int level, int count) {
    if (count < 1) return;
    int& dug = _floorProgress[level];
    int size = getMaxProgressAtLevel(level);
    _extraProgress += std::max(0, dug + count - size) - std::max(0, dug - size);
    _diggedTiles += count;
    dug += count;
    _diggedTilesChangeSignal.dispatch();
}

bool LocationProgressData::isMissingLastTileAtLastFloor(int level) {
    if (getDiggableTiles() > 1) return false;
    for (auto& [floor, dug] : _floorProgress) {
        int left = getMaxProgressAtLevel(floor) - dug;
        if (floor == level ? left != 1 : left > 0) return false;
    }
    return true;
}

void LocationProgressData::reset() {
    _diggedTiles = _extraProgress = 0;
    _floorProgress.clear();
}

void LocationProgressData::parseProgressFromEnterMine(const Dynamic& floorProgress, int) {
    reset();
    addAll(floorProgress, "floor");
}

void LocationProgressData::refreshMineCompleted() {
    MurroError::warning("LocationProgressData.refreshMineCompleted",
                        formatNumber(_locationId) + " is not refreshable!");
}

static int find(const std::map<int, int>& floors, int level, int locationId, const char* who) {
    if (auto found = floors.find(level); found != floors.end()) return found->second;
    MurroError::warning(who, "_locationId " + formatNumber(locationId) + " has no floor " + formatNumber(level) + "?!");
    return 0;
}

int LocationProgressData::getProgressAtLevel(int level) const {
    return find(_floorProgress, level, _locationId, "LocationProgressData.getProgressAtLevel");
}
int LocationProgressData::getMaxProgressAtLevel(int level) const {
    return find(_floorMaxProgress, level, _locationId, "LocationProgressData.getMaxProgressAtLevel");
}

// Locations that are new again

RefreshableLocationProgressData::RefreshableLocationProgressData(int locationId, const Dynamic& record,
                                                                 LocationsLoaderCSV* loader)
    : _locationId(locationId), _locationLoader(loader) {
    if (record.isObject()) {
        _diggedTiles = readInt(record["prog"]);
        _rotatedLevel = readInt(record["lvl"]);
        _resetCount = readInt(record["reset"]);
        _totalTiles = getAllTilesForFloorOfRefreshableMine(_rotatedLevel);
        if (_totalTiles == _diggedTiles) refreshMineCompleted();
    } else choose(_resetCount);
    _floorResetCount = _resetCount;
}

void RefreshableLocationProgressData::choose(int index) {
    _rotatedLevel = calculateRandomLevel(index);
    _totalTiles = getAllTilesForFloorOfRefreshableMine(_rotatedLevel);
}

int RefreshableLocationProgressData::calculateRandomLevel(int index) const {
    int total = _locationLoader ? _locationLoader->getChance(_locationId) : 0;
    if (total <= 0) return 1;
    int seed = wrapAdd(wrapAdd(index, Session::getUniqueRnd()), wrapMultiply(_locationId, ROTATION_SEED));
    int target = int(std::fmod(CustomRandom::RND(seed), total)) + 1, sum = 0;
    for (int row : _locationLoader->getRotationKeys(_locationId)) {
        sum += _locationLoader->rotation().getChance(row);
        if (sum < target) continue;
        if (int level = _locationLoader->rotation().getLevel(row)) return level;
        break;
    }
    MurroError::warning("MapLocation", "Location rotation failed! id:" + formatNumber(_locationId) +
                                           " Chances: " + formatNumber(target) + "/" + formatNumber(total));
    return 1;
}

int RefreshableLocationProgressData::getAllTilesForFloorOfRefreshableMine(int level) const {
    if (level < 1) level = calculateRandomLevel(_resetCount);
    if (_locationLoader)
        for (int row : _locationLoader->getRotationKeys(_locationId))
            if (_locationLoader->rotation().getLevel(row) == level) return _locationLoader->rotation().getProgress(row);
    MurroError::warning("LocationProgressData.getAllTilesForFloorOfRefreshableMine",
                        "Rotation not found! location: " + formatNumber(_locationId) +
                            " level: " + formatNumber(level));
    return 0;
}

void RefreshableLocationProgressData::addProgress(int, int count) {
    if (count < 1) return;
    _diggedTiles += count;
    _diggedTilesChangeSignal.dispatch();
}

void RefreshableLocationProgressData::refreshMineCompleted() {
    _diggedTiles = 0;
    _resetCount = std::max(0, _resetCount);
    choose(_resetCount++);
}

void RefreshableLocationProgressData::parseProgressFromEnterMine(const Dynamic& floorProgress,
                                                                 int currentRotationFloor) {
    reset();
    for (const Dynamic& floor : readList(floorProgress))
        if (readInt(floor["floor"]) == currentRotationFloor) _diggedTiles = readInt(floor["progress"]);
    if (_locationLoader)
        for (int row : _locationLoader->getRotationKeys(_locationId))
            if (_locationLoader->rotation().getLevel(row) == currentRotationFloor)
                _totalTiles = _locationLoader->rotation().getProgress(row);
}

void RefreshableLocationProgressData::setFloorResetCount(int count) {
    _floorResetCount = count;
    if (count == _resetCount) return;
    _resetCount = std::max(_resetCount, count);
    choose(_resetCount - 1);
}
