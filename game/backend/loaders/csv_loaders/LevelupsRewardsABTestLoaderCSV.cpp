/*
 * Registers the loader of test-group level-up rewards under its class name.
 */
#include "game/backend/loaders/csv_loaders/LevelupsRewardsABTestLoaderCSV.h"
#include "base/Register.h"

static const Register<LevelupsRewardsABTestLoaderCSV, DefinitionLoaderCSVBaseClass>
    registered("LevelupsRewardsABTestLoaderCSV");
