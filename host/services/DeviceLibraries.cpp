#include "host/services/DeviceLibraries.h"
#include "client/log/MurroError.h"
#include <exception>

DeviceLibraries& DeviceLibraries::get() {
    static auto* libraries = new DeviceLibraries;
    return *libraries;
}

bool DeviceLibraries::use(const char* library, const std::function<void()>& call) {
    try {
        call();
        return true;
    } catch (const std::exception& error) {
        MurroError::warning(library, error.what());
        return false;
    }
}
