/*
 * Registers the two city slot tables and finds a slot's place in the grid by following its tablet
 * reference into the submodule's table.
 */
#include "game/backend/loaders/csv_loaders/CitySlotsLoaderCSV.h"
#include "base/Register.h"
#include "client/log/MurroError.h"

static const Register<CitySlotsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("CitySlotsLoaderCSV");
static const Register<CitySlotsTabletLoaderCSV, DefinitionLoaderCSVBaseClass> tablet("CitySlotsTabletLoaderCSV");

CitySlotsLoaderCSV::CitySlotsLoaderCSV() : _tabletLoaderCSV(make<CitySlotsTabletLoaderCSV>()) {
    addSubmodule(_tabletLoaderCSV.get(), "city_slots_tablet");
}

GPoint CitySlotsLoaderCSV::getTabletPositionForSlot(int id) {
    // The column holds a list of ids, of which only the first is used.
    const std::vector<int>& tablets = getValueVectorInt(id, _index_tablet);
    // A slot without a tablet is logged and yields 0, 0, so the caller still gets a point.
    if (tablets.empty()) {
        MurroError::warning("CitySlotsLoader.getSlotPosition",
                            "Undefined slot.tablet for slot_id: " + std::to_string(id), false);
        return {0, 0};
    }
    return {double(_tabletLoaderCSV->getColumns(tablets.front())), double(_tabletLoaderCSV->getRow(tablets.front()))};
}
