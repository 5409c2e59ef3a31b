#pragma once
#include "host/services/IVideoRewardsExtension.h"
#include <string>

class VideoScreen;

/// Stands in for an advertising network where none is: one short film of our own. Whoever sees it to its end is paid.
class FilmAds : public IVideoRewardsExtension {
public:
    FilmAds();
    static inline bool hasFilms = true; // networks run out of them
    bool isDummy() const override { return false; }
    void initService(const std::string& playerId, const std::string& p_segmentName) override;
    void disposeService() override;
    bool isInitialized() const override { return _initialized; }
    bool isVideoAvailable() const override;
    bool isShowing() const override;
    void showVideo(const std::string& placementName) override;
    bool isRewardedVideoPlacementCapped(const std::string&) const override { return false; }
    void setActive(bool) override {}
    void loadInterstitials() override;
    bool isInterstitialReady() const override { return _interstitialLoaded && isVideoAvailable(); }
    void showInterstitial(const std::string& placementName) override;
    bool isInterstitialPlacementCapped(const std::string&) const override { return false; }

protected:
    virtual void reward(); // it was seen to its end
    void onDispose() override;

private:
    void videoEnded();
    void interstitialEnded();
    Ref<VideoScreen> _screen;
    std::string _film, _placement;
    bool _initialized = false, _interstitialLoaded = false;
};
