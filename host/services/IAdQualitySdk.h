#pragma once
#include "base/Object.h"
#include <string>

/// What the game uses of the ad-quality library, which looks at what advertisements show to players. Phones bring it.
class IAdQualitySdk : public Object {
public:
    enum LogLevel { NONE, ERROR, WARNING, INFO, DEBUG, VERBOSE };
    struct Configuration {
        std::string userId;
        bool testMode = false;
        LogLevel logLevel = INFO;
    };
    virtual void setUserConsent(bool value) = 0;
    virtual void initialize(const std::string& appKey, const Configuration& configuration) = 0;
    virtual void changeUserId(const std::string& userId) = 0;
};
