/*
 * Registers the table of mines and answers lookups that a single column can't: loot, experience by
 * region, mines by quest or tower, and tiles by floor. Rotations, overrides and floors come from
 * three submodules, each attached under several numbered names. The quest and floor lookups fill a
 * map on first use and read from it afterwards, so the tables must be loaded before either is
 * asked.
 */
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include <algorithm>

static const Register<LocationsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("LocationsLoaderCSV");

// Names run from locations_0 to locations_8; the one count serves all three kinds of table.
constexpr int FILES = 9;

LocationsLoaderCSV::LocationsLoaderCSV()
    : _locationsRotationLoader(make<LocationsRotationLoaderCSV>()),
      _locationsOverridesLoader(make<LocationsOverridesLoaderCSV>()),
      _locationsFloorsLoader(make<LocationsFloorsLoaderCSV>()) {
    for (int i = 0; i < FILES; ++i)
        addSubmodule(_locationsRotationLoader.get(), "locations/locations_" + std::to_string(i) + "_rotation");
    for (int i = 0; i < FILES; ++i)
        addSubmodule(_locationsOverridesLoader.get(), "locations/locations_" + std::to_string(i) + "_overrides");
    for (int i = 0; i < FILES; ++i)
        addSubmodule(_locationsFloorsLoader.get(), "locations/locations_" + std::to_string(i) + "_floors");
}

// Entries are split at ";" and their parts at ":", as type, id and optional amount.
// "material:12:3;material:7" gives 3 of id 12, and id 7 with amount 0.
std::vector<ItemDef> LocationsLoaderCSV::getLootDrop(int id) {
    std::vector<ItemDef> drops;
    for (const std::string& entry : split(getValueString(id, _index_loot_drop), ";")) {
        std::vector<std::string> parts = split(entry, ":");
        // Also skips what an empty column leaves, since an entry needs at least a type and an id.
        if (parts.size() > 1)
            drops.push_back({ReflectUtil::stringToInt(parts[1]), parts[0],
                             parts.size() > 2 ? ReflectUtil::stringToInt(parts[2]) : 0});
    }
    return drops;
}

// The first override whose region matches wins; without one the mine's usual experience holds.
int LocationsLoaderCSV::getSegmentedRewardExp(int id, int segmentedRegionId) {
    for (int override : getValueVectorInt(id, _index_overrides))
        if (_locationsOverridesLoader->getRegionId(override) == segmentedRegionId)
            return _locationsOverridesLoader->getOverrideRewardExp(override);
    return getRewardExp(id);
}

std::vector<int> LocationsLoaderCSV::getLocationsByQuest(int questId) {
    if (_locationsByQuest.empty())
        for (int id : getKeys()) {
            int active = getReqQuestA(id), finished = getReqQuestF(id);
            // A mine that needs quest 5 active and quest 8 finished is listed under both; if both
            // columns say 5, it is listed once. 0 means no quest and is left out.
            if (active > 0) _locationsByQuest[active].push_back(id);
            if (finished > 0 && finished != active) _locationsByQuest[finished].push_back(id);
        }
    auto found = _locationsByQuest.find(questId);
    return found == _locationsByQuest.end() ? std::vector<int>() : found->second;
}

std::vector<int> LocationsLoaderCSV::getLocationsByTowerId(int towerId) {
    std::vector<int> floors;
    for (int id : getKeys())
        if (getTowerId(id) == towerId) floors.push_back(id);
    // Stable, so rows with the same floor number keep the order of their keys.
    std::stable_sort(floors.begin(), floors.end(), [&](int a, int b) { return getTowerFloor(a) > getTowerFloor(b); });
    return floors;
}

// If two rows share a location and order id, the later one counts.
const std::map<int, int>& LocationsLoaderCSV::getAllFloorProgressesForLocation(int id) {
    if (_floors.empty())
        for (int row : _locationsFloorsLoader->getKeys())
            _floors[_locationsFloorsLoader->getLocationId(row)][_locationsFloorsLoader->getOrderId(row)] =
                _locationsFloorsLoader->getProgress(row);
    // An unknown id gets an empty map of its own, which lets a reference be returned. That entry
    // also stops any later filling.
    return _floors[id];
}

int LocationsLoaderCSV::getProgressForLocationFloor(int id, int floor) {
    const std::map<int, int>& floors = getAllFloorProgressesForLocation(id);
    if (auto found = floors.find(floor); found != floors.end()) return found->second;
    MurroError::warning("LocationsFloorsLoaderCSV.getProgressForLocationFloor",
                        "unknown input location: " + std::to_string(id) + " orderId: " + std::to_string(floor));
    return 0;
}
