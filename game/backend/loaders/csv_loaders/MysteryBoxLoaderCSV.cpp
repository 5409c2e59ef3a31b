/*
 * Registers the boxes and their looks, and assembles a box from three tables: its row lists pools,
 * each pool lists items, and each item row becomes a record.
 */
#include "game/backend/loaders/csv_loaders/MysteryBoxLoaderCSV.h"
#include "base/Register.h"

static const Register<MysteryBoxLoaderCSV, DefinitionLoaderCSVBaseClass> boxes("MysteryBoxLoaderCSV");
static const Register<GMysteryBoxesLoaderCSV, DefinitionLoaderCSVBaseClass> looks("GMysteryBoxesLoaderCSV");

MysteryBoxItemDef MysteryBoxItemLoaderCSV::getItem(int id) {
    MysteryBoxItemDef item;
    item.object_id = getValueInt(id, _index_object_id);
    item.type = getValueString(id, _index_type);
    item.amount = getValueInt(id, _index_amount);
    item.region_id = getValueInt(id, _index_region_id);
    item.chance = getValueInt(id, _index_chance);
    // The row's own id is kept, so that the record can be traced back to it. poolType isn't filled
    // here and stays empty.
    item.def_id = id;
    item.rarity = getValueString(id, _index_rarity);
    return item;
}

MysteryBoxLoaderCSV::MysteryBoxLoaderCSV()
    : _items(make<MysteryBoxItemLoaderCSV>()), _pools(make<MysteryBoxPoolLoaderCSV>()) {
    addSubmodule(_items.get(), "mystery_boxs_pools_items");
    addSubmodule(_pools.get(), "mystery_boxs_pools");
}

std::vector<MysteryBoxPoolDef> MysteryBoxLoaderCSV::getPools(int id) {
    std::vector<MysteryBoxPoolDef> pools;
    for (int pool : getValueVectorInt(id, _index_pools)) {
        // The pool goes in with no items first; the loop below fills it through back(), so nothing
        // else may be appended in between.
        pools.push_back({_pools->getName(pool), _pools->getType(pool), {}});
        for (int item : _pools->getItems(pool)) pools.back().items.push_back(_items->getItem(item));
    }
    return pools;
}

// Only the value 1 counts as active, and the first such row wins.
int GMysteryBoxesLoaderCSV::getActiveId() {
    for (int id : getKeys())
        if (getValueInt(id, _index_active) == 1) return id;
    return 0;
}
