#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// What decorates the cities.
class CityDecorationLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }

private:
    Column _index_mobile_asset{this, "mobile_asset"};
};
