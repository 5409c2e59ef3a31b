/*
 * Registers the level-up reward loader and, through its alias, the items loader for test groups.
 */
#include "game/backend/loaders/csv_loaders/LevelupsRewardsLoaderCSV.h"
#include "base/Register.h"

static const Register<LevelupsRewardsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("LevelupsRewardsLoaderCSV");
static const Register<LevelupsRewardsABTestLoaderCSV, DefinitionLoaderCSVBaseClass>
    tests("LevelupsRewardsABTestLoaderCSV");
