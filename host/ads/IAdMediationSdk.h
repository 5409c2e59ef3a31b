#pragma once
#include "engine/GCallback.h"
#include <optional>
#include <string>

/// What the game uses of the advertising network's own library: films that pay, and advertising between two screens.
/// Phones bring it, the desk has a stand-in (`desk/store/`). It tells everything on the main thread.
class IAdMediationSdk : public Object {
public:
    struct Placement {
        std::string name, rewardName;
        int rewardAmount = 0;
    };
    struct Error {
        int code = 0;
        std::string description;
    };
    struct Impression { // somebody has seen an advertisement
        std::string adNetwork, adUnit, instanceName;
        std::optional<double> revenue; // dollars
    };
    struct Listener {
        virtual ~Listener() = default;
        virtual void onRewardedVideoAdOpened() = 0;
        virtual void onRewardedVideoAdClosed() = 0;
        virtual void onRewardedVideoAvailabilityChanged(bool isAvailable) = 0;
        virtual void onRewardedVideoAdStarted() = 0;
        virtual void onRewardedVideoAdEnded() = 0;
        virtual void onRewardedVideoAdRewarded(const Placement* placement) = 0; // null: the library doesn't say which
        virtual void onRewardedVideoAdShowFailed(const Error* error) = 0; // null: nor why
        virtual void onRewardedVideoAdClicked(const Placement* placement) = 0;
        virtual void onInterstitialAdReady() = 0;
        virtual void onInterstitialAdLoadFailed(const Error& error) = 0;
        virtual void onInterstitialAdShowSucceeded() = 0;
        virtual void onInterstitialAdShowFailed(const Error& error) = 0;
        virtual void onInterstitialAdClicked() = 0;
        virtual void onInterstitialAdOpened() = 0;
        virtual void onInterstitialAdClosed() = 0;
    };
    /// Null: the game has ended. That a film was seen is told to the next one then.
    virtual void setListener(Listener* listener) = 0;
    GCallback1<const Impression&> onImpression;

    virtual void setUserId(const std::string& playerId) = 0;
    virtual void setSegment(const std::string& name) = 0; // of players; before `init`
    virtual void init(const std::string& appKey) = 0; // films, its wall of offers, and interstitials
    virtual void setConsent(bool value) = 0;
    virtual void onApplicationPause(bool isPaused) = 0;
    virtual bool isShowing() const = 0; // it covers the game

    virtual bool isRewardedVideoAvailable() const = 0;
    virtual void showRewardedVideo(const std::string& placement) = 0;
    virtual bool isRewardedVideoPlacementCapped(const std::string& placement) const = 0;
    virtual void loadInterstitial() = 0;
    virtual bool isInterstitialReady() const = 0;
    virtual void showInterstitial(const std::string& placement) = 0;
    virtual bool isInterstitialPlacementCapped(const std::string& placement) const = 0;
};
