#pragma once
#include "client/capabilities/ICapabilities.h"
#include <string>

/// Facts about the machine that don't change while the game runs. Tests and the headless driver put others in place.
struct HostDeviceInfo {
    enum Platform { OTHER, ANDROID_PHONE, IPHONE };
    Platform platform = OTHER;
    std::string os; // "iPhone OS 12.4", "Android OS 11 / API-30", "Linux 6.1"
    std::string model;
    std::string name; // that its owner has given it
    std::string uniqueId;
    std::string androidId;
    std::string language; // its English name
    std::string buildProperties; // a phone's own, as a JSON object; "" when there are none
    int systemMemory = 0; // megabytes
    int graphicsMemory = 0;
    DeviceChips chips; // the window adds what it learns
    bool online = true;

    static HostDeviceInfo& instance(); // read from the system at the first call
};
