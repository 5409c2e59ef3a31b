#pragma once
#include "game/backend/loaders/csv_loaders/MaterialAmountsLoaderCSV.h"

/// One material of a price, and how much of it.
class LinesRequirementsLoaderCSV : public MaterialAmountsLoaderCSV {};

/// What it costs to clear the lower camp's slots. Each cleared slot makes the next one of its height dearer.
class LinesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    LinesLoaderCSV();
    int getOrder(int id) { return getValueInt(id, _index_order); }     // the how manieth slot of that height, from 1
    int getHeight(int id) { return getValueInt(id, _index_height); }   // 2, 3 or 4
    std::vector<ItemDef> getRequirements(int id);
    int getGems(int id) { return getValueInt(id, _index_gems); }       // in place of the materials
    int getExp(int id) { return getValueInt(id, _index_exp); }         // that it brings

private:
    Column _index_order{this, "order"};
    Column _index_height{this, "height"};
    Column _index_requirements{this, "requirements"};
    Column _index_gems{this, "gems"};
    Column _index_exp{this, "exp"};
    Ref<LinesRequirementsLoaderCSV> _requirementsLoaderCSV;
};
