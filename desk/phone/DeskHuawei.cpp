/*
 * Switches the game to the Huawei build and remembers that by a file in the storage folder.
 */
#include "desk/phone/DeskHuawei.h"
#include "client/Config.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include "game/Core.h"
#include "host/services/StaticNativeExtension.h"

void DeskHuawei::install(const std::string& folder) {
    _file = folder + "/huawei.txt";
    // That the file exists is enough; its content isn't read.
    if (GFileSystem::exists(_file)) Config::PLATFORM = Config::PLATFORM_HUAWEI;
}

/// The host has started as another build, so what this one lacks goes.
void DeskHuawei::become() {
    // Needs the path from `install`. The file is written and the services are removed before the
    // restart, so the new start finds both done.
    Ref<GFileOutput> file = make<GFileOutput>(_file);
    file->writeBytes(Config::PLATFORM_HUAWEI);
    file->flush();
    Config::PLATFORM = Config::PLATFORM_HUAWEI;
    StaticNativeExtension& services = StaticNativeExtension::instance();
    services.setChatExtension(nullptr);
    services.setOfferWallExtension(nullptr);
    services.setFirebaseAnalyticsExtension(nullptr);
    Core::instance->restart();
}
