/*
 * Builds an item from a price row; the type is fixed because the row holds only id and amount.
 */
#include "game/backend/loaders/csv_loaders/MaterialAmountsLoaderCSV.h"
#include "game/backend/records/ItemType.h"

ItemDef MaterialAmountsLoaderCSV::getItem(int id) {
    return {getValueInt(id, _index_material_id), ItemType::MATERIAL, getValueInt(id, _index_amount)};
}
