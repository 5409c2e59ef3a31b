#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"

/// One material of a price in each row, and how much of it.
class MaterialAmountsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    ItemDef getItem(int id);

private:
    Column _index_material_id{this, "material_id"};
    Column _index_amount{this, "amount"};
};
