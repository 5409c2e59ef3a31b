#pragma once
#include "game/backend/loaders/csv_loaders/MaterialAmountsLoaderCSV.h"

/// One material of a price, and how much of it.
class LinesRequirementsLoaderCSV : public MaterialAmountsLoaderCSV {};

/// What it costs to clear the lower camp's slots. Each cleared slot makes the next one of its height dearer.
class LinesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    LinesLoaderCSV();
    IntColumn getOrder{this, "order"}; // the how manieth slot of that height, from 1
    IntColumn getHeight{this, "height"}; // 2, 3 or 4
    std::vector<ItemDef> getRequirements(int id);
    IntColumn getGems{this, "gems"}; // in place of the materials
    IntColumn getExp{this, "exp"}; // that it brings

private:
    Column _index_requirements{this, "requirements"};
    Ref<LinesRequirementsLoaderCSV> _requirementsLoaderCSV;
};
