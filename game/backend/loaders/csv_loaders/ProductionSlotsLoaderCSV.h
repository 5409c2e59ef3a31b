#pragma once
#include "game/backend/loaders/csv_loaders/ProductionsLoaderCSV.h"

/// Caravans, pots, anvils and crafting places: when each opens, and what it costs.
class ProductionSlotsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    ProductionSlotsLoaderCSV();
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }  // its number within its kind, from 1
    std::string getType(int id) { return getValueString(id, _index_type); }
    std::vector<ItemDef> getRequirements(int id);                          // the first is its price
    MaterialAmountsLoaderCSV& prices() { return *_materials; }
    int getLevel(int id) { return getValueInt(id, _index_level); }
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_level{this, "level"};
    Column _index_region_id{this, "region_id"};
    Column _index_requirements{this, "requirements"};
    Ref<ProductionSlotsRequirementsLoaderCSV> _materials;
};
