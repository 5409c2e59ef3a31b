#pragma once
#include "game/backend/loaders/csv_loaders/ProductionsLoaderCSV.h"

/// Caravans, pots, anvils and crafting places: when each opens, and what it costs.
class ProductionSlotsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    ProductionSlotsLoaderCSV();
    IntColumn getObjectId{this, "object_id"}; // its number within its kind, from 1
    TextColumn getType{this, "type"};
    std::vector<ItemDef> getRequirements(int id); // the first is its price
    MaterialAmountsLoaderCSV& prices() { return *_materials; }
    IntColumn getLevel{this, "level"};
    IntColumn getRegionId{this, "region_id"};

private:
    Column _index_requirements{this, "requirements"};
    Ref<ProductionSlotsRequirementsLoaderCSV> _materials;
};
