#include "game/money/ads/RewardFilm.h"
#include "client/log/DWHEvents.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/money/ads/ShowVideoCommand.h"
#include "game/money/ads/VideoRewardsManager.h"

bool RewardFilm::isRunning(const std::string& placement) {
    return _last && !_last->_hasEnded && _last->_film.placement == placement;
}

bool RewardFilm::canWatch(const Core& core, const std::string& placement) {
    VideoRewardsManager* videos = VideoRewardsManager::of(&core);
    return videos && !(_last && !_last->_hasEnded) && videos->canShowVideo(placement);
}

void RewardFilm::watch(Core& core, const Film& film) {
    if (!canWatch(core, film.placement)) return film.ended(false);
    Ref<RewardFilm> shown = make<RewardFilm>(core, film);
    _last = shown;
    shown->start();
}

void RewardFilm::start() {
    if (!_film.trackingData.isObject()) _film.trackingData = Dynamic::object();
    _film.trackingData.set("type", _film.placement);
    listen();
    _command =
        make<ShowVideoCommand>(_core.get(), _film.placement, _film.trackingData, bind(this, &RewardFilm::settle));
}

/// Whoever hears of the next change holds the film: it goes with the last one.
void RewardFilm::listen() {
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    if (videos)
        videos->getVideoStateChangeSignal().add(
            bind(_core.get(), [self = Ref<RewardFilm>(this)] { self->stateChanged(); }), true);
}

void RewardFilm::stateChanged() {
    if (_last != this) return; // the next one has begun
    _hasStarted |= VideoRewardsManager::of(_core)->isLastShownVideoInProgress();
    settle();
    if (!_isPaid) listen(); // some networks reward it when it is long closed
}

void RewardFilm::settle() {
    Ref<RewardFilm> hold = this;
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    if (!videos || _last != this || _isPaid || videos->isLastShownVideoInProgress()) return;
    bool isSeen = videos->isLastShownVideoReadyToReward() && _hasStarted;
    if (isSeen) {
        _isPaid = true;
        _film.pay();
        if (!videos->consumeVideoRewardID(_film.placement, _film.id))
            videos->addDebugLog("RewardFilm - Couldn't remove generated video reward id?! " + _film.placement, true);
        DWHEvents::sendEventVideoAd("finish", _film.trackingData);
    }
    if (std::exchange(_hasEnded, true)) return;
    if (!isSeen && !videos->wasLastVideoOpened())
        _core->showWarning(LocalizationManager::trans(videos->failedLastVideoOffline() ? "MOB204"
                                                      : _film.canRepeat                ? "GUI3582"
                                                                                       : "VID002"));
    _film.ended(isSeen);
}
