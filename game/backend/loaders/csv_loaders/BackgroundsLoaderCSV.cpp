/*
 * Registers BackgroundsLoaderCSV under its own name during static initialisation.
 */
#include "game/backend/loaders/csv_loaders/BackgroundsLoaderCSV.h"
#include "base/Register.h"

static const Register<BackgroundsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("BackgroundsLoaderCSV");
