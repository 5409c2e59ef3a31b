#include "host/services/StaticNativeExtension.h"
#include "billing/IInAppPurchaseService.h"
#include "host/services/IAppleExtension.h"
#include "host/services/IAppsFlyerExtension.h"
#include "host/services/IAtTrackingExtension.h"
#include "host/services/IChartboostExtension.h"
#include "host/services/IChatExtension.h"
#include "host/services/IFacebookExtension.h"
#include "host/services/IFirebaseAnalytics.h"
#include "host/services/IMiniGamesExtension.h"
#include "host/services/IOfferWallExtension.h"
#include "host/services/IPushNotificationExtension.h"
#include "host/services/IRateBoxExtension.h"
#include "host/services/IShareFriendsExtension.h"
#include "host/services/ISoomlaAdQualityExtension.h"
#include "host/services/IVideoRewardsExtension.h"

struct StaticNativeExtension::Slots {
    Ref<IFacebookExtension> facebook;
    Ref<IAppleExtension> apple;
    Ref<IIAPServiceFactory> purchases;
    Ref<IVideoRewardsExtension> videoRewards;
    Ref<IRateBoxExtension> rateBox;
    Ref<IAppsFlyerExtension> appsflyer;
    Ref<IPushNotificationExtension> pushNotification;
    Ref<IChatExtension> chat;
    Ref<IAtTrackingExtension> attracking;
    Ref<IOfferWallExtension> offerWall;
    Ref<IFirebaseAnalytics> firebaseTracking;
    Ref<ISoomlaAdQualityExtension> soomlaAdQuality;
    Ref<IShareFriendsExtension> shareFriend;
    Ref<IMiniGamesExtension> miniGames;
    Ref<IChartboostExtension> chartboost;
};

namespace {

/// What stands in the slot, else the twin that does nothing, which then stays there.
template<class Dummy, class Service> Service* read(Ref<Service>& slot) {
    if (!slot) slot = make<Dummy>();
    return slot;
}

} // namespace

StaticNativeExtension& StaticNativeExtension::instance() {
    static StaticNativeExtension made;
    return made;
}

StaticNativeExtension::Slots& StaticNativeExtension::slots() {
    static auto* made = new Slots;
    return *made;
}

void StaticNativeExtension::reset() { slots() = {}; }

Ref<IInAppPurchaseService> StaticNativeExtension::getInappPurchaseService(const std::string& ppsUrl) {
    if (slots().purchases) return slots().purchases->create(ppsUrl);
    return make<DummyIAPService>();
}

IFacebookExtension* StaticNativeExtension::facebookExtension() {
    return read<DummyFacebookExtension>(slots().facebook);
}
IAppleExtension* StaticNativeExtension::appleExtension() { return read<DummyAppleExtension>(slots().apple); }
IVideoRewardsExtension* StaticNativeExtension::videoRewardsExtension() {
    return read<DummyVideoRewardsExtension>(slots().videoRewards);
}
IRateBoxExtension* StaticNativeExtension::rateBoxExtension() { return read<DummyRateBoxExtension>(slots().rateBox); }
IAppsFlyerExtension* StaticNativeExtension::appsflyerExtension() {
    return read<DummyAppsflyerExtension>(slots().appsflyer);
}
IPushNotificationExtension* StaticNativeExtension::pushNotificationExtension() {
    return read<DummyPushNotificationExtension>(slots().pushNotification);
}
IChatExtension* StaticNativeExtension::chatExtension() { return read<DummyChatExtension>(slots().chat); }
IAtTrackingExtension* StaticNativeExtension::attrackingExtension() {
    return read<DummyAtTrackingExtension>(slots().attracking);
}
IOfferWallExtension* StaticNativeExtension::offerWallExtension() {
    return read<DummyOfferWallExtension>(slots().offerWall);
}
IFirebaseAnalytics* StaticNativeExtension::firebaseTrackingExtension() {
    return read<DummyFirebaseAnalytics>(slots().firebaseTracking);
}
ISoomlaAdQualityExtension* StaticNativeExtension::soomlaAdQualityExtension() {
    return read<DummySoomlaAdQualityExtension>(slots().soomlaAdQuality);
}
IShareFriendsExtension* StaticNativeExtension::shareFriendExtension() {
    return read<DummyShareFriendsExtension>(slots().shareFriend);
}
IMiniGamesExtension* StaticNativeExtension::miniGamesExtension() {
    return read<DummyMiniGamesExtension>(slots().miniGames);
}
IChartboostExtension* StaticNativeExtension::chartboostExtension() {
    return read<DummyChartboostExtension>(slots().chartboost);
}

void StaticNativeExtension::setFacebookExtension(Ref<IFacebookExtension> value) { slots().facebook = value; }
void StaticNativeExtension::setAppleExtension(Ref<IAppleExtension> value) { slots().apple = value; }
void StaticNativeExtension::setInappPurchaseServiceFactory(Ref<IIAPServiceFactory> value) { slots().purchases = value; }
void StaticNativeExtension::setVideoRewardsExtension(Ref<IVideoRewardsExtension> value) {
    slots().videoRewards = value;
}
void StaticNativeExtension::setRateBoxExtension(Ref<IRateBoxExtension> value) { slots().rateBox = value; }
void StaticNativeExtension::setAppsflyerExtension(Ref<IAppsFlyerExtension> value) { slots().appsflyer = value; }
void StaticNativeExtension::setPushNotificationExtension(Ref<IPushNotificationExtension> value) {
    slots().pushNotification = value;
}
void StaticNativeExtension::setChatExtension(Ref<IChatExtension> value) { slots().chat = value; }
void StaticNativeExtension::setAtTrackingExtension(Ref<IAtTrackingExtension> value) { slots().attracking = value; }
void StaticNativeExtension::setOfferWallExtension(Ref<IOfferWallExtension> value) { slots().offerWall = value; }
void StaticNativeExtension::setFirebaseAnalyticsExtension(Ref<IFirebaseAnalytics> value) {
    slots().firebaseTracking = value;
}
void StaticNativeExtension::setSoomlaAdQualityExtension(Ref<ISoomlaAdQualityExtension> value) {
    slots().soomlaAdQuality = value;
}
void StaticNativeExtension::setShareFriendExtension(Ref<IShareFriendsExtension> value) { slots().shareFriend = value; }
void StaticNativeExtension::setMiniGamesExtension(Ref<IMiniGamesExtension> value) { slots().miniGames = value; }
void StaticNativeExtension::setChartboostExtension(Ref<IChartboostExtension> value) { slots().chartboost = value; }
