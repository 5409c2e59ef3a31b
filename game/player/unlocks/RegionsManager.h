#pragma once
#include "game/managers/GameManagerInstance.h"
#include <string>
#include <vector>

class CitiesLoaderCSV;
class IQuestStates;
class RegionsLoaderCSV;

/// Knows which cities are open, and what belongs to a region.
class RegionsManager : public GameManagerInstance {
public:
    static constexpr int REGION_EGYPT = 1, REGION_VALHALLA = 2, REGION_CHINA = 3, REGION_ATLANTIS = 4,
                         REGION_GREECE = 5, REGION_AMERICA = 6, REGION_TERRA = 7, REGION_MARS = 8, REGION_MAX = 8;
    static constexpr int CITY_LUXOR = 1, CITY_FJORDHEIM = 2, CITY_CHINA = 3, CITY_ATLANTIS = 4, CITY_ATHENS = 5,
                         CITY_AMERICA = 6, CITY_TERRA = 7;

    void init(CitiesLoaderCSV* citiesLoader, RegionsLoaderCSV* regionsLoader, IQuestStates* questManager);
    bool canEnterCity(int cityId) const;
    bool canEnterAnyCity() const;
    int getLastUnlockedCity() const; // 0: none
    int getCityId(int regionId) const;
    std::vector<int> getActualCityList(int excludeCity = 0) const;
    int lastCity = 0; // shown last
    int getRegionBySkin(int skinId) const;
    int getMaxRegion() const;
    std::string getProductionHeaderAsset(int regionId, const std::string& type) const;

private:
    WeakRef<CitiesLoaderCSV> _citiesLoader;
    WeakRef<RegionsLoaderCSV> _regionsLoader;
    WeakRef<IQuestStates> _questManager;
};
