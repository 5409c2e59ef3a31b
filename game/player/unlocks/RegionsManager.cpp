#include "game/player/unlocks/RegionsManager.h"
#include "base/Register.h"
#include "game/backend/loaders/csv_loaders/RegionsLoaderCSV.h"
#include "game/backend/records/IQuestStates.h"
#include <algorithm>

static const Register<RegionsManager> registered("RegionsManager");

void RegionsManager::init(CitiesLoaderCSV* citiesLoader, RegionsLoaderCSV* regionsLoader, IQuestStates* questManager) {
    _citiesLoader = citiesLoader;
    _regionsLoader = regionsLoader;
    _questManager = questManager;
    lastCity = getLastUnlockedCity();
}

bool RegionsManager::canEnterCity(int cityId) const {
    return cityId >= 1 && _citiesLoader && _questManager &&
           _questManager->isQuestActiveOrFinished(_citiesLoader->getReqQuestA(cityId),
                                                  _citiesLoader->getReqQuestStep(cityId));
}

bool RegionsManager::canEnterAnyCity() const { return !getActualCityList().empty(); }

int RegionsManager::getLastUnlockedCity() const {
    int last = 0;
    for (int city : getActualCityList())
        if (_citiesLoader->getRegionId(city) >= 1) last = city;
    return last;
}

int RegionsManager::getCityId(int regionId) const {
    if (_citiesLoader)
        for (int city : _citiesLoader->getKeys())
            if (_citiesLoader->getRegionId(city) == regionId) return city;
    return 0;
}

std::vector<int> RegionsManager::getActualCityList(int excludeCity) const {
    std::vector<int> open;
    if (_citiesLoader)
        for (int city : _citiesLoader->getKeys())
            if (city != excludeCity && canEnterCity(city)) open.push_back(city);
    return open;
}

int RegionsManager::getRegionBySkin(int skinId) const {
    if (_regionsLoader)
        for (int row : _regionsLoader->getKeys())
            if (int region = _regionsLoader->getRegionId(row); _regionsLoader->getSkinId(region) == skinId)
                return region;
    return 0;
}

int RegionsManager::getMaxRegion() const {
    int highest = 0;
    if (_regionsLoader)
        for (int row : _regionsLoader->getKeys()) highest = std::max(highest, _regionsLoader->getRegionId(row));
    return highest;
}

std::string RegionsManager::getProductionHeaderAsset(int regionId, const std::string& type) const {
    return "production_" + type + "_top1_" + (_regionsLoader ? _regionsLoader->getName(regionId) : "");
}
