#pragma once
#include "host/services/IAppsFlyerExtension.h"

/// What the game uses of the attribution service's own library. Phones bring it.
class IAttributionSdk : public Object {
public:
    virtual std::string getDeviceId() const = 0;
    virtual void start(const std::string& playerId) = 0; // later it tells `HostAppsFlyer` what it has found out
};

/// Hands over how the player came to the game and what has brought him back. Each answer waits for its question, and the
/// question for its answer.
class HostAppsFlyer : public IAppsFlyerExtension {
public:
    explicit HostAppsFlyer(Ref<IAttributionSdk> sdk) : _sdk(sdk) {}
    void init(Object* core) override;
    void sendTracking() override;
    void sendTrackingWithEvent(const std::string& eventName, const std::string& eventValue) override;
    std::string getAppsFlyerUID() const override { return _sdk->getDeviceId(); }
    void getConversionData(const Callback<const std::string&>& callback) override { _conversion.ask(callback); }
    void getRetargetingData(const Callback<const std::string&>& callback) override { _retargeting.ask(callback); }

    // For the library, on the main thread
    void onConversionDataSuccess(const std::string& data) { _conversion.tell(data); }
    void onConversionDataFail() { _conversion.tell(""); }
    void onAppOpenAttribution(const std::string& data) { _retargeting.tell(data); }

private:
    struct Answer {
        std::string data;
        Callback<const std::string&> callback;
        void ask(const Callback<const std::string&>& asked);
        void tell(const std::string& found);
    };
    Ref<IAttributionSdk> _sdk;
    Answer _conversion, _retargeting;
};
