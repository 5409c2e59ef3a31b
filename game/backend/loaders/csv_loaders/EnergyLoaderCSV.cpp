/*
 * Registers the loader for kinds of energy under its class name.
 */
#include "game/backend/loaders/csv_loaders/EnergyLoaderCSV.h"
#include "base/Register.h"

static const Register<EnergyLoaderCSV, DefinitionLoaderCSVBaseClass> registered("EnergyLoaderCSV");
