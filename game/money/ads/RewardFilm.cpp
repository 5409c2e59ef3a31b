#include "game/money/ads/RewardFilm.h"
#include "client/log/DWHEvents.h"
#include "game/Core.h"
#include "game/money/ads/ShowVideoCommand.h"
#include "game/money/ads/VideoRewardsManager.h"

VideoRewardsManager* RewardFilm::videos() const { return _core ? VideoRewardsManager::of(_core) : nullptr; }
bool RewardFilm::canWatch() const { return !_command && videos() && videos()->canShowVideo(_placement); }

void RewardFilm::watch(const Dynamic& trackingData, const Callback<bool>& ended) {
    if (!canWatch()) return ended(false);
    _trackingData = trackingData;
    _trackingData.set("type", _placement);
    _ended = ended;
    _command = make<ShowVideoCommand>(_core.get(), _placement, _trackingData, bind(this, &RewardFilm::videoEnded));
}

void RewardFilm::videoEnded() {
    if (!_command || !videos()) return;
    bool isSeen = videos()->isLastShownVideoReadyToReward();
    if (!isSeen && videos()->isLastShownVideoInProgress()) return;         // it calls again
    std::exchange(_command, nullptr)->dispose();
    if (isSeen) {
        if (!videos()->consumeLastGeneratedVideoRewardID(_placement))
            videos()->addDebugLog("RewardFilm - Couldn't remove generated video reward id?! " + _placement, true);
        DWHEvents::sendEventVideoAd("finish", _trackingData);
    }
    _ended(isSeen);
}

void RewardFilm::onDispose() {
    if (_command) _command->dispose();
    _command = nullptr;
    Object::onDispose();
}
