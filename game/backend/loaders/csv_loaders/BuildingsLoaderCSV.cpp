/*
 * Registers BuildingsLoaderCSV under its own name during static initialisation.
 */
#include "game/backend/loaders/csv_loaders/BuildingsLoaderCSV.h"
#include "base/Register.h"

static const Register<BuildingsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("BuildingsLoaderCSV");
