#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The pictures that teams and their members choose from.
class TeamLogosLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getMobileAsset{this, "mobile_asset"};
};
