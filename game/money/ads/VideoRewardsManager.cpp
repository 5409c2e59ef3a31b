#include "game/money/ads/VideoRewardsManager.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/SystemUtil.h"
#include "client/log/DWHEvents.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "client/timers/TimeUtils.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/backend/records/INpcQuests.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/InterstitialsManager.h"
#include "game/money/ads/OnlineCheckController.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/screens/PopupManager.h"
#include "host/services/IVideoRewardsExtension.h"
#include "host/services/StaticNativeExtension.h"
#include <algorithm>
#include <cmath>
#include <exception>

static const Register<VideoRewardsManager> registered("VideoRewardsManager");

namespace {

constexpr int TIMEOUT_TIME = 60000, DAY = 86400;           // milliseconds; seconds
constexpr double SIMULATION = 3, CHECK_AFTER = 1, RETRY_AFTER = 5, USUAL_ANSWER = 2;         // seconds
constexpr size_t MAX_DEBUG_LOG_LENGTH = 25, MAX_MESSAGE = 140;

std::deque<std::string>& debugLogs() {
    static auto* lines = new std::deque<std::string>;
    return *lines;
}

int now() { return roundHalfUp(ServerTime::getTimestamp()); }

} // namespace

VideoRewardsManager* VideoRewardsManager::of(const Core* core) {
    BackendManagers* managers = core && !core->isDisposed() ? core->getBackendManagers() : nullptr;
    return managers ? dynamic_cast<VideoRewardsManager*>(managers->getVideoRewardsManager()) : nullptr;
}

// Life

VideoRewardsManager::VideoRewardsManager() : _extension(StaticNativeExtension::instance().videoRewardsExtension()) {
    if (_extension->isDummy()) SIMULATE = true;
    listen(true);
}

void VideoRewardsManager::listen(bool value) {
    using Videos = VideoRewardsManager;
    IVideoRewardsExtension& network = *_extension;
    for (const auto& [signal, handler] :
         std::initializer_list<std::pair<IVideoRewardsExtension::Told*, void (Videos::*)(const std::string&)>>{
             {&network.onVideoShowFailSignal, &Videos::onVideoShowFail},
             {&network.onVideoAdCloseSignal, &Videos::onVideoAdClose},
             {&network.onVideoAdCloseFailSignal, &Videos::onVideoError},
             {&network.onVideoStartSignal, &Videos::onVideoStart},
             {&network.onVideoStartFailSignal, &Videos::onVideoError},
             {&network.onVideoRewardedSignal, &Videos::onVideoRewarded},
             {&network.onVideoRewardedFailSignal, &Videos::onVideoRewardedFail},
             {&network.onVideoClickedSignal, &Videos::onVideoClicked},
             {&network.onVideoClickedFailSignal, &Videos::onVideoError}})
        value ? (void)signal->add(bind(this, handler)) : (void)signal->remove(bind(this, handler));
}

void VideoRewardsManager::init(IBackendCore* core) {
    _core = dynamic_cast<Core*>(core);
    if (!_core || std::exchange(_was_init, true)) return;
    _videoRewardsLoader = _core->getLoadersManager()->getVideoRewardsLoader();
    _onlineCheckController = make<OnlineCheckController>(_core->getDataManager());
    _interstitialsManager = make<InterstitialsManager>(_core.get(), _extension.get());
    Dynamic limits = _core->getDataManager()->getInitialAdVideoLimits()["item"];
    if (limits.isArray())
        for (const Dynamic& limit : limits.items()) parseVideoAdLimit(limit);
    else parseVideoAdLimit(limits);
    _videoForcedSuccessSignal.add(bind(_core->getPopupManager(), &PopupManager::showVideoForcedSuccessPopup));
    offerLuckyCards();
}

/// The wheel in the camp waits for a film.
void VideoRewardsManager::offerLuckyCards() {
    joinCamp();
    auto changed = bind(this, [] { CampGuest::onChanged.dispatch(); });
    for (event::Signal0* signal : {&_videoAdLimitChangeSignal, &_stackCounterChangeSignal}) signal->add(changed);
    _extension->videoAvailabilityChangeSignal.add(changed);
}

