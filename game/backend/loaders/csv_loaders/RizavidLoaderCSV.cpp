/*
 * Registers the loader of the pantheon's gods under its class name.
 */
#include "game/backend/loaders/csv_loaders/RizavidLoaderCSV.h"
#include "base/Register.h"

static const Register<RizavidLoaderCSV, DefinitionLoaderCSVBaseClass> registered("RizavidLoaderCSV");
