/*
 * Registers the loader of team logos under its class name.
 */
#include "game/backend/loaders/csv_loaders/TeamLogosLoaderCSV.h"
#include "base/Register.h"

static const Register<TeamLogosLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TeamLogosLoaderCSV");