CampGuest::LuckyCards VideoRewardsManager::getLuckyCards() {
    static const std::string CARDS = VideoRewardsConstants::PLACEMENT_LUCKY_CARDS;
    LuckyCards answer;
    answer.running = _videoRewardsLoader->getRunningVideoAdDefByType(CARDS);
    answer.canShow = canShowVideo(CARDS);
    answer.limitReached = isLimitReachedForPlacement(CARDS);
    answer.isReady = isVideoAvailable();
    answer.cooldown = answer.running ? getRemainingCooldownSeconds(CARDS) : 0;
    answer.untilReset = getRemainingTimeToDailyReset(CARDS);
    answer.bonuses = getNumberOfUnconfirmedRewardsAfterX(CARDS);
    return answer;
}

void VideoRewardsManager::startIronSource() {
    if (!_was_init) return;
    std::string segment = _core->getDataManager()->getAdsSegmentName();
    MurroError::info("VideoRewardsManager - startIronSource() segmenName: " + segment);
    _extension->initService(Session::getUid(), segment);
}

void VideoRewardsManager::dispose_protected() {
    for (event::Signal0* signal :
         {&_videoStateChangeSignal, &_videoAdLimitChangeSignal, &_stackCounterChangeSignal, &_videoForcedSuccessSignal})
        signal->dispose();
    clearTimeout();
    if (_onlineCheckController) _onlineCheckController->dispose();
    if (_interstitialsManager) _interstitialsManager->dispose();
    if (_extension) {
        _extension->disposeService();
        listen(false);
    }
    _was_init = false;
    BackendManagerInstance::dispose_protected();
}

void VideoRewardsManager::addDebugLog(const std::string& message, bool warning) {
    if (warning) MurroError::warning(Logstash::VIDEO_PROBLEM_WARNING, message, false, std::nullopt, true);
    if (!SystemUtil::instance().isWeakDevice()) {
        debugLogs().push_front(Logstash::getSessionTime() + " " +
                               (message.size() > MAX_MESSAGE ? message.substr(0, MAX_MESSAGE - 3) + "..." : message));
        if (debugLogs().size() > MAX_DEBUG_LOG_LENGTH) debugLogs().pop_back();
    }
}

std::string VideoRewardsManager::getDebugLog() {
    return debugLogs().empty() ? "empty" : join({debugLogs().begin(), debugLogs().end()}, "\n");
}

// Advertising between screens

void VideoRewardsManager::preloadInterstitials() {
    if (_interstitialsManager) _interstitialsManager->preloadInterstitials();
}

void VideoRewardsManager::showInterstitials(const std::string& placement, int mineId) {
    if (_interstitialsManager) _interstitialsManager->showInterstitials(placement, mineId);
}

bool VideoRewardsManager::canShowInterstitialsRemoveAnnouncement() const {
    return _interstitialsManager && _interstitialsManager->canShowRemoveAnnouncement();
}

// May one be offered?

bool VideoRewardsManager::canShowVideo(const std::string& placement, bool track) {
    auto refuse = [&](const std::string& reason) {
        if (track) addDebugLog("canShowVideo fail: " + reason);
        return false;
    };
    if (!_was_init) return refuse("_was_init false");
    if (_core->getLoadersManager()->getConfigMobileLoader()->getVideoReward() == 0)
        return refuse("_mobileConfigLoader.getVideoReward() == 0");
    if (!isVideoAvailable()) return refuse("_isVideoAvailable() false");
    if (!isVideoPossibleForPlacement(placement)) return false;
    int cooldown = getRemainingCooldownSeconds(placement);
    return cooldown < 1 || refuse("_getRemainingCooldownSeconds " + formatNumber(cooldown));
}

