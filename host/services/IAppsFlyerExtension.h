#pragma once
#include "base/Callback.h"
#include <string>

/// Tells how a player came to the game. The data are the service's own text, which nobody here reads.
class IAppsFlyerExtension : public Object {
public:
    virtual void init(Object* core) = 0;
    virtual void sendTracking() = 0;
    virtual void sendTrackingWithEvent(const std::string& eventName, const std::string& eventValue) = 0;
    virtual std::string getAppsFlyerUID() const = 0;
    virtual void getConversionData(const Callback<const std::string&>& callback) = 0;
    virtual void getRetargetingData(const Callback<const std::string&>& callback) = 0;
};

class DummyAppsflyerExtension : public IAppsFlyerExtension {
public:
    void init(Object*) override {}
    void sendTracking() override {}
    void sendTrackingWithEvent(const std::string&, const std::string&) override {}
    std::string getAppsFlyerUID() const override { return "dummy-appsflyer-id"; }
    void getConversionData(const Callback<const std::string&>&) override {}
    void getRetargetingData(const Callback<const std::string&>&) override {}
    // Not part of the interface, so it can be called only through this class.
    void setAppUserId(const std::string&) {}
};
