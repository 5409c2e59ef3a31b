/*
 * Registers the loader of the figures one can meet.
 */
#include "game/backend/loaders/csv_loaders/NpcLoaderCSV.h"
#include "base/Register.h"

static const Register<NpcLoaderCSV, DefinitionLoaderCSVBaseClass> registered("NpcLoaderCSV");
