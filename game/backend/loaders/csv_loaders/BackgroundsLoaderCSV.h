#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// What lies behind the tiles of a mine.
class BackgroundsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getName(int id) { return getValueString(id, _index_name); }
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    std::string getMobileSoundAsset(int id) { return getValueString(id, _index_mobile_sound_asset); }

private:
    Column _index_name{this, "name"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_mobile_sound_asset{this, "mobile_sound_asset"};
};
