#pragma once
#include "base/Dynamic.h"
#include <string>

/// The analytics events that go to the data warehouse: one operation a kind, called when the thing happens. Nobody waits
/// for them. Without a sender they go nowhere.
class DWHEvents {
public:
    using Sender = Callback<const std::string&, const Dynamic&, const Callback<const Dynamic&>&>;
    static Sender sender;
    static void sendNewEvent(const std::string& event, const Dynamic& fields, const Callback<const Dynamic&>& callback = {});
    static std::string getPlatformDWHFormat();

    static void sendEventDeviceAdIdObtained(const std::string& deviceAdId, const std::string& idType);
    static void sendEventConnectPopup(const std::string& action, const std::string& triggerCategory, int questTrigger);
    static void sendEventForceUpdate(const std::string& currentAppVer, const std::string& requiredAppVer);
    static void sendTrackingAuthorization(const std::string& action, int variant);
    static void sendEventRateBox(const std::string& action);
    static void sendSocialMediaButtonClick(const std::string& button);
    static void sendGemPopupOpened();
    static void sendShopOpened(const std::string& shopType, const std::string& orderItemId);
    static void sendDailyTaskAccept(double xp);
};
