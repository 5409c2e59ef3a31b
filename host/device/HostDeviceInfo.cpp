/*
 * Gathers what the game wants to know about the device: system, language, memory, processor and a
 * lasting id. Each part is read by a function of its own, and a source that can't be read leaves a
 * default or leads to the next one. It all happens once, at the first instance() call, so the
 * storage directory must be set by then because the id depends on it.
 */
#include "host/device/HostDeviceInfo.h"
#include "base/Text.h"
#include "client/capabilities/Languages.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileSystem.h"
#include "host/storage/HostPreferences.h"
#include <SDL.h>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <random>
#include <sys/utsname.h>

namespace {

std::string readLanguage() {
    std::string code = "en";
    if (SDL_Locale* locales = SDL_GetPreferredLocales()) {
        // The list is in order of preference, so its first entry is taken. The text is copied
        // before SDL_free releases it.
        if (locales->language) code = locales->language;
        SDL_free(locales);
    }
    return Languages::getName(code);
}

/// The machine's own number, scrambled so that it says nothing elsewhere; a machine without one gets one for good. Each
/// storage is a device of its own: two games side by side are two players.
std::string readUniqueId() {
    // A stored id wins over the machine's number, so a device that once made one up keeps it even
    // if the number appears later.
    if (auto stored = HostPreferences::get("machine")) return *stored;
    Ref<GFileInput> file = make<GFileInput>("/etc/machine-id");
    std::string number = file->open() ? trim(file->getBytes()) : "";
    // This id isn't stored but worked out at each start, so it changes when the storage directory
    // moves to another path.
    if (!number.empty())
        return md5Hex("murro " + number + std::filesystem::absolute(GFileSystem::storageDirectory).string());
    std::random_device dice;
    std::string made;
    for (int i = 0; i < 4; ++i) made += std::to_string(dice()) + ".";
    // The hash is stored, not the numbers, so the next start returns the same text as this one.
    HostPreferences::set("machine", md5Hex(made));
    return md5Hex(made);
}

void readProcessor(DeviceChips& chips) {
    std::ifstream cores("/proc/cpuinfo"), fastest("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq");
    for (std::string line; std::getline(cores, line);) {
        // Without a colon, find() gives npos: the name becomes the whole line, and npos + 1 wraps
        // to 0, so the value does too. Such lines match none of the names below.
        std::string name = trim(line.substr(0, line.find(':'))), value = trim(line.substr(line.find(':') + 1));
        if ((name == "model name" || name == "Hardware") && chips.processor.empty()) chips.processor = value;
        // The first core that gives a speed counts. atoi stops at the point, so "2400.000" becomes
        // 2400.
        if (name == "cpu MHz" && !chips.processorFrequency) chips.processorFrequency = std::atoi(value.c_str());
    }
    // The highest speed replaces the current one from above where the system tells it. It comes in
    // kilohertz: 3600000 becomes 3600 MHz.
    if (int kilohertz = 0; fastest >> kilohertz) chips.processorFrequency = kilohertz / 1000;
}

HostDeviceInfo readFromSystem() {
    HostDeviceInfo info;
    utsname system{};
    // uname gives 0 when it succeeds; otherwise these three fields keep their defaults.
    if (!uname(&system)) {
        info.os = std::string(system.sysname) + " " + system.release;
        info.model = system.machine;
        info.name = system.nodename;
    }
    info.language = readLanguage();
    info.uniqueId = readUniqueId();
    info.systemMemory = SDL_GetSystemRAM();
    readProcessor(info.chips);
    return info;
}

} // namespace

HostDeviceInfo& HostDeviceInfo::instance() {
    static HostDeviceInfo info = readFromSystem();
    return info;
}
