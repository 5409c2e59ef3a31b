/*
 * Registers the loader for the tracking question under its class name.
 */
#include "game/backend/loaders/csv_loaders/IdfaPopupLoaderCSV.h"
#include "base/Register.h"

static const Register<IdfaPopupLoaderCSV, DefinitionLoaderCSVBaseClass> registered("IdfaPopupLoaderCSV");
