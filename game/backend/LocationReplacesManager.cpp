#include "game/backend/LocationReplacesManager.h"
#include "base/Numbers.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include <set>

void LocationReplacesManager::init(LocationReplacesLoaderCSV* replacesLoader, const Dynamic& instancedLocations) {
    _replaces.clear();
    if (!replacesLoader) return;
    std::set<int> begun, setUp;
    for (const Dynamic& record : readList(instancedLocations)) begun.insert(readInt(record["id"]));
    for (int row : replacesLoader->getKeys()) {
        int location = replacesLoader->getLocationId(row), replacement = replacesLoader->getReplaceId(row);
        bool knowsOld = begun.contains(location), knowsNew = begun.contains(replacement);
        if (knowsOld && knowsNew)
            _replaces[location] = _replaces[replacement] = replacesLoader->getPreferredLocation(row);
        else if (knowsOld) _replaces[replacement] = location;
        else if (knowsNew) _replaces[location] = replacement;
        else if (replacesLoader->getActive(row) == 1) {
            if (!setUp.insert(location).second) {
                MurroError::warning("LocationReplacesManager.init",
                                    "duplicate active setup for location_id: " + formatNumber(location));
                continue;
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