bool VideoRewardsManager::isIronSourceInitialized() const { return _extension && _extension->isInitialized(); }
bool VideoRewardsManager::paysWithoutVideo() const {
    return _was_init && _core->getLoadersManager()->getConfigMobileLoader()->isVideoRewardUnavailabilitySuccess();
}
bool VideoRewardsManager::isVideoAvailable() const {
    return SIMULATE ||
           (_extension && (paysWithoutVideo() ? _extension->isInitialized() : _extension->isVideoAvailable()));
}
Signal0& VideoRewardsManager::getVideoAvailabilityChangeSignal() { return _extension->videoAvailabilityChangeSignal; }

bool VideoRewardsManager::isVideoPossibleForPlacement(const std::string& placement) {
    auto refuse = [&](const std::string& reason) {
        addDebugLog("isVideoPossibleForPlacement - " + reason);
        return false;
    };
    if (!SIMULATE && _extension->isRewardedVideoPlacementCapped(placement))
        return refuse("Capped by IronSource cap for placement " + placement);
    const VideoAdsDef* def = _videoRewardsLoader ? _videoRewardsLoader->getRunningVideoAdDefByType(placement) : nullptr;
    if (!def) return refuse("Couldnt find video ad definition for placement " + placement);
    if (getCurrentVideoLimitForPlacement(placement) >= def->dailyLimit)
        return refuse("Limit reached for placement " + placement + " Shows: " +
                      formatNumber(_placements[placement].count) + " Limit: " + formatNumber(def->dailyLimit));
    auto isFinished = [this](int quest) { return INpcQuests::instance->isQuestFinished(quest); };
    bool anyWanted = std::any_of(def->reqOr.begin(), def->reqOr.end(), [](int quest) { return quest > 0; });
    bool oneIsDone = !anyWanted || std::any_of(def->reqOr.begin(), def->reqOr.end(),
                                               [&](int quest) { return quest > 0 && isFinished(quest); });
    bool allAreDone = std::all_of(def->reqQuests.begin(), def->reqQuests.end(),
                                  [&](int quest) { return quest <= 0 || isFinished(quest); });
    return (oneIsDone && allAreDone) || refuse("quest requirements not met for placement " + placement);
}

bool VideoRewardsManager::isLimitReachedForPlacement(const std::string& placement) {
    const VideoAdsDef* def = _videoRewardsLoader ? _videoRewardsLoader->getRunningVideoAdDefByType(placement) : nullptr;
    int count = getCurrentVideoLimitForPlacement(placement);
    return def && def->dailyLimit >= 1 && count && count >= def->dailyLimit;
}

int VideoRewardsManager::getCurrentVideoLimitForPlacement(const std::string& placement) {
    auto found = _placements.find(placement);
    return found == _placements.end() || getRemainingTimeToDailyReset(placement) < 1 ? 0 : found->second.count;
}

/// So many seconds after its first video, or at the server's next midnight, also for who has played since yesterday.
int VideoRewardsManager::getRemainingTimeToDailyReset(const std::string& placement) {
    double time = ServerTime::getTimestamp();
    int since = _placements.contains(placement) ? _placements[placement].watchedAt : 0;
    const VideoAdsDef* def = _videoRewardsLoader ? _videoRewardsLoader->getVideoAdDefByType(placement) : nullptr;
    if (def && def->dailyLimitCooldownSeconds > 0)
        return roundHalfUp(std::max(0.0, since + def->dailyLimitCooldownSeconds - time));
    DataManager& data = *_core->getDataManager();
    double first = data.getServerMidnight(), midnight = first + (std::ceil((time - first) / DAY) - 1) * DAY;
    return since <= midnight ? 0 : roundHalfUp(midnight + DAY - time);
}

int VideoRewardsManager::getRemainingCooldownSeconds(const std::string& placement) {
    const VideoAdsDef* def = _videoRewardsLoader ? _videoRewardsLoader->getRunningVideoAdDefByType(placement) : nullptr;
    if (!def) return addDebugLog("getRemainingCooldownSeconds " + placement + " video ad def null", true), 0;
    int since = _placements.contains(placement) ? _placements[placement].watchedAt : 0;
    return def->cooldownSeconds <= 0
               ? 0
               : std::max(0, def->cooldownSeconds - roundHalfUp(ServerTime::getTimestamp() - since));
}

