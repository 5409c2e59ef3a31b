#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The pictures that teams and their members choose from.
class TeamLogosLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getMobileAsset(int logoId) { return getValueString(logoId, _index_mobile_asset); }

private:
    Column _index_mobile_asset{this, "mobile_asset"};
};
