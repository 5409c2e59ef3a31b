/*
 * Registers the mini-games and gathers what belongs to one: its settings and rewards from two
 * submodules, and its event by way of the mine it lies in.
 */
#include "game/backend/loaders/csv_loaders/MiniGamesLoaderCSV.h"
#include "base/Register.h"
#include "game/backend/LocationReplacesManager.h"
#include "game/backend/loaders/csv_loaders/LocationsLoaderCSV.h"
#include <algorithm>

static const Register<MiniGamesLoaderCSV, DefinitionLoaderCSVBaseClass> registered("MiniGamesLoaderCSV");

MiniGamesLoaderCSV::MiniGamesLoaderCSV()
    : _configs(make<MiniGameConfigsLoaderCSV>()), _rewards(make<MiniGameRewardsLoaderCSV>()) {
    addSubmodule(_configs.get(), "minigames_configs");
    addSubmodule(_rewards.get(), "minigames_rewards");
}

// The "active" flag isn't looked at here, so inactive games are returned as well.
std::vector<int> MiniGamesLoaderCSV::getMiniGamesForLocation(int locationId, int floorId) {
    std::vector<int> found;
    for (int id : getKeys())
        if (getLocation(id) == locationId && getFloor(id) == floorId) found.push_back(id);
    return found;
}

std::map<std::string, std::string> MiniGamesLoaderCSV::getConfig(int id) {
    std::map<std::string, std::string> config;
    // If a key occurs twice among the rows, the later value replaces the earlier.
    for (int row : getValueVectorInt(id, _index_configs)) config[_configs->getKey(row)] = _configs->getValue(row);
    return config;
}

// A reward without a type counts as empty too; getRewards and hasAnyRewards share this test so
// that they agree on what is a reward.
static bool isEmpty(const ItemDef& reward) { return reward.type.empty() || ItemsLoaderCSV::isNothing(reward); }

std::vector<ItemDef> MiniGamesLoaderCSV::getRewards(int id, int forRegion) {
    std::vector<ItemDef> rewards = _rewards->getItems(getValueVectorInt(id, _index_rewards), forRegion);
    std::erase_if(rewards, isEmpty);
    return rewards;
}

bool MiniGamesLoaderCSV::hasAnyRewards(int id) {
    // With no rows at all, all_of is true and the answer is false.
    return !std::ranges::all_of(_rewards->getItems(getValueVectorInt(id, _index_rewards)), isEmpty);
}

int MiniGamesLoaderCSV::getEventIdByMinigame(int id, LocationsLoaderCSV* locationsLoader,
                                             const LocationReplacesManager* locationReplacesManager) {
    // The event is that of the mine standing in for the game's own, so the replacement must be
    // looked up first. If it is 0, the locations table isn't asked.
    int location = locationReplacesManager->getReplaceID(getLocation(id));
    return location ? locationsLoader->getEventId(location) : 0;
}
