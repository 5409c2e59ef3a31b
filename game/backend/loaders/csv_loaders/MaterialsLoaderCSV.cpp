/*
 * Registers the materials and finds one by its event, scanning the keys until the first match.
 */
#include "game/backend/loaders/csv_loaders/MaterialsLoaderCSV.h"
#include "base/Register.h"

static const Register<MaterialsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("MaterialsLoaderCSV");

int MaterialsLoaderCSV::getMaterialWithEventId(int eventId) {
    for (int id : getKeys())
        if (getEventId(id) == eventId) return id;
    return -1;
}
