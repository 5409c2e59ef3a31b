#pragma once
#include "client/signals/BaseSignal.h"
#include <string>

/// Videos that pay a reward, and pages of advertising between screens. Texts that signals carry are for the log.
class IVideoRewardsExtension : public Object {
public:
    using Told = Signal1<const std::string&>;
    Signal0 videoAvailabilityChangeSignal;
    Told onVideoShowSignal, onVideoShowFailSignal, onVideoAdCloseSignal, onVideoAdCloseFailSignal, onVideoStartSignal,
        onVideoStartFailSignal, onVideoEndSignal, onVideoEndFailSignal, onVideoRewardedSignal,
        onVideoRewardedFailSignal, onVideoClickedSignal, onVideoClickedFailSignal;
    std::string rewardedPlacement; // where the video was shown of which `onVideoRewardedSignal` tells
    Signal0 onInterstitialAdClickedSignal, onInterstitialAdOpenedSignal, onInterstitialAdClosedSignal,
        onInterstitialAdReadySignal;
    Told onInterstitialAdLoadFailedSignal;
    Signal0 onInterstitialAdShowSucceededSignal;
    Told onInterstitialAdShowFailedSignal;

    virtual bool isDummy() const = 0; // videos are only simulated
    virtual void initService(const std::string& playerId, const std::string& p_segmentName) = 0;
    virtual void disposeService() = 0; // stops listening to the network until the next initService
    virtual bool isInitialized() const = 0;
    virtual bool isVideoAvailable() const = 0;
    virtual bool isShowing() const { return false; } // something covers the game: the back key belongs to it
    virtual void showVideo(const std::string& placementName) = 0;
    virtual bool isRewardedVideoPlacementCapped(const std::string& placement) const = 0;
    virtual void setActive(bool value) = 0; // false while the app is paused
    virtual void loadInterstitials() = 0;
    virtual bool isInterstitialReady() const = 0;
    virtual void showInterstitial(const std::string& placementName) = 0;
    virtual bool isInterstitialPlacementCapped(const std::string& placementName) const = 0;
};

class DummyVideoRewardsExtension : public IVideoRewardsExtension {
public:
    bool isDummy() const override { return true; }
    void initService(const std::string&, const std::string&) override {}
    void disposeService() override {}
    bool isInitialized() const override { return true; }
    bool isVideoAvailable() const override { return true; }
    void showVideo(const std::string&) override {}
    bool isRewardedVideoPlacementCapped(const std::string&) const override { return false; }
    void setActive(bool) override {}
    void loadInterstitials() override {}
    bool isInterstitialReady() const override { return false; }
    void showInterstitial(const std::string&) override {}
    bool isInterstitialPlacementCapped(const std::string&) const override { return false; }
};
