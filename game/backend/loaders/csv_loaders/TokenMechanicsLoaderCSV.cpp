#include "game/backend/loaders/csv_loaders/TokenMechanicsLoaderCSV.h"
#include "base/Register.h"

static const Register<TokenMechanicsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TokenMechanicsLoaderCSV");
