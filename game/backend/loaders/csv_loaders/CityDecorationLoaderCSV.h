/*
 * Reads a single text column, the mobile asset of a decoration row.
 */
#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// What decorates the cities.
class CityDecorationLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getMobileAsset{this, "mobile_asset"};
};
