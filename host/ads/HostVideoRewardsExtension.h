#pragma once
#include "host/ads/IAdMediationSdk.h"
#include "host/services/IVideoRewardsExtension.h"

class IronsourceAdImpression;

/// Films and interstitials of the advertising network. Its library starts once in a process; each session of the game
/// hears of it anew, through the signals of `IVideoRewardsExtension`.
class HostVideoRewardsExtension : public IVideoRewardsExtension, public IAdMediationSdk::Listener {
public:
    static inline std::string IOS_APP_KEY, ANDROID_APP_KEY, HUAWEI_APP_KEY; // settings of a build

    HostVideoRewardsExtension(Ref<IAdMediationSdk> sdk, Ref<IronsourceAdImpression> impressions);
    bool isDummy() const override { return false; }
    void initService(const std::string& playerId, const std::string& p_segmentName) override;
    void disposeService() override;
    bool isInitialized() const override { return _was_iron_source_init; }
    bool isVideoAvailable() const override { return _videoAvailable; }
    bool isShowing() const override { return _sdk->isShowing(); }
    void showVideo(const std::string& placementName) override { _sdk->showRewardedVideo(placementName); }
    bool isRewardedVideoPlacementCapped(const std::string& placement) const override {
        return _sdk->isRewardedVideoPlacementCapped(placement);
    }
    void setActive(bool value) override;
    void loadInterstitials() override;
    bool isInterstitialReady() const override { return _was_iron_source_init && _sdk->isInterstitialReady(); }
    void showInterstitial(const std::string& placementName) override;
    bool isInterstitialPlacementCapped(const std::string& placementName) const override;

private:
    void start(const std::string& playerId, const std::string& segmentName);

    // What the network tells
    void onRewardedVideoAdOpened() override;
    void onRewardedVideoAdClosed() override;
    void onRewardedVideoAvailabilityChanged(bool isAvailable) override;
    void onRewardedVideoAdStarted() override;
    void onRewardedVideoAdEnded() override;
    void onRewardedVideoAdRewarded(const IAdMediationSdk::Placement* placement) override;
    void onRewardedVideoAdShowFailed(const IAdMediationSdk::Error* error) override;
    void onRewardedVideoAdClicked(const IAdMediationSdk::Placement* placement) override;
    void onInterstitialAdReady() override { onInterstitialAdReadySignal.dispatch(); }
    void onInterstitialAdLoadFailed(const IAdMediationSdk::Error& error) override;
    void onInterstitialAdShowSucceeded() override { onInterstitialAdShowSucceededSignal.dispatch(); }
    void onInterstitialAdShowFailed(const IAdMediationSdk::Error& error) override;
    void onInterstitialAdClicked() override { onInterstitialAdClickedSignal.dispatch(); }
    void onInterstitialAdOpened() override { onInterstitialAdOpenedSignal.dispatch(); }
    void onInterstitialAdClosed() override { onInterstitialAdClosedSignal.dispatch(); }

    Ref<IAdMediationSdk> _sdk;
    Ref<IronsourceAdImpression> _ironsourceAddImpression;
    std::string _userId; // as the library knows him
    bool _ironSourceListenersCreated = false;
    // Of the library, and so of the process
    static inline bool _was_iron_source_init = false, _videoAvailable = false;
};
