/*
 * Takes an attempt to show an interstitial from the request to the closed ad. showInterstitials
 * remembers what the report needs, then show asks for a loaded ad, the rules in canShowAd and the
 * tracking permission, in this order. If no ad is loaded, the attempt rests until the extension
 * signals that one is ready, and then goes through show again. The extension's signals also drive
 * the music, the ad events and the loading of the next ad. Times of the last ad and last rewarded
 * video lie in persistent storage, so the pauses between ads outlast a restart.
 */
#include "game/money/ads/InterstitialsManager.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "client/timers/TimeUtils.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/login/AppTrackingTransparencyPopupManager.h"
#include "game/backend/records/INpcQuests.h"
#include "game/managers/GameManagers.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/hud/TopMenu.h"
#include "host/services/IVideoRewardsExtension.h"

using enum InterstitialResultState;

static constexpr const char *VIEWED = "interstitial_viewed2", *SHOWN = "interstitials_shown_timestamp",
                            *VIDEO_SHOWN = "rewarded_video_shown_timestamp";
static PersistentStorageService& settings() { return PersistentStorageService::instance(); }

InterstitialsManager::InterstitialsManager(Core* core, IVideoRewardsExtension* extension)
    : _core(core), _extension(extension), _startTime(AppTimer::getStamp()),
      _interstitialViewed(settings().getBool(VIEWED)),
      _isTracked(core->getDataManager()->getMainXml()["disable_interstitial_tracking"].toText() != "true") {
    listen(true);
}

// Adds or removes all handlers through the same list, so a signal added here is removed on
// disposal as well. A handler left behind could be called on a disposed manager.
void InterstitialsManager::listen(bool value) {
    auto set = [value](auto& signal, const auto& handler) {
        if (value) signal.add(handler);
        else signal.remove(handler);
    };
    set(_extension->onInterstitialAdReadySignal, bind(this, &InterstitialsManager::onInterstitialAdReady));
    set(_extension->onInterstitialAdOpenedSignal, bind(this, &InterstitialsManager::onInterstitialAdOpened));
    set(_extension->onInterstitialAdClickedSignal, bind(this, &InterstitialsManager::onInterstitialAdClicked));
    set(_extension->onInterstitialAdShowFailedSignal, bind(this, &InterstitialsManager::onInterstitialAdShowFailed));
    set(_extension->onInterstitialAdClosedSignal, bind(this, &InterstitialsManager::onInterstitialAdClosed));
}

void InterstitialsManager::onDispose() {
    // The extension is held weakly and may be gone before this manager; then there is nothing to
    // detach from.
    if (_extension) listen(false);
    Object::onDispose();
}

// May one be shown?

InterstitialResultState InterstitialsManager::canShowAd() const {
    // The first rule that refuses gives the reason for the report, so the order decides which one
    // is named when several apply. The checks of the extension and the Core must stay on top,
    // because the rules below use both.
    if (!INTERSTITIALS_ENABLED) return interstitials_disabled;
    if (!_extension) {
        MurroError::warning("InterstitialManager.canShowAd", "Extension is null!");
        return extension_not_initialized;
    }
    if (!_core || _core->isDisposed()) {
        MurroError::warning("InterstitialManager.canShowAd",
                            std::string("Core null or disposed. null: ") + (_core ? "false" : "true"));
        return game_restarting;
    }
    ConfigMobilesLoaderCSV& config = *_core->getLoadersManager()->getConfigMobileLoader();
    if (!INpcQuests::instance->isQuestFinished(REQUIRED_QUEST_ID)) return quest_req_not_met;
    if (_extension->isInterstitialPlacementCapped(PLACEMENT_NAME)) return placemenet_capped;
    if (_core->getDataManager()->getPaymentCount() >= 1) return player_is_payer;
    // The stamps are in milliseconds: after 179999 ms the whole division isn't needed, 179.999 is
    // still below 180 and refuses; from 180000 ms on this rule lets the ad pass.
    if ((AppTimer::getStamp() - _startTime) / 1000 < MIN_SECONDS_SINCE_START) return start_of_session;
    // A stored time of 0 means that there was none yet, and the pause is then skipped. With a last
    // ad at 1000 and a pause of 300 seconds, an attempt at 1100 is refused and one at 1300 is
    // allowed.
    int video = settings().getInt(VIDEO_SHOWN), last = settings().getInt(SHOWN);
    if (video >= 1 && ServerTime::now() - video < config.getInterstitialCooldownAfterVideo())
        return watched_video_reward;
    if (last >= 1 && ServerTime::now() - last < config.getInterstitialCooldown()) return watched_interstitial;
    return NONE;
}

bool InterstitialsManager::canShowRemoveAnnouncement() const {
    return INTERSTITIALS_ENABLED && _core && _core->getDataManager()->getPaymentCount() < 1 && _interstitialViewed;
}

