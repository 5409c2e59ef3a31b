#include "game/world/finder/TileFinderManager.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "game/Core.h"
#include "game/backend/ServerTime.h"
#include "game/player/inventory/InventoryManager.h"
#include <algorithm>

void TileFinderManager::init(double lastUseTime, const std::string& locations, int speedupCost, int cooldown,
                             int threshold) {
    setLastUsedTime(lastUseTime);
    _speedupCost = speedupCost;
    _cooldown = cooldown;
    _threshold = threshold;
    for (const std::string& id : split(locations, ","))
        if (!id.empty()) activateInLocation(ReflectUtil::stringToInt(id));
}

bool TileFinderManager::wasActivatedInLocation(int locationId) const {
    return std::find(_locations.begin(), _locations.end(), locationId) != _locations.end();
}

void TileFinderManager::activateInLocation(int locationId) {
    if (!wasActivatedInLocation(locationId)) _locations.push_back(locationId);
}

double TileFinderManager::getRemainingTime() const {
    return std::max(0.0, _lastUsed + _cooldown - ServerTime::getTimestamp());
}
bool TileFinderManager::isOwned(const Core& core) { return core.getInventoryManager()->hasItem("extension", 4, 1); }
