#pragma once
#include "host/ads/IAdMediationSdk.h"

class VideoScreen;

/// An advertising network on the desk: one short film of our own. Whoever sees it to its end is paid. It has the moods of
/// real ones, by the scripts' word `films`.
class SimulatedFilms : public IAdMediationSdk {
public:
    enum Mood {
        USUAL,
        LATE, // it tells only seconds after its end that a film was seen
        GONE, // it has none any more
        FAIL, // it can't start one
        CLICK, // the player taps what is advertised
        CAPPED // it shows him no more for now, wherever he is
    };
    SimulatedFilms();
    void setMood(Mood mood, double delay); // in seconds, for LATE

    void setListener(Listener* listener) override;
    void setUserId(const std::string& playerId) override;
    void setSegment(const std::string& name) override;
    void init(const std::string& appKey) override;
    void setConsent(bool) override {}
    void onApplicationPause(bool) override {}
    bool isShowing() const override;
    bool isRewardedVideoAvailable() const override { return hasFilms(); }
    void showRewardedVideo(const std::string& placement) override;
    bool isRewardedVideoPlacementCapped(const std::string&) const override { return _mood == CAPPED; }
    void loadInterstitial() override;
    bool isInterstitialReady() const override { return _isInterstitialLoaded && hasFilms(); }
    void showInterstitial(const std::string& placement) override;
    bool isInterstitialPlacementCapped(const std::string&) const override { return _mood == CAPPED; }

protected:
    void onDispose() override;

private:
    bool hasFilms() const { return _isStarted && _mood != GONE; }
    void play(const std::string& adUnit, void (SimulatedFilms::*ended)());
    void rewardedVideoEnded();
    void interstitialEnded();
    void reward(const Placement& placement, double delay);
    template<class... Parameters, class... Args> void tell(void (Listener::*what)(Parameters...), Args... args) {
        if (Listener* listener = _listener) (listener->*what)(args...);
    }
    Ref<VideoScreen> _screen;
    std::string _film;
    Placement _placement; // of the film that runs, or ran last
    WeakRef<Listener> _listener;
    Mood _mood = USUAL;
    double _delay = 0;
    bool _isStarted = false, _isInterstitialLoaded = false;
};
