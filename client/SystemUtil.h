#pragma once
#include <string>

/// Facts about the device that decide how the game runs.
class SystemUtil {
public:
    static constexpr int MIN_DEVICE_ID_LENGTH = 5;
    static SystemUtil& instance();

    /// A weak device gets smaller pictures, fewer loads at a time and a slower start.
    bool isWeakDevice(bool p_ignoreForcedWeakDevice = false);
    void setForcedWeakDevice(bool value = true) { _forcedWeakDevice = value; }
    bool isForcedWeakDevice() const { return _forcedWeakDevice; }
    bool isSessionFirst() const; // until the first screen was shown once
    bool isFakeLoginUsed() const; // a developer's login
    std::string getDevicePlatform() const;
    std::string getDevicePlatformVersion() const;
    std::string getDeviceInfo() const;
    std::string getDeviceIdForReports() const;
    double getScreenWidthInches() const; // of the shorter side; 0: unknown
    static bool isDeviceIDCorrect(const std::string& deviceID);
    /// Asks the host to end the program.
    static void exitApplication() {
        if (exitHandler) exitHandler();
    }
    static inline void (*exitHandler)() = nullptr; // the host's

private:
    bool _forcedWeakDevice = false;
    int _oldDevice = -1; // not decided yet
};

/// Picks the device's id that the login and all reports send.
class AuthDeviceId {
public:
    static std::string getDeviceId();
};
