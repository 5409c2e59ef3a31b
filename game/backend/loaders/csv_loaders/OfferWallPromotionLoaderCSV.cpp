/*
 * Registers the loader of the offer wall's promotion times.
 */
#include "game/backend/loaders/csv_loaders/OfferWallPromotionLoaderCSV.h"
#include "base/Register.h"

static const Register<OfferWallPromotionLoaderCSV, DefinitionLoaderCSVBaseClass>
    registered("OfferWallPromotionLoaderCSV");
