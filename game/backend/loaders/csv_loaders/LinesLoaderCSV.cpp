/*
 * Registers the slot prices and their requirements, and turns the requirement ids of a slot into
 * materials with amounts.
 */
#include "game/backend/loaders/csv_loaders/LinesLoaderCSV.h"
#include "base/Register.h"

static const Register<LinesLoaderCSV, DefinitionLoaderCSVBaseClass> registered("LinesLoaderCSV");
static const Register<LinesRequirementsLoaderCSV, DefinitionLoaderCSVBaseClass>
    requirements("LinesRequirementsLoaderCSV");

LinesLoaderCSV::LinesLoaderCSV() : _requirementsLoaderCSV(make<LinesRequirementsLoaderCSV>()) {
    addSubmodule(_requirementsLoaderCSV.get(), "lines_requirements");
}

// Keeps the order of the ids in the column and doesn't merge repeated materials; an empty column
// gives an empty list.
std::vector<ItemDef> LinesLoaderCSV::getRequirements(int id) {
    std::vector<ItemDef> materials;
    for (int requirement : getValueVectorInt(id, _index_requirements))
        materials.push_back(_requirementsLoaderCSV->getItem(requirement));
    return materials;
}
