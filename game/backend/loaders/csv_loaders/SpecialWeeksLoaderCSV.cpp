/*
 * Registers the loader of special weeks under its class name.
 */
#include "game/backend/loaders/csv_loaders/SpecialWeeksLoaderCSV.h"
#include "base/Register.h"

static const Register<SpecialWeeksLoaderCSV, DefinitionLoaderCSVBaseClass> registered("SpecialWeeksLoaderCSV");
