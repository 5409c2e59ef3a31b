/*
 * Registers the loader of random reward items under its class name.
 */
#include "game/backend/loaders/csv_loaders/RandomRewardItemLoaderCSV.h"
#include "base/Register.h"

static const Register<RandomRewardItemLoaderCSV, DefinitionLoaderCSVBaseClass> registered("RandomRewardItemLoaderCSV");
