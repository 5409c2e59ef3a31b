#pragma once
#include "base/Object.h"
#include <string>

class IAppleExtension;
class IAppsFlyerExtension;
class IAtTrackingExtension;
class IChartboostExtension;
class IChatExtension;
class IFacebookExtension;
class IFirebaseAnalytics;
class IIAPServiceFactory;
class IInAppPurchaseService;
class IMiniGamesExtension;
class IOfferWallExtension;
class IPushNotificationExtension;
class IRateBoxExtension;
class IShareFriendsExtension;
class ISoomlaAdQualityExtension;
class IVideoRewardsExtension;

/// All services of the device. The host registers those that this machine has; any other answers with a twin that does
/// nothing, so nobody needs to ask whether a service exists.
class StaticNativeExtension {
public:
    static StaticNativeExtension& instance();

    IFacebookExtension* facebookExtension();
    IAppleExtension* appleExtension();
    Ref<IInAppPurchaseService> getInappPurchaseService(const std::string& ppsUrl); // a new one each time
    IVideoRewardsExtension* videoRewardsExtension();
    IRateBoxExtension* rateBoxExtension();
    IAppsFlyerExtension* appsflyerExtension();
    IPushNotificationExtension* pushNotificationExtension();
    IChatExtension* chatExtension();
    IAtTrackingExtension* attrackingExtension();
    IOfferWallExtension* offerWallExtension();
    IFirebaseAnalytics* firebaseTrackingExtension();
    ISoomlaAdQualityExtension* soomlaAdQualityExtension();
    IShareFriendsExtension* shareFriendExtension();
    IMiniGamesExtension* miniGamesExtension();
    IChartboostExtension* chartboostExtension();

    void setFacebookExtension(Ref<IFacebookExtension> value);
    void setAppleExtension(Ref<IAppleExtension> value);
    void setInappPurchaseServiceFactory(Ref<IIAPServiceFactory> value);
    void setVideoRewardsExtension(Ref<IVideoRewardsExtension> value);
    void setRateBoxExtension(Ref<IRateBoxExtension> value);
    void setAppsflyerExtension(Ref<IAppsFlyerExtension> value);
    void setPushNotificationExtension(Ref<IPushNotificationExtension> value);
    void setChatExtension(Ref<IChatExtension> value);
    void setAtTrackingExtension(Ref<IAtTrackingExtension> value);
    void setOfferWallExtension(Ref<IOfferWallExtension> value);
    void setFirebaseAnalyticsExtension(Ref<IFirebaseAnalytics> value);
    void setSoomlaAdQualityExtension(Ref<ISoomlaAdQualityExtension> value);
    void setShareFriendExtension(Ref<IShareFriendsExtension> value);
    void setMiniGamesExtension(Ref<IMiniGamesExtension> value);
    void setChartboostExtension(Ref<IChartboostExtension> value);
    void reset(); // for tests: every slot is empty again

private:
    struct Slots;
    static Slots& slots();
};
