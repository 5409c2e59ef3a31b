#pragma once
#include "client/signals/BaseSignal.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/IVideoRewardsManager.h"
#include "game/player/unlocks/CampGuest.h"
#include <deque>
#include <map>
#include <vector>

class Core;
class GTweenStep;
class IVideoRewardsExtension;
class InterstitialsManager;
class OnlineCheckController;
class VideoAdsLoaderCSV;

/// Rewarded videos: whether one may be offered somewhere, how it ended, and the numbers under which the server pays for
/// it. A feature shows one with a `ShowVideoCommand` and asks here afterwards:
///
///     VideoRewardsManager* videos = VideoRewardsManager::of(core);
///     if (videos && videos->canShowVideo(VideoRewardsConstants::PLACEMENT_NO_ENERGY)) ..
///
/// The server counts the videos of a day; until it has told, this counts along.
class VideoRewardsManager : public BackendManagerInstance, public IVideoRewardsManager, public CampGuest {
public:
    // there is no network of videos here: each "plays" for a moment
    static inline bool SIMULATE = false;
    static VideoRewardsManager* of(const Core* core); // null while the game starts

    VideoRewardsManager();
    void init(IBackendCore* core) override;
    void startIronSource(); // the network, once the game stands
    void onAppActivate() override;
    void onAppDeactivate() override { _appActive = false; }

    // May one be offered?
    bool canShowVideo(const std::string& placement, bool track = false);
    bool isVideoAvailable() const;
    bool isVideoPossibleForPlacement(const std::string& placement);
    bool isLimitReachedForPlacement(const std::string& placement);
    int getCurrentVideoLimitForPlacement(const std::string& placement); // counted today
    int getRemainingTimeToDailyReset(const std::string& placement); // seconds
    int getRemainingCooldownSeconds(const std::string& placement);
    bool isSimulate() const { return SIMULATE; }
    bool isIronSourceInitialized() const;

    // Counting
    void parseVideoAdLimit(const Dynamic& taskResult) override;
    void increasePlacementLimit(const std::string& placement);
    int getCurrentStackCounterForPlacement(const std::string& placement) const; // towards what is paid after so many
    void increaseStackCounterForPlacement(const std::string& placement, int change);
    int getNumberOfUnconfirmedRewardsAfterX(const std::string& placement);
    event::Signal0& getVideoAdLimitChangedSignal() { return _videoAdLimitChangeSignal; }
    event::Signal0& getStackCounterChangedSignal() { return _stackCounterChangeSignal; }

    // Numbers of rewards. The newest is kept until its video has been paid.
    std::optional<VideoRewardGeneratedId>
    generateVideoRewardID(const std::string& placement, const std::string& seed = "", bool force = false) override;
    std::optional<VideoRewardGeneratedId> getLastGeneratedVideoRewardID(const std::string& placement);
    /// The one made for a certain thing, such as "_Q34_" for a quest.
    std::optional<VideoRewardGeneratedId> findGeneratedVideoRewardID(const std::string& placement,
                                                                     const std::string& part);
    bool removeLastGeneratedVideoRewardID(const std::string& placement);
    bool consumeVideoRewardID(const std::string& placement, const std::optional<VideoRewardGeneratedId>& id);
    bool consumeLastGeneratedVideoRewardID(const std::string& placement); // and counts the video

    // Showing
    bool showVideo(const std::string& placement, const Dynamic& trackingData) override;
    bool isLastShownVideoReadyToReward() const { return _lastVideoState == DONE; }
    bool wasLastVideoOpened() const { return _wasOpened; } // else there was nothing to see
    bool isLastShownVideoInProgress() const { return _lastVideoState == IN_PROGRESS; }
    bool isLastShownVideoFailed() const { return _lastVideoState == FAILED; }
    event::Signal0& getVideoStateChangeSignal() override { return _videoStateChangeSignal; }
    Signal0& getVideoAvailabilityChangeSignal();
    // paid, though there was no video
    event::Signal0& getVideoForcedSuccessSignal() { return _videoForcedSuccessSignal; }

    // Advertising between screens
    void preloadInterstitials();
    void showInterstitials(const std::string& placement, int mineId);
    bool canShowInterstitialsRemoveAnnouncement() const;

    void addDebugLog(const std::string& message, bool warning = false) override;
    static std::string getDebugLog(); // the last lines, the newest first

    // What the camp asks
    LuckyCards getLuckyCards() override;

protected:
    void dispose_protected() override;

private:
    enum State { NONE = 1, FAILED = 2, IN_PROGRESS = 3, DONE = 4 };
    void listen(bool value);
    void offerLuckyCards();
    bool startVideo(bool successWithoutDelay);
    void startVideoRegularly() { startVideo(false); }
    void startVideoWithSuccessFallback() { startVideo(true); }
    void forceVideoReward();
    void setLastVideoState(State value);
    void handleTimeout();
    void checkStateWithDelay();
    void checkStateAfterClose();
    void handleVideoFail();
    void handleVideoSuccess();
    void handleVideoFailWithUnavailabilityFallback();
    void simulateVideoReadyToReward();
    void clearTimeout();
    void sendTracking(const char* action);
    int getAutoSuccessSeconds() const;
    bool paysWithoutVideo() const;

    // What the network tells
    void onVideoShowFail(const std::string& data);
    void onVideoAdClose(const std::string& data);
    void onVideoStart(const std::string& data);
    void holdMusic(bool value);
    void onVideoRewarded(const std::string& data);
    void onVideoClicked(const std::string&) { sendTracking("click"); }
    void onVideoError(const std::string&) {
        holdMusic(false);
        sendTracking("error");
    }
    void onVideoRewardedFail(const std::string&) { handleVideoFailWithUnavailabilityFallback(); }

    struct Placement {
        int count = 0, watchedAt = 0, stackCounter = 0; // of this day, since when, towards a bonus
        std::vector<VideoRewardGeneratedId> ids;
        bool hasIds = false;
    };
    WeakRef<Core> _core;
    WeakRef<IVideoRewardsExtension> _extension;
    WeakRef<VideoAdsLoaderCSV> _videoRewardsLoader;
    Ref<OnlineCheckController> _onlineCheckController;
    Ref<InterstitialsManager> _interstitialsManager;
    std::map<std::string, Placement> _placements;
    State _lastVideoState = NONE;
    event::Signal0 _videoStateChangeSignal, _videoAdLimitChangeSignal, _stackCounterChangeSignal,
        _videoForcedSuccessSignal;
    bool _was_init = false, _timeoutOccurred = false, _lastVideoClosed = false, _wasOpened = false, _appActive = true;
    bool _holdsMusic = false; // a film plays
    int _timeoutID = -1;
    WeakRef<GTweenStep> _check; // whether a reward is still on its way
    Dynamic _trackingData;
    double _startVideoTimestamp = 0; // milliseconds; 0: none
    std::string _videoPlacementToShow;
};
