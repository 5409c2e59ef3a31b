/*
 * Plays one film from the program's assets as rewarded video and as interstitial, and reports each
 * stage through signals. Nothing is available until `initService` has found the file. Both kinds
 * share the screen and the placement, so one can't start while the other runs.
 */
#include "host/ads/FilmAds.h"
#include "client/timers/TimeUtils.h"
#include "engine/files/GFileSystem.h"
#include "host/video/VideoScreen.h"
#include <filesystem>

FilmAds::FilmAds() : _screen(make<VideoScreen>()), _film(GFileSystem::applicationDirectory + "/assets/advert.mp4") {}

void FilmAds::initService(const std::string&, const std::string&) {
    _initialized = std::filesystem::exists(_film);
    if (_initialized) videoAvailabilityChangeSignal.dispatch();
}

void FilmAds::disposeService() {
    _screen->stop(false);
    _initialized = _interstitialLoaded = false;
}

bool FilmAds::isShowing() const { return _screen->isPlaying(); }
bool FilmAds::isVideoAvailable() const { return _initialized && hasFilms && !_screen->isPlaying(); }

void FilmAds::showVideo(const std::string& placementName) {
    if (!isVideoAvailable()) return onVideoShowFailSignal.dispatch("there is no film");
    _placement = placementName;
    _screen->play(_film, true, 0, bind(this, &FilmAds::videoEnded));
    onVideoShowSignal.dispatch(placementName);
    onVideoStartSignal.dispatch(placementName);
}

void FilmAds::videoEnded() {
    // Closing early skips the reward, but the close signal comes either way and after the reward.
    if (_screen->wasSeenToItsEnd()) reward();
    onVideoAdCloseSignal.dispatch(_placement);
}

void FilmAds::reward() {
    onVideoEndSignal.dispatch(_placement);
    onVideoRewardedSignal.dispatch(_placement);
}

void FilmAds::loadInterstitials() {
    _interstitialLoaded = true;
    // Told one frame later, so a caller may still add its listener after this call.
    TimeUtils::onNextFrame(bind(this, [this] { onInterstitialAdReadySignal.dispatch(); }));
}

void FilmAds::showInterstitial(const std::string& placementName) {
    // A refused call keeps what was loaded, so a later one can succeed without loading again.
    if (!isInterstitialReady()) return onInterstitialAdShowFailedSignal.dispatch("there is no film");
    // Each loading is good for one showing.
    _interstitialLoaded = false;
    _placement = placementName;
    _screen->play(_film, true, 0, bind(this, &FilmAds::interstitialEnded));
    onInterstitialAdOpenedSignal.dispatch();
    onInterstitialAdShowSucceededSignal.dispatch();
}

void FilmAds::interstitialEnded() { onInterstitialAdClosedSignal.dispatch(); }

void FilmAds::onDispose() {
    // The screen goes first, while the base class is still intact.
    _screen->dispose();
    IVideoRewardsExtension::onDispose();
}
