#pragma once
#include "base/Dynamic.h"

/// What device the game runs on, for the data warehouse: once in each session.
class DeviceReport {
public:
    static void send(const std::string& definitionVersion, const std::string& language);

private:
    static Dynamic getCapabilities();
    static Dynamic getDeviceInfo(const std::string& definitionVersion, const std::string& language);
};
