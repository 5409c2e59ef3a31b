#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The kinds of energy that events bring, and how they begin.
class EnergyLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getName(int id) { return getValueString(id, _index_name); }
    int getBaseCapacity(int id) { return getValueInt(id, _index_base_capacity); }
    int getBaseRegen(int id) { return getValueInt(id, _index_base_regen); }    // units an hour
    int getBaseAmount(int id) { return getValueInt(id, _index_base_amount); }

private:
    Column _index_name{this, "name"};
    Column _index_base_capacity{this, "base_capacity"};
    Column _index_base_regen{this, "base_regen"};
    Column _index_base_amount{this, "base_amount"};
};
