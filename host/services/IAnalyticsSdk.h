#pragma once
#include "base/Dynamic.h"
#include <string>

/// What the game uses of the analytics library. Phones bring it, the desk has a stand-in (`desk/phone/`).
class IAnalyticsSdk : public Object {
public:
    virtual void setUserId(const std::string& userId) = 0;
    /// `parameters`: an object of texts and numbers.
    virtual void logEvent(const std::string& name, const Dynamic& parameters = Dynamic::object()) = 0;
};
