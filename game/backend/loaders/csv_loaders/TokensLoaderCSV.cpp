#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "base/Register.h"

static const Register<TokensLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TokensLoaderCSV");
