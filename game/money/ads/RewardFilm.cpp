#include "game/money/ads/RewardFilm.h"
#include "base/Lists.h"
#include "client/log/DWHEvents.h"
#include "engine/input/GPointer.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/money/ads/ShowVideoCommand.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/rewards/OwedRewards.h"

RewardFilm::RewardFilm(Core& core, const Film& film) : _core(&core), _player(Session::getUid()), _film(film) {}

bool RewardFilm::isRunning(const std::string& placement) {
    return _last && _last->isOn() && _last->_film.placement == placement;
}

bool RewardFilm::isPlaying(const std::string& placement) {
    return isRunning(placement) && !VideoRewardsManager::of(_last->_core)->isWordAwaited();
}

/// Nobody shall watch a second one for what the first is about to pay.
bool RewardFilm::canWatch(const Core& core, const std::string& placement) {
    VideoRewardsManager* videos = VideoRewardsManager::of(&core);
    if (!videos || !videos->canShowVideo(placement)) return false;
    if (!_last || !_last->isOn()) return true;
    bool isForTheSame = _last->_film.placement == placement && _last->_film.canRepeat;
    return videos->isWordAwaited() && !isForTheSame;
}

void RewardFilm::watch(Core& core, const Film& film) {
    if (canWatch(core, film.placement) && !GPointer::isHurried()) make<RewardFilm>(core, film)->start();
    else film.ended();
}

void RewardFilm::start() {
    constexpr size_t MOST = 9; // the network never tells of those that he has closed early
    if (_last) _last->end();
    _last = this;
    for (const Ref<RewardFilm>& film : _unpaid) // he doesn't wait for the network's word, and takes another one
        if (_film.id && film->_film.id && film->_film.id->generated_def_id == _film.id->generated_def_id)
            film->_film.pay = nullptr;
    _unpaid.push_back(this);
    if (_unpaid.size() > MOST) _unpaid.erase(_unpaid.begin());
    if (!_film.trackingData.isObject()) _film.trackingData = Dynamic::object();
    _film.trackingData.set("type", _film.placement);
    _command = make<ShowVideoCommand>(_core.get(), _film.placement, _film.trackingData, bind(this, &RewardFilm::end));
}

void RewardFilm::end() {
    if (!isOn()) return; // nor is its session
    _hasEnded = true;
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    if (!videos->isLastShownVideoReadyToReward() && !videos->wasLastVideoOpened())
        _core->showWarning(LocalizationManager::trans(videos->failedLastVideoOffline() ? "MOB204"
                                                      : _film.canRepeat                ? "GUI3582"
                                                                                       : "VID002"));
    _film.ended();
}

// Its reward

void RewardFilm::wasLeft() {
    if (_last) _last->_wasLeft = true;
}

/// The newest that was shown there; where the network has names of its own, the newest of all. One that he has left early
/// comes last: the word was late, and is for the film before it.
bool RewardFilm::wasSeen(Core& core, const std::string& placement) {
    auto rank = [&](const Ref<RewardFilm>& film) {
        return std::pair(film->_film.placement == placement, !film->_wasLeft);
    };
    Ref<RewardFilm> seen;
    for (const Ref<RewardFilm>& film : _unpaid)
        if (film->_player == Session::getUid() && (!seen || rank(film) >= rank(seen))) seen = film;
    if (seen) pay(core, seen);
    return !seen || seen == _last;
}

/// If it was shown, its word may yet come. It stays for that: else another one would be paid with it, which he has left.
void RewardFilm::countAsSeen(Core& core) {
    Ref<RewardFilm> film = _last.get();
    if (!film || film->_player != Session::getUid() || !contains(_unpaid, film)) return;
    pay(core, film);
    if (!VideoRewardsManager::of(&core)->wasLastVideoOpened()) return;
    film->_film.pay = nullptr;
    _unpaid.insert(_unpaid.begin(), film);
}

/// Once, unless another film has taken its place.
void RewardFilm::pay(Core& core, const Ref<RewardFilm>& seen) {
    if (!std::erase(_unpaid, seen) || !seen->_film.pay) return;
    const Film& film = seen->_film;
    film.pay(core);
    VideoRewardsManager& videos = *VideoRewardsManager::of(&core);
    if (!videos.consumeVideoRewardID(film.placement, film.id))
        videos.addDebugLog("RewardFilm - Couldn't remove generated video reward id?! " + film.placement, true);
    DWHEvents::sendEventVideoAd("finish", film.trackingData);
    film.seen();
}

void RewardFilm::raise(Core& core, Debt& debt, const std::vector<ItemDef>& rewards) {
    std::vector<ItemDef> rest = debt.raise(rewards);
    core.getInventoryManager()->collectReward("RewardFilm.raise", rest, debt.event);
    RewardDrop::showAll(core, rest);
}
