/*
 * Registers the loader of news tied to player levels.
 */
#include "game/backend/loaders/csv_loaders/NewsPopupForcedLoaderCSV.h"
#include "base/Register.h"

static const Register<NewsPopupForcedLoaderCSV, DefinitionLoaderCSVBaseClass> registered("NewsPopupForcedLoaderCSV");
