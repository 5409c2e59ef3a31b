/*
 * Chooses the table row that fits this build's environment and platform, then records in
 * persistent storage if that row denies low memory handling.
 */
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "base/Register.h"
#include "client/Config.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"

static const Register<ConfigMobilesLoaderCSV, DefinitionLoaderCSVBaseClass> registered("ConfigMobilesLoaderCSV");

void ConfigMobilesLoaderCSV::dataLoaded() {
    std::string environment = Config::isLive() ? "prod" : "dev";
    // Whatever is neither Apple nor Huawei counts as android.
    std::string platform = Config::isPlatform(Config::PLATFORM_APPLE)    ? "ios"
                           : Config::isPlatform(Config::PLATFORM_HUAWEI) ? "huawei"
                                                                         : "android";
    for (int id : getKeys()) {
        if (getValueString(id, _index_environment) != environment || getValueString(id, _index_platform) != platform)
            continue;
        // The first row that matches both columns wins.
        _config_id = id;
        break;
    }
    // Has to follow the search, because the switch is read from the chosen row. When handling is
    // allowed, the stored values stay as they are.
    if (isLowMemoryHandlingAllowed()) return;
    MurroError::info("Memory handlind denied - setting force weak device back to false");
    PersistentStorageService::instance().setInt("low_memory_handling_denied", 1);
    PersistentStorageService::instance().setInt("low_memory", 0);
}
