#pragma once
#include "base/Dynamic.h"
#include <string>

/// What a reward did to something the player owns.
struct ObjectDiffTrackingData {
    std::string object_type;
    int object_id = 0, amount = 0;
    double before = 0, after = 0;
};

struct OfferWallEventTrackingData {
    std::string placement, action, ad_provider;
    int error_code = 0;
};

/// The analytics events that go to the data warehouse: one operation a kind, called when the thing happens. Nobody waits
/// for them. Without a sender they go nowhere.
class DWHEvents {
public:
    using Sender = Callback<const std::string&, const Dynamic&, const Callback<const Dynamic&>&>;
    static Sender sender;
    static void sendNewEvent(const std::string& event, const Dynamic& fields,
                             const Callback<const Dynamic&>& callback = {});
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
    static void sendNewsOpenScreen();
    static void sendNewsSelectNews(double newsId);
    static void sendMinigameStart(double miniGameId);
    static void sendMinigameCanceled(double miniGameId);

    // Videos and other promotion
    /// `data`: "type", the placement, and the ids of what it was shown for.
    static void sendEventVideoAd(const std::string& action, const Dynamic& data);
    static void sendEventInterstitialAd(const std::string& action);
    static void sendInterstitialTrackingEvent(const std::string& placement, int mineId, bool success,
                                              const std::string& reason);
    static void sendEventCrossPromo(int crossPromoId, const std::string& action, const std::string& group);
    static void sendEventOfferWall(const std::string& action, const OfferWallEventTrackingData& data);
    static void sendEventOfferWallNpc(const std::string& action, int npcId, bool isDoublePromotion);
    static void sendEventAppsFlyerIdObtained(const std::string& appsflyerId);

    // The game's own question for notifications, the answer, and the device's
    static void sendEventIOSNotificationGameShow(const std::string& placement);
    static void sendEventIOSNotificationGameAction(const std::string& placement, bool isConfirmed);
    static void sendEventIOSNotificationDeviceAction(const std::string& placement, bool isConfirmed);

    // Passes
    static void sendEventEventPassLevel(int level, int passId, int xp);
    static void sendEventPassView(int passId);
    static void sendEventPassChestAvailable(int passId, int xp, bool premium);
    static void sendEventPassChestOpened(int passId, int xp, const ObjectDiffTrackingData& objectDiff);
    static void sendStoryPassLevel(int milestone, int passId, int xp);
    static void sendStoryPassView(int passId);
    static void sendStoryPassChestAvailable(int passId, int xp, bool premium);
    static void sendStoryPassChestOpened(int passId, int xp, const ObjectDiffTrackingData& objectDiff);
};
