#include "game/world/finder/TileFinderManager.h"
#include "base/Lists.h"
#include "game/Core.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/records/ItemType.h"
#include "game/player/inventory/InventoryManager.h"
#include <algorithm>

void TileFinderManager::readProfile(const Dynamic& profile) {
    setLastUsedTime(readNumber(profile["tile_finder"]["last_use_date"]));
    _locations = readIntList(profile["tile_finder"]["locations"]);
}

void TileFinderManager::init(int speedupCost, int cooldown, int threshold) {
    _speedupCost = speedupCost;
    _cooldown = cooldown;
    _threshold = threshold;
}

bool TileFinderManager::wasActivatedInLocation(int locationId) const { return contains(_locations, locationId); }

void TileFinderManager::activateInLocation(int locationId) {
    if (!wasActivatedInLocation(locationId)) _locations.push_back(locationId);
}

double TileFinderManager::getRemainingTime() const {
    return std::max(0.0, _lastUsed + _cooldown - ServerTime::getTimestamp());
}
bool TileFinderManager::isOwned(const Core& core) {
    return core.getInventoryManager()->hasItem(ItemType::EXTENSION, ItemId::EXTENSION_TILE_FINDER, 1);
}
