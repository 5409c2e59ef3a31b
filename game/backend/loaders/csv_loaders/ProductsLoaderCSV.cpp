/*
 * Registers the loader of the gem products under its name.
 */
#include "game/backend/loaders/csv_loaders/ProductsLoaderCSV.h"
#include "base/Register.h"

static const Register<ProductsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("ProductsLoaderCSV");
