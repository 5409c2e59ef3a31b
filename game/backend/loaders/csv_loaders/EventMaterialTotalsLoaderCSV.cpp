/*
 * Registers the loader for material totals of events under its class name.
 */
#include "game/backend/loaders/csv_loaders/EventMaterialTotalsLoaderCSV.h"
#include "base/Register.h"

static const Register<EventMaterialTotalsLoaderCSV, DefinitionLoaderCSVBaseClass>
    registered("EventMaterialTotalsLoaderCSV");
