#pragma once
#include "host/services/IAnalyticsSdk.h"

/// Counts nobody: it keeps what it gets for the scripts' word `told`. `analytics breaks` has it throw from now on.
class DeskAnalytics : public IAnalyticsSdk {
public:
    static inline bool isBroken = false;
    void setUserId(const std::string& userId) override;
    void logEvent(const std::string& name, const Dynamic& parameters) override;
};