// Counting

void VideoRewardsManager::parseVideoAdLimit(const Dynamic& item) {
    if (!item.isObject()) return;
    auto read = [&](const char* name) {
        const Dynamic& value = item.has(name) ? item[name] : item[std::string("video_ad_") + name];
        return ReflectUtil::stringToIntDef(value.toText(), 0);
    };
    std::string placement = item["type"].toText();
    if (placement.empty()) placement = item["video_ad_type"].toText();
    if (!placement.empty()) {
        Placement& known = _placements[placement];
        known.count = read("counter");
        known.stackCounter = read("stack_counter");
        known.watchedAt = read("watched_at");
    }
    _videoAdLimitChangeSignal.dispatch();
}

void VideoRewardsManager::increasePlacementLimit(const std::string& placement) {
    int count = getCurrentVideoLimitForPlacement(placement);
    Placement& known = _placements[placement];
    known.count = count + 1;
    if (!count) known.watchedAt = int(ServerTime::getTimestamp());
    ++known.stackCounter;
    _videoAdLimitChangeSignal.dispatch();
    _stackCounterChangeSignal.dispatch();
}

int VideoRewardsManager::getCurrentStackCounterForPlacement(const std::string& placement) const {
    auto found = _placements.find(placement);
    return found != _placements.end() ? found->second.stackCounter : 0;
}

void VideoRewardsManager::increaseStackCounterForPlacement(const std::string& placement, int change) {
    _placements[placement].stackCounter += change;
    _stackCounterChangeSignal.dispatch();
}

int VideoRewardsManager::getNumberOfUnconfirmedRewardsAfterX(const std::string& placement) {
    const VideoAdsDef* def = _videoRewardsLoader ? _videoRewardsLoader->getVideoAdDefByType(placement) : nullptr;
    int counter = getCurrentStackCounterForPlacement(placement);
    return def && def->rewardAfterXCount > 0 && counter > 0 ? counter / def->rewardAfterXCount : 0;
}

// Numbers of rewards

std::optional<VideoRewardGeneratedId> VideoRewardsManager::generateVideoRewardID(const std::string& placement,
                                                                                 const std::string& seed, bool force) {
    Placement& known = _placements[placement];
    if (!force && !canShowVideo(placement, true)) {
        addDebugLog("generateVideoRewardID " + placement + " can show video false");
        known.ids.clear();
        known.hasIds = false;
        return std::nullopt;
    }
    const VideoAdsDef* def = _videoRewardsLoader ? _videoRewardsLoader->getRunningVideoAdDefByType(placement) : nullptr;
    if (!def) return addDebugLog("generateVideoRewardID " + placement + " video ad def null", true), std::nullopt;
    std::string text =
        Session::getUid() + "_" + placement + "_" + (seed.empty() ? "" : seed + "_") + formatNumber(now());
    known.ids.push_back({def->defId, text});
    known.hasIds = true;
    addDebugLog("generateVideoRewardID - generated " + text + "," + formatNumber(def->defId));
    return known.ids.back();
}

std::optional<VideoRewardGeneratedId> VideoRewardsManager::getLastGeneratedVideoRewardID(const std::string& placement) {
    if (!_placements[placement].hasIds && SIMULATE) generateVideoRewardID(placement);
    const std::vector<VideoRewardGeneratedId>& ids = _placements[placement].ids;
    if (ids.empty()) return std::nullopt;
    return ids.back();
}

bool VideoRewardsManager::removeLastGeneratedVideoRewardID(const std::string& placement) {
    std::vector<VideoRewardGeneratedId>& ids = _placements[placement].ids;
    addDebugLog("removeLastGeneratedVideoRewardID " + placement +
                (ids.empty() ? " failed - rewardIds empty for placement" : " success"));
    if (ids.empty()) return false;
    ids.pop_back();
    return true;
}

std::optional<VideoRewardGeneratedId> VideoRewardsManager::findGeneratedVideoRewardID(const std::string& placement,
                                                                                      const std::string& part) {
    for (const VideoRewardGeneratedId& id : _placements[placement].ids)
        if (contains(id.generated_def_id, part)) return id;
    return std::nullopt;
}

