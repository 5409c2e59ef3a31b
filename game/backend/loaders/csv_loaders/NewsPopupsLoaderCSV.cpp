/*
 * Registers the loader of news that open by themselves.
 */
#include "game/backend/loaders/csv_loaders/NewsPopupsLoaderCSV.h"
#include "base/Register.h"

static const Register<NewsPopupsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("NewsPopupsLoaderCSV");
