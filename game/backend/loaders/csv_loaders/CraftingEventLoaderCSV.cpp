/*
 * Registers the loader of the crafting events table under its class name.
 */
#include "game/backend/loaders/csv_loaders/CraftingEventLoaderCSV.h"
#include "base/Register.h"

static const Register<CraftingEventLoaderCSV, DefinitionLoaderCSVBaseClass>
    craftingEventLoaderCSV("CraftingEventLoaderCSV");
