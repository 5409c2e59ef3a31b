#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include "client/signals/EventSignal.h"
#include "engine/tween/RunningTween.h"
#include <string>

class Core;
class IVideoRewardsExtension;
class OnlineCheckController;

/// The film that runs, or ran last. Two things are known of it: what is on the screen, which the network tells, and what
/// has come of it for the player. A reward may come before the film closes, after it, or never.
class ShownFilm : public AbstractGameObject {
public:
    explicit ShownFilm(IVideoRewardsExtension* network);
    void init(Core* core);

    bool show(const std::string& placement, const Dynamic& trackingData); // false: there is none
    void onAppActivate();
    void onAppDeactivate() { _appActive = false; }

    bool isInProgress() const { return _result == IN_PROGRESS; }
    bool isReadyToReward() const { return _result == DONE; }
    bool isWordAwaited() const { return isInProgress() && _screen == CLOSED; } // was it seen?
    bool wasOpened() const { return _screen == PLAYING || _screen == CLOSED; } // else there was nothing to see
    bool failedOffline() const { return _result == FAILED && _offline; }
    bool paysWithoutVideo() const;

    event::Signal0 onResult;
    event::Signal0 onForcedSuccess; // paid, though there was no film

protected:
    void dispose_protected() override;

private:
    enum Screen { EMPTY, PLAYING, CLOSED, SILENT }; // the last: nothing has come, and nothing will
    enum Result { NONE, IN_PROGRESS, DONE, FAILED };
    void setScreen(Screen value);
    void setResult(Result value);
    void listen(bool value);

    bool startVideo(bool successWithoutDelay);
    void startVideoRegularly() { startVideo(false); }
    void startVideoWithSuccessFallback() { startVideo(true); }
    void startWhenOnline();
    void failOffline();
    void forceVideoReward();
    void simulateVideoReadyToReward();
    int getAutoSuccessSeconds() const;

    void handleTimeout();
    void checkStateWithDelay();
    void checkStateAfterClose();
    void handleVideoFail();
    void handleVideoSuccess(); // without a word of the network
    void succeed();
    void handleVideoFailWithUnavailabilityFallback();
    void startTimeout();
    void clearTimeout();
    void sendTracking(const char* action);

    // What the network tells
    void onVideoShowFail(const std::string& data);
    void onVideoAdClose(const std::string& data);
    void onVideoStart(const std::string& data);
    void onVideoEnd(const std::string& data);
    void onVideoRewarded(const std::string& data);
    void onVideoRewardedFail(const std::string&) { handleVideoFailWithUnavailabilityFallback(); }
    void onVideoClicked(const std::string&) { sendTracking("click"); }
    void onVideoError(const std::string&);

    WeakRef<Core> _core; // null until the game stands
    WeakRef<IVideoRewardsExtension> _network;
    Ref<OnlineCheckController> _onlineCheckController;
    Screen _screen = EMPTY;
    Result _result = NONE;
    bool _appActive = true, _offline = false, _wasWhole = false;
    int _attempt = 0; // counts the taps on "Watch"
    std::string _placement;
    Dynamic _trackingData;
    int _timeoutID = -1;
    RunningTween _check; // whether a reward is still on its way
    double _startVideoTimestamp = 0; // milliseconds; 0: none
};
