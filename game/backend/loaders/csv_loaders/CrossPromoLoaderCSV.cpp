/*
 * Chooses the store link of a promoted game by this build's platform, with a separate column for
 * each of Apple, Google and Huawei. The platform checks run in that order.
 */
#include "game/backend/loaders/csv_loaders/CrossPromoLoaderCSV.h"
#include "base/Register.h"
#include "client/Config.h"

static const Register<CrossPromoLoaderCSV, DefinitionLoaderCSVBaseClass> registered("CrossPromoLoaderCSV");

std::string CrossPromoLoaderCSV::getStoreLink(int id) {
    if (Config::isPlatform(Config::PLATFORM_APPLE)) return getValueString(id, _index_apple_link);
    if (Config::isPlatform(Config::PLATFORM_GOOGLE)) return getValueString(id, _index_google_play_link);
    return Config::isPlatform(Config::PLATFORM_HUAWEI) ? getValueString(id, _index_huawei_link) : "";
}
