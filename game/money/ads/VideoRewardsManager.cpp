#include "game/money/ads/VideoRewardsManager.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/backend/records/INpcQuests.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/money/ads/FilmLog.h"
#include "game/money/ads/InterstitialsManager.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/screens/PopupManager.h"
#include "host/services/IVideoRewardsExtension.h"
#include "host/services/StaticNativeExtension.h"
#include <algorithm>

VideoRewardsManager* VideoRewardsManager::of(const Core* core) {
    BackendManagers* managers = core && !core->isDisposed() ? core->getBackendManagers() : nullptr;
    return managers ? dynamic_cast<VideoRewardsManager*>(managers->getVideoRewardsManager()) : nullptr;
}

// Life

VideoRewardsManager::VideoRewardsManager() : _extension(StaticNativeExtension::instance().videoRewardsExtension()) {
    if (_extension->isDummy()) SIMULATE = true;
    _film = make<ShownFilm>(_extension.get());
}

void VideoRewardsManager::init(IBackendCore* core) {
    _core = dynamic_cast<Core*>(core);
    if (!_core || std::exchange(_was_init, true)) return;
    _videoRewardsLoader = _core->getLoadersManager()->getVideoRewardsLoader();
    _limits.init(_videoRewardsLoader, _core->getDataManager());
    _film->init(_core);
    _interstitialsManager = make<InterstitialsManager>(_core.get(), _extension.get());
    Dynamic limits = _core->getDataManager()->getInitialAdVideoLimits()["item"];
    if (limits.isArray())
        for (const Dynamic& limit : limits.items()) parseVideoAdLimit(limit);
    else parseVideoAdLimit(limits);
    _film->onForcedSuccess.add(bind(_core->getPopupManager(), &PopupManager::showVideoForcedSuccessPopup));
    offerLuckyCards();
}

/// The wheel in the camp waits for a film.
void VideoRewardsManager::offerLuckyCards() {
    auto changed = bind(this, [] { CampGuest::onChanged.dispatch(); });
    for (event::Signal0* signal : {&_limits.onChanged, &_limits.onStackCounterChanged}) signal->add(changed);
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
    for (event::Signal0* signal : {&_limits.onChanged, &_limits.onStackCounterChanged}) signal->dispose();
    _film->dispose();
    if (_interstitialsManager) _interstitialsManager->dispose();
    if (_extension) _extension->disposeService();
    _was_init = false;
    BackendManagerInstance::dispose_protected();
}

void VideoRewardsManager::addDebugLog(const std::string& message, bool warning) { FilmLog::add(message, warning); }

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

bool VideoRewardsManager::seesInterstitials(const Core* core) {
    const VideoRewardsManager* films = of(core);
    return films && films->canShowInterstitialsRemoveAnnouncement();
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
bool VideoRewardsManager::isVideoAvailable() const {
    return SIMULATE ||
           (_extension && (_film->paysWithoutVideo() ? _extension->isInitialized() : _extension->isVideoAvailable()));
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
        return refuse("Limit reached for placement " + placement +
                      " Shows: " + formatNumber(getCurrentVideoLimitForPlacement(placement)) +
                      " Limit: " + formatNumber(def->dailyLimit));
    auto isFinished = [](int quest) { return INpcQuests::instance->isQuestFinished(quest); };
    bool anyWanted = std::any_of(def->reqOr.begin(), def->reqOr.end(), [](int quest) { return quest > 0; });
    bool oneIsDone = !anyWanted || std::any_of(def->reqOr.begin(), def->reqOr.end(),
                                               [&](int quest) { return quest > 0 && isFinished(quest); });
    bool allAreDone = std::all_of(def->reqQuests.begin(), def->reqQuests.end(),
                                  [&](int quest) { return quest <= 0 || isFinished(quest); });
    return (oneIsDone && allAreDone) || refuse("quest requirements not met for placement " + placement);
}

int VideoRewardsManager::getRemainingCooldownSeconds(const std::string& placement) {
    int seconds = _limits.getCooldown(placement);
    if (seconds < 0) addDebugLog("getRemainingCooldownSeconds " + placement + " video ad def null", true);
    return std::max(0, seconds);
}

// Ids of rewards

std::optional<VideoRewardGeneratedId> VideoRewardsManager::generateVideoRewardID(const std::string& placement,
                                                                                 const std::string& seed, bool force) {
    if (!force && !canShowVideo(placement, true)) {
        addDebugLog("generateVideoRewardID " + placement + " can show video false", true);
        _ids.forgetAll(placement);
        return std::nullopt;
    }
    const VideoAdsDef* def = _videoRewardsLoader ? _videoRewardsLoader->getRunningVideoAdDefByType(placement) : nullptr;
    if (!def) {
        addDebugLog("generateVideoRewardID " + placement + " video ad def null", true);
        return std::nullopt;
    }
    VideoRewardGeneratedId id = _ids.make(placement, def->defId, seed);
    addDebugLog("generateVideoRewardID - generated " + id.generated_def_id + "," + formatNumber(id.def_id));
    return id;
}

std::optional<VideoRewardGeneratedId> VideoRewardsManager::getLastGeneratedVideoRewardID(const std::string& placement) {
    if (SIMULATE && !_ids.wasMade(placement)) generateVideoRewardID(placement);
    return _ids.getLast(placement);
}

bool VideoRewardsManager::removeLastGeneratedVideoRewardID(const std::string& placement) {
    bool isRemoved = _ids.removeLast(placement);
    addDebugLog("removeLastGeneratedVideoRewardID " + placement +
                (isRemoved ? " success" : " failed - rewardIds empty for placement"));
    return isRemoved;
}

/// Exactly this one; without one the newest, which the feature has just made.
bool VideoRewardsManager::consumeVideoRewardID(const std::string& placement,
                                               const std::optional<VideoRewardGeneratedId>& id) {
    if (!id) return consumeLastGeneratedVideoRewardID(placement);
    bool isFound = _ids.remove(placement, *id);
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
    return !isDisposed() && _film->show(placement, trackingData);
}
