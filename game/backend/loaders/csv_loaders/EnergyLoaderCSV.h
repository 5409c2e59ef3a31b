#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The kinds of energy that events bring, and how they begin.
class EnergyLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getName{this, "name"};
    IntColumn getBaseCapacity{this, "base_capacity"};
    IntColumn getBaseRegen{this, "base_regen"}; // units an hour
    IntColumn getBaseAmount{this, "base_amount"};
};
