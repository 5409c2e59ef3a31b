#include "host/ads/HostVideoRewardsExtension.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/log/MurroError.h"
#include "host/ads/IronsourceAdImpression.h"
#include "host/services/DeviceLibraries.h"
#include <algorithm>
#include <utility>

using Sdk = IAdMediationSdk;

namespace {

const std::string NAME = "HostVideoRewardsExtension.",
                  AVAILABILITY = "VideoRewardsExtension.onRewardedVideoAvailabilityChanged";

std::string describe(const Sdk::Placement& placement) {
    return "placement: " + placement.name + " rewardName: " + placement.rewardName +
           " rewardAmount: " + formatNumber(placement.rewardAmount);
}

std::string describe(const Sdk::Error& error) {
    std::string code = formatNumber(error.code);
    return "code: " + code + " errorCode: " + code + " description: " + error.description;
}

/// Networks that have run out of films don't always say so before one is asked for.
bool meansNoFilms(const Sdk::Error& error) {
    static const char* SIGNS[] = {"no ads are available", "placement not ready", "no ads to show"};
    return std::ranges::any_of(
        SIGNS, [text = toLowerCase(error.description)](const char* sign) { return contains(text, sign); });
}

std::string getAppKey() {
    using Service = HostVideoRewardsExtension;
    return Config::isPlatform(Config::PLATFORM_APPLE)    ? Service::IOS_APP_KEY
           : Config::isPlatform(Config::PLATFORM_GOOGLE) ? Service::ANDROID_APP_KEY
           : Config::isPlatform(Config::PLATFORM_HUAWEI) ? Service::HUAWEI_APP_KEY
                                                         : "";
}

const char* flag(bool value) { return value ? "true" : "false"; }

} // namespace

HostVideoRewardsExtension::HostVideoRewardsExtension(Ref<Sdk> sdk, Ref<IronsourceAdImpression> impressions)
    : _sdk(sdk), _ironsourceAddImpression(impressions) {}

void HostVideoRewardsExtension::initService(const std::string& playerId, const std::string& p_segmentName) {
    if (!std::exchange(_ironSourceListenersCreated, true)) {
        _ironsourceAddImpression->Init(*_sdk);
        _sdk->setListener(this);
        // between two sessions it has told nobody
        if (_was_iron_source_init) onRewardedVideoAvailabilityChanged(_sdk->isRewardedVideoAvailable());
    }
    bool isOther = std::exchange(_userId, playerId) != playerId;
    if (!_was_iron_source_init)
        DeviceLibraries::use("HostVideoRewardsExtension", [&] { start(playerId, p_segmentName); });
    else if (isOther) _sdk->setUserId(playerId);
}

void HostVideoRewardsExtension::start(const std::string& playerId, const std::string& segmentName) {
    _sdk->setUserId(playerId);
    if (!segmentName.empty()) _sdk->setSegment(segmentName);
    _sdk->init(getAppKey());
    _sdk->setConsent(true);
    MurroError::info("OfferWall Ironsource init", "OfferWall Ironsource init");
    MurroError::info("VideoRewardsManager - startIronSource() finished");
    _was_iron_source_init = true;
}

void HostVideoRewardsExtension::disposeService() {
    if (std::exchange(_ironSourceListenersCreated, false)) _sdk->setListener(nullptr);
}

void HostVideoRewardsExtension::setActive(bool value) {
    if (_was_iron_source_init) _sdk->onApplicationPause(!value);
}

void HostVideoRewardsExtension::loadInterstitials() {
    if (_was_iron_source_init && !_sdk->isInterstitialReady()) _sdk->loadInterstitial();
}

void HostVideoRewardsExtension::showInterstitial(const std::string& placementName) {
    if (_was_iron_source_init) _sdk->showInterstitial(placementName);
}

bool HostVideoRewardsExtension::isInterstitialPlacementCapped(const std::string& placementName) const {
    return _was_iron_source_init && _sdk->isInterstitialPlacementCapped(placementName);
}

// Films

void HostVideoRewardsExtension::onRewardedVideoAdOpened() {
    onVideoShowSignal.dispatch(NAME + "onRewardedVideoAdOpened");
}
void HostVideoRewardsExtension::onRewardedVideoAdClosed() {
    onVideoAdCloseSignal.dispatch(NAME + "onRewardedVideoAdClosed");
}
void HostVideoRewardsExtension::onRewardedVideoAdStarted() {
    onVideoStartSignal.dispatch(NAME + "onRewardedVideoAdStarted");
}
void HostVideoRewardsExtension::onRewardedVideoAdEnded() { onVideoEndSignal.dispatch(NAME + "onRewardedVideoAdEnded"); }

void HostVideoRewardsExtension::onRewardedVideoAvailabilityChanged(bool isAvailable) {
    bool before = std::exchange(_videoAvailable, isAvailable);
    MurroError::info(AVAILABILITY,
                     std::string("Video availability changed: ") + flag(before) + " -> " + flag(isAvailable));
    if (before != isAvailable) videoAvailabilityChangeSignal.dispatch();
}

void HostVideoRewardsExtension::onRewardedVideoAdRewarded(const Sdk::Placement* placement) {
    rewardedPlacement = placement ? placement->name : "";
    if (placement) return onVideoRewardedSignal.dispatch(describe(*placement));
    MurroError::warning(NAME + "onRewardedVideoAdRewarded", "Error occurred! adPlacement is null");
    onVideoRewardedFailSignal.dispatch(NAME + "onRewardedVideoAdRewarded");
}

void HostVideoRewardsExtension::onRewardedVideoAdClicked(const Sdk::Placement* placement) {
    if (placement) return onVideoClickedSignal.dispatch(describe(*placement));
    MurroError::warning(NAME + "onRewardedVideoAdClicked", "Error occurred! adPlacement is null");
    onVideoClickedFailSignal.dispatch(NAME + "onRewardedVideoAdClicked");
}

void HostVideoRewardsExtension::onRewardedVideoAdShowFailed(const Sdk::Error* error) {
    if (!error) {
        MurroError::warning(NAME + "onRewardedVideoAdShowFailed", "Error occurred! event is null");
        return onVideoShowFailSignal.dispatch(NAME + "onRewardedVideoAdShowFailed");
    }
    if (meansNoFilms(*error)) {
        MurroError::info(AVAILABILITY, std::string("Video availability changed by error -> ") + flag(_videoAvailable));
        _videoAvailable = false;
    }
    onVideoShowFailSignal.dispatch(describe(*error));
}

// Interstitials

void HostVideoRewardsExtension::onInterstitialAdLoadFailed(const Sdk::Error& error) {
    onInterstitialAdLoadFailedSignal.dispatch(describe(error));
}

void HostVideoRewardsExtension::onInterstitialAdShowFailed(const Sdk::Error& error) {
    onInterstitialAdShowFailedSignal.dispatch(describe(error));
}
