/*
 * Registers the loader of the popups table under its name.
 */
#include "game/backend/loaders/csv_loaders/PopupLoaderCSV.h"
#include "base/Register.h"

static const Register<PopupLoaderCSV, DefinitionLoaderCSVBaseClass> registered("PopupLoaderCSV");
