/*
 * Serves the name and asset of an extra by row id, also to callers that know only IObjectLoader.
 */
#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/IObjectLoader.h"

/// Extras that shops sell.
class ExtrasLoaderCSV : public DefinitionLoaderCSVBaseClass, public IObjectLoader {
public:
    // An override has to be a real method, so this reads a private Column instead of being a
    // TextColumn.
    std::string getNameLoc(int id) override { return getValueString(id, _index_name_loc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    IntColumn getHideTablet{this, "hide_tablet"}; // 1: shops don't show it

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
};
