#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// What lies behind the tiles of a mine.
class BackgroundsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getName{this, "name"};
    TextColumn getMobileAsset{this, "mobile_asset"};
    TextColumn getMobileSoundAsset{this, "mobile_sound_asset"};
};
