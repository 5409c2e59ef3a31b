#pragma once
#include "base/Object.h"
#include <string>

class Core;
class IVideoRewardsExtension;

/// Why there is no advertising now. Reports carry the names.
enum class InterstitialResultState {
    NONE,
    extension_not_initialized,
    game_restarting,
    interstitials_disabled,
    quest_req_not_met,
    placemenet_capped,
    player_is_payer,
    start_of_session,
    watched_video_reward,
    watched_interstitial,
    waiting_for_ready,
    waiting_for_att
};

/// Shows a page of advertising between two screens: not to those who have paid, not to beginners, and not too often.
/// An attempt without a loaded ad waits for one, until the next attempt takes its place.
class InterstitialsManager : public Object {
public:
    static inline bool INTERSTITIALS_ENABLED = false; // for a group of players
    static constexpr const char* PLACEMENT_NAME = "int_exit_mine";
    static constexpr int REQUIRED_QUEST_ID = 2227, MIN_SECONDS_SINCE_START = 180;

    InterstitialsManager(Core* core, IVideoRewardsExtension* extension);
    InterstitialResultState canShowAd() const; // NONE: it may
    void preloadInterstitials();
    void loadInterstitials();
    void showInterstitials(const std::string& placement, int mineId); // both are for the report only
    bool canShowRemoveAnnouncement() const; // he knows them, and could be rid of them by a purchase

protected:
    void onDispose() override;

private:
    void listen(bool value);
    void show();
    void showAfterPermission();
    void track(InterstitialResultState state) const;
    void holdMusic(bool value);
    void onInterstitialAdReady();
    void onInterstitialAdOpened();
    void onInterstitialAdClicked();
    void onInterstitialAdShowFailed(const std::string&);
    void onInterstitialAdClosed();
    WeakRef<Core> _core;
    WeakRef<IVideoRewardsExtension> _extension;
    std::string _placement; // of the latest attempt
    int _mineId = 0;
    double _startTime = 0; // milliseconds: a process may live for months
    bool _waitingForReady = false, _interstitialViewed = false, _isTracked = true;
    bool _holdsMusic = false;
};
