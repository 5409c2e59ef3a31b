#include "game/backend/loaders/FloorsManager.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "game/backend/JsonValues.h"
#include "game/backend/storage/LocalStorageService.h"
#include "game/backend/tracking/TimeTracking.h"

static const Register<FloorsManager> registered("FloorsManager");

std::string FloorsManager::getFile(int mineId) { return "json/floors/floors_" + std::to_string(mineId) + ".json"; }

bool FloorsManager::loadFloor(int mineId, const Callback<>& callback, const Callback<const std::string&>& failed) {
    std::string file = getFile(mineId);
    LocalStorageService& storage = *LocalStorageService::assets();
    bool isHere = storage.hasOnLocal(file);
    if (!isHere) TimeTracking::setMineLoadedFirstTime();
    bool found = storage.load(file,
                              bind(this,
                                   [this, mineId, callback](const Resource& resource) {
                                       _floors[mineId] = resource.getAsObject();
                                       callback();
                                   }),
                              bind(this, [failed](const LoadError& error) { failed(error.message); }));
    if (!found) failed("not found");
    return isHere;
}

Dynamic FloorsManager::getFloor(int mineId, int floorId, bool logError) const {
    auto location = _floors.find(mineId);
    if (location == _floors.end()) return {};
    for (const Dynamic& floor : location->second["floor"].items())
        if (readInt(floor["def_id"]) == floorId) return floor;
    std::string text = "Unknown mine id " + std::to_string(mineId) + " floor id " + std::to_string(floorId);
    if (logError) MurroError::error("FloorsManager.getFloor", text);
    else MurroError::warning("FloorsManager.getFloor", text);
    return {};
}