/// Exactly this one; without one the newest, which the feature has just made.
bool VideoRewardsManager::consumeVideoRewardID(const std::string& placement,
                                               const std::optional<VideoRewardGeneratedId>& id) {
    if (!id) return consumeLastGeneratedVideoRewardID(placement);
    bool isFound = std::erase_if(_placements[placement].ids, [&](const VideoRewardGeneratedId& each) {
        return each.generated_def_id == id->generated_def_id;
    });
    increasePlacementLimit(placement);
    return isFound;
}

bool VideoRewardsManager::consumeLastGeneratedVideoRewardID(const std::string& placement) {
    if (!removeLastGeneratedVideoRewardID(placement)) return false;
    increasePlacementLimit(placement);
    return true;
}

// Showing one

bool VideoRewardsManager::showVideo(const std::string& placement, const Dynamic& trackingData) {
    if (isDisposed()) return false;
    _videoPlacementToShow = placement;
    _trackingData = trackingData;
    if (!trackingData.isObject()) addDebugLog("showVideo - Missing tracking data for " + placement, true);
    _timeoutOccurred = _lastVideoClosed = _wasOpened = false;
    if (_check) _check->abort();
    if (SIMULATE) {
        GTween::delay(SIMULATION, bind(this, &VideoRewardsManager::simulateVideoReadyToReward));
        PersistentStorageService::instance().setInt("rewarded_video_shown_timestamp", now());
    } else {
        if (!_was_init || !_extension->isInitialized()) {
            addDebugLog("showVideo - was init not completed, skipping.");
            return setLastVideoState(FAILED), false;       // the last one's success isn't this one's
        }
        clearTimeout();
        setLastVideoState(IN_PROGRESS);                    // a network may refuse before it returns
        return startVideo(false) || (setLastVideoState(FAILED), false);
    }
    setLastVideoState(IN_PROGRESS);
    return true;
}

bool VideoRewardsManager::startVideo(bool successWithoutDelay) {
    if (isDisposed()) return false;
    if (_extension->isVideoAvailable()) {
        try {
            int seconds = getAutoSuccessSeconds();
            clearTimeout();
            _timeoutID = TimeUtils::setTimeout(bind(this, &VideoRewardsManager::handleTimeout),
                                               seconds > 0 ? seconds * 1000 : TIMEOUT_TIME);
            _startVideoTimestamp = TimeUtils::getNowTime();
            _extension->showVideo(_videoPlacementToShow);
            PersistentStorageService::instance().setInt("rewarded_video_shown_timestamp", now());
            return true;
        } catch (const std::exception& error) {
            _startVideoTimestamp = 0;
            handleVideoFailWithUnavailabilityFallback();
            addDebugLog(std::string("startVideo error=") + error.what(), true);
            return false;
        }
    }
    if (!paysWithoutVideo()) return false;
    if (!_onlineCheckController->isOnline()) {
        _onlineCheckController->checkOnlineStatus(bind(this, &VideoRewardsManager::startVideoRegularly),
                                                  bind(this, &VideoRewardsManager::handleVideoFail));
        GTween::delay(USUAL_ANSWER, bind(this, [this] {    // to be certain takes half a minute
                          if (isLastShownVideoInProgress() && !_onlineCheckController->isOnline())
                              _core->showWarning(_core->getText("MOB204"));
                      }));
    } else if (successWithoutDelay) forceVideoReward();
    else GTween::delay(RETRY_AFTER, bind(this, &VideoRewardsManager::startVideoWithSuccessFallback));
    return true;
}

/// The player did what he could, and there is no video for him.
void VideoRewardsManager::forceVideoReward() {
    addDebugLog("forceVideoReward ", true);
    if (_extension->isVideoAvailable()) return startVideoWithSuccessFallback();
    _videoForcedSuccessSignal.dispatch();
    simulateVideoReadyToReward();
}

