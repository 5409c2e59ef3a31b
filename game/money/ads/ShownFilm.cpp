#include "game/money/ads/ShownFilm.h"
#include "client/log/DWHEvents.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "client/timers/TimeUtils.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/FilmLog.h"
#include "game/money/ads/OnlineCheckController.h"
#include "game/money/ads/RewardFilm.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "host/services/IVideoRewardsExtension.h"
#include <exception>

static constexpr int TIMEOUT_TIME = 60000; // milliseconds
static constexpr double SIMULATION = 3, CHECK_AFTER = 1, WORD_AFTER = 8, RETRY_AFTER = 5, USUAL_ANSWER = 4; // seconds

static void rememberShow() {
    PersistentStorageService::instance().setInt("rewarded_video_shown_timestamp", ServerTime::now());
}

ShownFilm::ShownFilm(IVideoRewardsExtension* network) : _network(network) { listen(true); }

void ShownFilm::listen(bool value) {
    using Film = ShownFilm;
    IVideoRewardsExtension& network = *_network;
    for (const auto& [signal, handler] :
         std::initializer_list<std::pair<IVideoRewardsExtension::Told*, void (Film::*)(const std::string&)>>{
             {&network.onVideoShowFailSignal, &Film::onVideoShowFail},
             {&network.onVideoAdCloseSignal, &Film::onVideoAdClose},
             {&network.onVideoAdCloseFailSignal, &Film::onVideoError},
             {&network.onVideoStartSignal, &Film::onVideoStart},
             {&network.onVideoStartFailSignal, &Film::onVideoError},
             {&network.onVideoEndSignal, &Film::onVideoEnd},
             {&network.onVideoRewardedSignal, &Film::onVideoRewarded},
             {&network.onVideoRewardedFailSignal, &Film::onVideoRewardedFail},
             {&network.onVideoClickedSignal, &Film::onVideoClicked},
             {&network.onVideoClickedFailSignal, &Film::onVideoError}}) {
        if (value) signal->add(bind(this, handler));
        else signal->remove(bind(this, handler));
    }
}

void ShownFilm::init(Core* core) {
    _core = core;
    _onlineCheckController = make<OnlineCheckController>(core->getDataManager());
}

void ShownFilm::dispose_protected() {
    clearTimeout();
    if (_onlineCheckController) _onlineCheckController->dispose();
    if (_network) listen(false);
    _core = nullptr;
    AbstractGameObject::dispose_protected();
}

bool ShownFilm::paysWithoutVideo() const {
    return _core && _core->getLoadersManager()->getConfigMobileLoader()->isVideoRewardUnavailabilitySuccess();
}

// Showing one

bool ShownFilm::show(const std::string& placement, const Dynamic& trackingData) {
    _placement = placement;
    _trackingData = trackingData;
    if (!trackingData.isObject()) FilmLog::add("showVideo - Missing tracking data for " + placement, true);
    setScreen(EMPTY);
    _wasWhole = false;
    ++_attempt;
    _offline = false;
    _check.stop();
    if (VideoRewardsManager::SIMULATE) {
        GTween::delay(SIMULATION, bind(this, &ShownFilm::simulateVideoReadyToReward));
        rememberShow();
    } else {
        if (!_core || !_network->isInitialized()) {
            FilmLog::add("showVideo - was init not completed, skipping.");
            setResult(FAILED); // the last one's success isn't this one's
            return false;
        }
        clearTimeout();
        setResult(IN_PROGRESS); // a network may refuse before it returns
        if (startVideo(false)) return true;
        setResult(FAILED);
        return false;
    }
    setResult(IN_PROGRESS);
    return true;
}

bool ShownFilm::startVideo(bool successWithoutDelay) {
    if (isDisposed()) return false;
    if (_network->isVideoAvailable()) {
        try {
            startTimeout();
            _startVideoTimestamp = TimeUtils::getNowTime();
            _network->showVideo(_placement);
            rememberShow();
            return true;
        } catch (const std::exception& error) {
            _startVideoTimestamp = 0;
            handleVideoFailWithUnavailabilityFallback();
            FilmLog::add(std::string("startVideo error=") + error.what(), true);
            return false;
        }
    }
    if (!paysWithoutVideo()) return false;
    if (!_onlineCheckController->isOnline()) startWhenOnline();
    else if (successWithoutDelay) forceVideoReward();
    else GTween::delay(RETRY_AFTER, bind(this, &ShownFilm::startVideoWithSuccessFallback));
    return true;
}

/// To be certain that there is no network takes half a minute. Nobody waits that long: without an answer in the usual
/// time the attempt ends, and a late one is for nobody.
void ShownFilm::startWhenOnline() {
    auto unlessOver = [this, attempt = _attempt](void (ShownFilm::*next)()) {
        return bind(this, [this, attempt, next] {
            if (!isInProgress() || attempt != _attempt) return;
            ++_attempt; // whoever comes first decides: a film may play when the time is up
            (this->*next)();
        });
    };
    GTween::delay(USUAL_ANSWER, unlessOver(&ShownFilm::failOffline));
    _onlineCheckController->checkOnlineStatus(unlessOver(&ShownFilm::startVideoRegularly),
                                              unlessOver(&ShownFilm::failOffline));
}

void ShownFilm::failOffline() {
    if (_onlineCheckController->isOnline()) return startVideoRegularly();
    _offline = true;
    handleVideoFail();
}

