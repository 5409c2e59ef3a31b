/*
 * Registers the loader for shop extras under its class name.
 */
#include "game/backend/loaders/csv_loaders/ExtrasLoaderCSV.h"
#include "base/Register.h"

static const Register<ExtrasLoaderCSV, DefinitionLoaderCSVBaseClass> registered("ExtrasLoaderCSV");