void VideoRewardsManager::simulateVideoReadyToReward() {
    MurroError::info("VideoRewardsManager.simulateVideoReadyToReward", "Video rewarded!");
    handleVideoSuccess();
}

int VideoRewardsManager::getAutoSuccessSeconds() const {
    return _was_init ? _core->getLoadersManager()->getConfigMobileLoader()->getVideoRewardAutoSuccess() : 0;
}

// How it ended

void VideoRewardsManager::setLastVideoState(State value) {
    if (std::exchange(_lastVideoState, value) != value) _videoStateChangeSignal.dispatch();
}

void VideoRewardsManager::clearTimeout() {
    if (_timeoutID >= 0) TimeUtils::clearTimeout(_timeoutID);
    _timeoutID = -1;
}

void VideoRewardsManager::sendTracking(const char* action) {
    if (_trackingData.isObject()) DWHEvents::sendEventVideoAd(action, _trackingData);
}

void VideoRewardsManager::onVideoShowFail(const std::string& data) {
    addDebugLog("onVideoShowFail - Show failed: " + data);
    handleVideoFailWithUnavailabilityFallback();
}

void VideoRewardsManager::onVideoAdClose(const std::string& data) {
    _lastVideoClosed = true;
    holdMusic(false);
    MurroError::info("VideoRewardsManager.onVideoAdClose", "Video closed. " + data);
    sendTracking("close");
    checkStateWithDelay();
}

/// The film has its own.
void VideoRewardsManager::holdMusic(bool value) {
    if (!_core || !_core->getSoundManager() || std::exchange(_holdsMusic, value) == value) return;
    if (value) _core->getSoundManager()->hold();
    else _core->getSoundManager()->release();
}

void VideoRewardsManager::onVideoStart(const std::string& data) {
    _wasOpened = true;
    holdMusic(true);
    MurroError::info("VideoRewardsManager.onVideoStart", "Video started. " + data);
    sendTracking("start");
}

void VideoRewardsManager::onVideoRewarded(const std::string& data) {
    handleVideoSuccess();
    MurroError::info("VideoRewardsManager.onRewardedVideoAdRewarded", "Video ready to reward! " + data);
}

void VideoRewardsManager::onAppActivate() {
    _appActive = true;
    if (isLastShownVideoInProgress() && (_timeoutOccurred || _lastVideoClosed)) checkStateWithDelay();
}

void VideoRewardsManager::handleTimeout() {
    clearTimeout();
    _timeoutOccurred = true;
    holdMusic(false);
    checkStateWithDelay();
}

/// A reward may still be on its way.
void VideoRewardsManager::checkStateWithDelay() {
    if (_appActive && isLastShownVideoInProgress())
        _check = GTween::delay(CHECK_AFTER, bind(this, &VideoRewardsManager::checkStateAfterClose));
}

void VideoRewardsManager::checkStateAfterClose() {
    if (!_appActive || !isLastShownVideoInProgress()) return;
    double watched = TimeUtils::getNowTime() - std::exchange(_startVideoTimestamp, 0),
           enough = getAutoSuccessSeconds() * 1000.0;
    if (enough > 0 && watched >= enough) return handleVideoSuccess();
    addDebugLog("checkStateAfterClose - Setting as failed after timeout or close event");
    handleVideoFail();
}

void VideoRewardsManager::handleVideoSuccess() {
    clearTimeout();
    setLastVideoState(DONE);
}

void VideoRewardsManager::handleVideoFail() {
    if (_lastVideoState == DONE) return addDebugLog("handleVideoFail - Cancelled because already finished!", true);
    clearTimeout();
    setLastVideoState(FAILED);
    sendTracking("error");
}

void VideoRewardsManager::handleVideoFailWithUnavailabilityFallback() {
    bool pays = paysWithoutVideo();
    MurroError::warning(Logstash::VIDEO_SHOW_PROBLEM_WARNING,
                        std::string("handleVideoFailWithUnavailabilityFallback - set to ") +
                            (pays ? "success " : "failed "));
    if (!pays) return handleVideoFail();
    handleVideoSuccess();
    _videoForcedSuccessSignal.dispatch();
}
