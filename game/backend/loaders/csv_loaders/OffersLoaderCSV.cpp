/*
 * Reads the shop's offers and turns the requirement ids in an offer's row into its price, which is
 * built once per id and then copied out.
 */
#include "game/backend/loaders/csv_loaders/OffersLoaderCSV.h"
#include "base/Register.h"

static const Register<OffersLoaderCSV, DefinitionLoaderCSVBaseClass> registered("OffersLoaderCSV");

OffersLoaderCSV::OffersLoaderCSV() : _requirementsLoader(make<OffersRequirementsLoaderCSV>()) {
    addSubmodule(_requirementsLoader.get(), "offers_requirements");
}

std::vector<ItemDef> OffersLoaderCSV::getRequirements(int id) {
    auto [entry, isNew] = _requirements.try_emplace(id);
    // An empty price is remembered too.
    if (isNew)
        for (int row : getValueVectorInt(id, _index_requirements))
            entry->second.push_back(_requirementsLoader->getItem(row));
    return entry->second;
}
