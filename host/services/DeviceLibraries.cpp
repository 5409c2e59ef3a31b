#include "host/services/DeviceLibraries.h"

DeviceLibraries& DeviceLibraries::get() {
    static auto* libraries = new DeviceLibraries;
    return *libraries;
}
