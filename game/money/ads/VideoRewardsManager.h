#pragma once
#include "client/signals/BaseSignal.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/IVideoRewardsManager.h"
#include "game/money/ads/FilmLog.h"
#include "game/money/ads/ShownFilm.h"
#include "game/money/ads/VideoLimits.h"
#include "game/money/ads/VideoRewardIds.h"
#include "game/player/unlocks/CampGuest.h"

class Core;
class IVideoRewardsExtension;
class InterstitialsManager;
class VideoAdsLoaderCSV;

/// Rewarded videos: whether one may be offered somewhere, how it ended, and the numbers under which the server pays for
/// it. A feature shows one with `RewardFilm`.
///
/// Three parts do the work: `VideoLimits` counts, `VideoRewardIds` keeps the numbers, `ShownFilm` is the one that runs.
class VideoRewardsManager : public BackendManagerInstance, public IVideoRewardsManager, public CampGuest {
public:
    // there is no network of videos here: each "plays" for a moment
    static inline bool SIMULATE = false;
    static VideoRewardsManager* of(const Core* core); // null while the game starts

    VideoRewardsManager();
    void init(IBackendCore* core) override;
    void startIronSource(); // the network, once the game stands
    void onAppActivate() override { _film->onAppActivate(); }
    void onAppDeactivate() override { _film->onAppDeactivate(); }

    // May one be offered?
    bool canShowVideo(const std::string& placement, bool track = false);
    bool isVideoAvailable() const;
    bool isVideoPossibleForPlacement(const std::string& placement);
    bool isLimitReachedForPlacement(const std::string& placement) const { return _limits.isReached(placement); }
    int getCurrentVideoLimitForPlacement(const std::string& placement) const { return _limits.getCount(placement); }
    int getRemainingTimeToDailyReset(const std::string& placement) const {
        return _limits.getSecondsToReset(placement);
    }
    int getRemainingCooldownSeconds(const std::string& placement);
    bool isSimulate() const { return SIMULATE; }
    bool isIronSourceInitialized() const;

    // Counting
    void parseVideoAdLimit(const Dynamic& taskResult) override { _limits.read(taskResult); }
    void increasePlacementLimit(const std::string& placement) { _limits.add(placement); }
    int getCurrentStackCounterForPlacement(const std::string& placement) const { // towards a bonus
        return _limits.getStackCounter(placement);
    }
    void increaseStackCounterForPlacement(const std::string& placement, int change) {
        _limits.addToStackCounter(placement, change);
    }
    int getNumberOfUnconfirmedRewardsAfterX(const std::string& placement) const {
        return _limits.getBonuses(placement);
    }
    event::Signal0& getVideoAdLimitChangedSignal() { return _limits.onChanged; }
    event::Signal0& getStackCounterChangedSignal() { return _limits.onStackCounterChanged; }

    // Numbers of rewards. The newest is kept until its video has been paid.
    std::optional<VideoRewardGeneratedId>
    generateVideoRewardID(const std::string& placement, const std::string& seed = "", bool force = false) override;
    std::optional<VideoRewardGeneratedId> getLastGeneratedVideoRewardID(const std::string& placement);
    /// The one made for a certain thing, such as "_Q34_" for a quest.
    std::optional<VideoRewardGeneratedId> findGeneratedVideoRewardID(const std::string& placement,
                                                                     const std::string& part) const {
        return _ids.find(placement, part);
    }
    bool removeLastGeneratedVideoRewardID(const std::string& placement);
    bool consumeVideoRewardID(const std::string& placement, const std::optional<VideoRewardGeneratedId>& id);
    bool consumeLastGeneratedVideoRewardID(const std::string& placement); // and counts the video

    // Showing
    bool showVideo(const std::string& placement, const Dynamic& trackingData) override;
    bool isLastShownVideoReadyToReward() const { return _film->isReadyToReward(); }
    bool isWordAwaited() const { return _film->isWordAwaited(); } // a film is closed, and may pay at any moment
    bool wasLastVideoOpened() const { return _film->wasOpened(); } // else there was nothing to see
    bool failedLastVideoOffline() const { return _film->failedOffline(); }
    bool isLastShownVideoInProgress() const { return _film->isInProgress(); }
    event::Signal0& getVideoStateChangeSignal() override { return _film->onResult; }
    Signal0& getVideoAvailabilityChangeSignal();

    // Advertising between screens
    void preloadInterstitials();
    void showInterstitials(const std::string& placement, int mineId);
    bool canShowInterstitialsRemoveAnnouncement() const;
    static bool seesInterstitials(const Core* core); // who has bought something sees none

    void addDebugLog(const std::string& message, bool warning = false) override;
    static std::string getDebugLog() { return FilmLog::getText(); } // the last lines, the newest first

    // What the camp asks
    LuckyCards getLuckyCards() override;

protected:
    void dispose_protected() override;

private:
    void offerLuckyCards();

    WeakRef<Core> _core;
    WeakRef<IVideoRewardsExtension> _extension;
    WeakRef<VideoAdsLoaderCSV> _videoRewardsLoader;
    Ref<InterstitialsManager> _interstitialsManager;
    VideoLimits _limits;
    VideoRewardIds _ids;
    Ref<ShownFilm> _film;
    bool _was_init = false;
};
