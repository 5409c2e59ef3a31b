/*
 * Registers the loader of the offer wall's camp visitors.
 */
#include "game/backend/loaders/csv_loaders/OfferWallNpcLoaderCSV.h"
#include "base/Register.h"

static const Register<OfferWallNpcLoaderCSV, DefinitionLoaderCSVBaseClass> registered("OfferWallNpcLoaderCSV");