void InterstitialsManager::preloadInterstitials() {
    // Loads nothing while an ad would be refused anyway.
    if (canShowAd() == NONE) loadInterstitials();
}

void InterstitialsManager::loadInterstitials() {
    if (!INTERSTITIALS_ENABLED) return;
    if (_extension) _extension->loadInterstitials();
    else MurroError::warning("InterstitialManager.loadInterstitials", "Extension is null!");
}

// One attempt

void InterstitialsManager::showInterstitials(const std::string& placement, int mineId) {
    // Kept as members because show may run again later from the ready signal, which carries
    // neither value.
    _placement = placement;
    _mineId = mineId;
    show();
}

void InterstitialsManager::show() {
    // Cleared on each run, so one wait leads to one further try; it is set again below if there is
    // still no ad.
    _waitingForReady = false;
    if (!_extension) {
        MurroError::warning("InterstitialShowCommand.showInterstitials", "Extension is null!");
        return track(extension_not_initialized);
    }
    // Comes before canShowAd, so a waiting attempt isn't reported yet. Once the ad is there, the
    // rules are checked anew, since the answer may have changed during the wait.
    if (!_extension->isInterstitialReady()) {
        _waitingForReady = true;
        return _extension->loadInterstitials();
    }
    if (InterstitialResultState refused = canShowAd(); refused != NONE) return track(refused);
    AppTrackingTransparencyPopupManager* permission =
        _core->getGameManagers() ? _core->getGameManagers()->getAppTrackingTransparencyPopupManager() : nullptr;
    if (!permission) {
        MurroError::warning("InterstitialShowCommand.ShowInterstitils", "already disposed");
        return track(game_restarting);
    }
    // True is reported as waiting for the permission. The ad itself is shown from the callback,
    // which reports the success, so such an attempt can send two reports.
    if (permission->displayPreInterstitial(bind(this, &InterstitialsManager::showAfterPermission)))
        track(waiting_for_att);
}

// Reports before the ad is requested, so success here means that the ad was let through, not that
// it was seen. The saved time starts the pause that canShowAd checks.
void InterstitialsManager::showAfterPermission() {
    track(NONE);
    _extension->showInterstitial(PLACEMENT_NAME);
    settings().setInt(SHOWN, ServerTime::now());
}

// The state's number picks the name, so the list must keep the order of the enum: player_is_payer
// is 6 and finds the seventh entry. A new state needs its name at the same place. NONE is sent as
// "success".
void InterstitialsManager::track(InterstitialResultState state) const {
    static constexpr const char* NAMES[] = {"success",
                                            "extension_not_initialized",
                                            "game_restarting",
                                            "interstitials_disabled",
                                            "quest_req_not_met",
                                            "placemenet_capped",
                                            "player_is_payer",
                                            "start_of_session",
                                            "watched_video_reward",
                                            "watched_interstitial",
                                            "waiting_for_ready",
                                            "waiting_for_att"};
    if (_isTracked) DWHEvents::sendInterstitialTrackingEvent(_placement, _mineId, state == NONE, NAMES[int(state)]);
}

// What the network tells

void InterstitialsManager::onInterstitialAdReady() {
    // Ads also become ready after a preload or after the previous one was closed. Without a
    // waiting attempt they must not pop up.
    if (_waitingForReady) show();
}

/// It has its own.
void InterstitialsManager::holdMusic(bool value) {
    SoundManager* sounds = _core ? _core->getSoundManager() : nullptr;
    // Acts only on a change, so each hold is matched by one release, even if an ad reports both a
    // failure and its closing. Without a sound manager the flag isn't touched.
    if (!sounds || std::exchange(_holdsMusic, value) == value) return;
    if (value) sounds->hold();
    else sounds->release();
}

void InterstitialsManager::onInterstitialAdOpened() {
    holdMusic(true);
    DWHEvents::sendEventInterstitialAd("start");
}
void InterstitialsManager::onInterstitialAdClicked() { DWHEvents::sendEventInterstitialAd("click"); }
void InterstitialsManager::onInterstitialAdShowFailed(const std::string&) {
    holdMusic(false); // it may have opened before
    DWHEvents::sendEventInterstitialAd("error");
}

/// The first one ever tells how to be rid of them.
void InterstitialsManager::onInterstitialAdClosed() {
    holdMusic(false);
    if (_core) _core->rest(); // a second tap on its cross isn't meant for what lies behind
    // The flag is read from storage in the constructor, so the announcement isn't repeated after a
    // restart. It is set even if there is no top menu to open it.
    if (!std::exchange(_interstitialViewed, true)) {
        settings().setBool(VIEWED, true);
        if (_core && _core->getTopMenu()) _core->getTopMenu()->openRemoveInterstitials();
    }
    DWHEvents::sendEventInterstitialAd("close");
    // Gets the next ad early. It doesn't show by itself, as _waitingForReady is false unless a new
    // attempt has begun to wait.
    _extension->loadInterstitials();
}
