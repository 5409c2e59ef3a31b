/*
 * Registers the loader for direct messages under its class name.
 */
#include "game/backend/loaders/csv_loaders/DirectMessagesLoaderCSV.h"
#include "base/Register.h"

static const Register<DirectMessagesLoaderCSV, DefinitionLoaderCSVBaseClass> registered("DirectMessagesLoaderCSV");
