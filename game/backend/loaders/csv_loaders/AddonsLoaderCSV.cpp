/*
 * Registers AddonsLoaderCSV under its own name during static initialisation.
 */
#include "game/backend/loaders/csv_loaders/AddonsLoaderCSV.h"
#include "base/Register.h"

static const Register<AddonsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("AddonsLoaderCSV");
