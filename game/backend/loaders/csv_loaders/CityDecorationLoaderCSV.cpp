/*
 * Registers the loader of the city decorations table under its class name.
 */
#include "game/backend/loaders/csv_loaders/CityDecorationLoaderCSV.h"
#include "base/Register.h"

static const Register<CityDecorationLoaderCSV, DefinitionLoaderCSVBaseClass> registered("CityDecorationLoaderCSV");
