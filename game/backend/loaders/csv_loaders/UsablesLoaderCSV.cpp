#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "base/Register.h"

static const Register<UsablesLoaderCSV, DefinitionLoaderCSVBaseClass> registered("UsablesLoaderCSV");
