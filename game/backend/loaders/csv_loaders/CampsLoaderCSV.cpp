/*
 * Registers three table loaders by name and joins them into one lookup. A server line id is turned
 * into a row of the lines table, that row lists loot rows, and those are narrowed down to one
 * slot.
 */
#include "game/backend/loaders/csv_loaders/CampsLoaderCSV.h"
#include "base/Register.h"

static const Register<CampsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("CampsLoaderCSV");
static const Register<CampsUndrgLinesLoaderCSV, DefinitionLoaderCSVBaseClass> lines("CampsUndrgLinesLoaderCSV");
static const Register<CampUndrgLinesLootLoaderCSV, DefinitionLoaderCSVBaseClass> loot("CampUndrgLinesLootLoaderCSV");

static constexpr int CAMP = 1; // there is one

CampsLoaderCSV::CampsLoaderCSV()
    : _undrgLinesLoaderCSV(make<CampsUndrgLinesLoaderCSV>()),
      _undrgLinesLootLoaderCSV(make<CampUndrgLinesLootLoaderCSV>()) {
    addSubmodule(_undrgLinesLoaderCSV.get(), "camps_undrg_lines");
    addSubmodule(_undrgLinesLootLoaderCSV.get(), "camps_undrg_lines_loot");
}

// Searches only the rows that the camp's own row lists, so a line that stands in the table but not
// in that list is not found.
int CampsLoaderCSV::getUndrgLinesDefId(int lineId) {
    for (int id : getValueVectorInt(CAMP, _index_undrg_lines))
        if (_undrgLinesLoaderCSV->getLineId(id) == lineId) return id;
    return 0;
}

std::vector<ItemDef> CampsLoaderCSV::getUndrgLinesLoot(int lineId, int slot) {
    std::vector<ItemDef> loot;
    // The loot keeps the order in which the line's row lists it.
    for (int id : _undrgLinesLoaderCSV->getLoots(getUndrgLinesDefId(lineId)))
        if (_undrgLinesLootLoaderCSV->getSlot(id) == slot) loot.push_back(_undrgLinesLootLoaderCSV->getItem(id));
    return loot;
}
