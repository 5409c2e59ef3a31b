/*
 * Reads productions and joins each with what it gives and what it takes, from two submodules.
 * Cargos are put together at each call, while requirements are built once per id and kept.
 */
#include "game/backend/loaders/csv_loaders/ProductionsLoaderCSV.h"
#include "base/Register.h"
#include "game/backend/records/ProductionItemDef.h"

static const Register<ProductionsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("ProductionsLoaderCSV");

ProductionsLoaderCSV::ProductionsLoaderCSV()
    : _cargos(make<ProductionsCargosLoaderCSV>()), _materials(make<ProductionsRequirementsLoaderCSV>()) {
    addSubmodule(_cargos.get(), "productions_cargo");
    addSubmodule(_materials.get(), "productions_requirements");
}

std::vector<CargoDef> ProductionsLoaderCSV::getCargos(int id) {
    std::vector<CargoDef> cargos;
    for (int cargo : getValueVectorInt(id, _index_cargo))
        cargos.push_back(
            {_cargos->getObject_id(cargo), _cargos->getType(cargo), 0, _cargos->getMin(cargo), _cargos->getMax(cargo)});
    return cargos;
}

const std::vector<ItemDef>& ProductionsLoaderCSV::getRequirements(int id) {
    // The returned reference survives later calls for other ids, since a std::map leaves its
    // entries in place.
    auto [known, isNew] = _requirements.try_emplace(id);
    if (isNew)
        for (int material : getValueVectorInt(id, _index_requirements))
            known->second.push_back(_materials->getItem(material));
    return known->second;
}
