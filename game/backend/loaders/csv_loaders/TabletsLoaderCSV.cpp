/*
 * Registers the loader of tablets under its class name.
 */
#include "game/backend/loaders/csv_loaders/TabletsLoaderCSV.h"
#include "base/Register.h"

static const Register<TabletsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TabletsLoaderCSV");
