/*
 * Reads production slots and resolves a slot's requirement ids into items through a submodule,
 * anew at each call.
 */
#include "game/backend/loaders/csv_loaders/ProductionSlotsLoaderCSV.h"
#include "base/Register.h"

static const Register<ProductionSlotsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("ProductionSlotsLoaderCSV");

ProductionSlotsLoaderCSV::ProductionSlotsLoaderCSV() : _materials(make<ProductionSlotsRequirementsLoaderCSV>()) {
    addSubmodule(_materials.get(), "production_slots_requirements");
}

std::vector<ItemDef> ProductionSlotsLoaderCSV::getRequirements(int id) {
    std::vector<ItemDef> price;
    // The column's order must be kept, because the first item is the slot's price.
    for (int material : getValueVectorInt(id, _index_requirements)) price.push_back(_materials->getItem(material));
    return price;
}