/// The player did what he could, and there is no video for him.
void ShownFilm::forceVideoReward() {
    FilmLog::add("forceVideoReward ", true);
    if (_network->isVideoAvailable()) return startVideoWithSuccessFallback();
    onForcedSuccess.dispatch();
    simulateVideoReadyToReward();
}

void ShownFilm::simulateVideoReadyToReward() {
    MurroError::info("VideoRewardsManager.simulateVideoReadyToReward", "Video rewarded!");
    handleVideoSuccess();
}

int ShownFilm::getAutoSuccessSeconds() const {
    return _core ? _core->getLoadersManager()->getConfigMobileLoader()->getVideoRewardAutoSuccess() : 0;
}

// How it ended

/// The film has its own music.
void ShownFilm::setScreen(Screen value) {
    Screen before = std::exchange(_screen, value);
    SoundManager* sounds = _core ? _core->getSoundManager() : nullptr;
    if (!sounds || (before == PLAYING) == (value == PLAYING)) return;
    if (value == PLAYING) sounds->hold();
    else sounds->release();
}

void ShownFilm::setResult(Result value) {
    if (std::exchange(_result, value) != value) onResult.dispatch();
}

void ShownFilm::startTimeout() {
    int seconds = getAutoSuccessSeconds();
    clearTimeout();
    _timeoutID =
        TimeUtils::setTimeout(bind(this, &ShownFilm::handleTimeout), seconds > 0 ? seconds * 1000 : TIMEOUT_TIME);
}

void ShownFilm::clearTimeout() {
    if (_timeoutID >= 0) TimeUtils::clearTimeout(_timeoutID);
    _timeoutID = -1;
}

void ShownFilm::sendTracking(const char* action) {
    if (_trackingData.isObject()) DWHEvents::sendEventVideoAd(action, _trackingData);
}

void ShownFilm::onVideoShowFail(const std::string& data) {
    FilmLog::add("onVideoShowFail - Show failed: " + data);
    handleVideoFailWithUnavailabilityFallback();
}

void ShownFilm::onVideoAdClose(const std::string& data) {
    setScreen(wasOpened() ? CLOSED : SILENT);
    if (!_wasWhole) RewardFilm::wasLeft();
    MurroError::info("VideoRewardsManager.onVideoAdClose", "Video closed. " + data);
    sendTracking("close");
    _core->rest(); // a second tap on its cross isn't meant for what lies behind
    checkStateWithDelay();
}

void ShownFilm::onVideoStart(const std::string& data) {
    if (_screen == SILENT && isInProgress()) startTimeout(); // it was late
    setScreen(PLAYING);
    MurroError::info("VideoRewardsManager.onVideoStart", "Video started. " + data);
    sendTracking("start");
}

void ShownFilm::onVideoEnd(const std::string& data) {
    _wasWhole = true;
    MurroError::info("VideoRewardsManager.onRewardedVideoAdEnded", "Video ended. " + data);
}

void ShownFilm::onVideoError(const std::string&) {
    if (_screen == PLAYING) setScreen(CLOSED);
    sendTracking("error");
}

void ShownFilm::onVideoRewarded(const std::string& data) {
    if (!_core || RewardFilm::wasSeen(*_core, _network->rewardedPlacement)) succeed();
    MurroError::info("VideoRewardsManager.onRewardedVideoAdRewarded", "Video ready to reward! " + data);
}

void ShownFilm::onAppActivate() {
    _appActive = true;
    if (_screen == CLOSED || _screen == SILENT) checkStateWithDelay();
}

void ShownFilm::handleTimeout() {
    clearTimeout();
    setScreen(wasOpened() ? CLOSED : SILENT);
    checkStateWithDelay();
}

/// A reward may still be on its way. Who has seen the whole film shall not be offered another one for the same, or gems,
/// a moment before it comes.
void ShownFilm::checkStateWithDelay() {
    if (_appActive && isInProgress())
        _check = GTween::delay(_wasWhole ? WORD_AFTER : CHECK_AFTER, bind(this, &ShownFilm::checkStateAfterClose));
}

void ShownFilm::checkStateAfterClose() {
    if (!_appActive || !isInProgress()) return;
    double watched = TimeUtils::getNowTime() - std::exchange(_startVideoTimestamp, 0),
           enough = getAutoSuccessSeconds() * 1000.0;
    if (enough > 0 && watched >= enough) return handleVideoSuccess();
    FilmLog::add("checkStateAfterClose - Setting as failed after timeout or close event", true);
    handleVideoFail();
}

void ShownFilm::handleVideoSuccess() {
    if (_core) RewardFilm::countAsSeen(*_core);
    succeed();
}

void ShownFilm::succeed() {
    clearTimeout();
    setResult(DONE);
}

void ShownFilm::handleVideoFail() {
    if (_result == DONE) return FilmLog::add("handleVideoFail - Cancelled because already finished!", true);
    clearTimeout();
    setResult(FAILED);
    sendTracking("error");
}

void ShownFilm::handleVideoFailWithUnavailabilityFallback() {
    bool pays = paysWithoutVideo();
    MurroError::warning(Logstash::VIDEO_SHOW_PROBLEM_WARNING,
                        std::string("handleVideoFailWithUnavailabilityFallback - set to ") +
                            (pays ? "success " : "failed "));
    if (!pays) return handleVideoFail();
    handleVideoSuccess();
    onForcedSuccess.dispatch();
}
