#include "game/money/ads/EnergyFilm.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RandomRewardLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include <algorithm>

EnergyFilm::EnergyFilm(Core* core, const std::string& placement, int energyKind)
    : _core(core), _placement(placement), _energyKind(energyKind), _film(make<RewardFilm>(core, placement)) {}

void EnergyFilm::onDispose() {
    _film->dispose();
    Object::onDispose();
}

VideoRewardsManager* EnergyFilm::videos() const { return _core ? VideoRewardsManager::of(_core) : nullptr; }
const VideoAdsDef* EnergyFilm::getOffer() const {
    return _core->getLoadersManager()->getVideoRewardsLoader()->getRunningVideoAdDefByType(_placement);
}
bool EnergyFilm::canWatch() const { return getOffer() && _film->canWatch(); }

int EnergyFilm::getMostEnergy() const {
    const VideoAdsDef* offer = getOffer();
    if (!offer) return 0;
    LoadersManager& tables = *_core->getLoadersManager();
    int most = 0;
    for (const RandomRewardItemDef& item : tables.getRandomRewardLoader()->getItems(
             tables.getVideoRewardsLoader()->getRewardId(offer->defId), _core->getDataManager()->getLastRegion(),
             _core->getInventoryManager()->getLevel()))
        most = std::max(most, item.amount);
    return most;
}

void EnergyFilm::watch(const Dynamic& trackingData, const Callback<int>& ended) {
    if (!canWatch()) return ended(0);
    _amount = drawReward();
    if (_amount < 1) return ended(0);
    _ended = ended;
    _rewardId = videos()->getLastGeneratedVideoRewardID(_placement);
    _film->watch(trackingData, bind(this, &EnergyFilm::filmEnded));
}

/// Drawn before the film, and announced: the server draws the same from these numbers.
int EnergyFilm::drawReward() {
    constexpr unsigned LEVEL = 6701, STACK = 90001, LOGIN = 1000003;
    int level = _core->getInventoryManager()->getLevel(),
        stack = videos()->getCurrentStackCounterForPlacement(_placement), login = Session::loginCount;
    int seed = int(unsigned(Session::getUniqueRnd()) + unsigned(level) * LEVEL + unsigned(stack) * STACK +
                   unsigned(login) * LOGIN);
    LoadersManager& tables = *_core->getLoadersManager();
    auto reward = tables.getRandomRewardLoader()->getRandomRewardFromPool(
        tables.getVideoRewardsLoader()->getRewardId(getOffer()->defId), _core->getDataManager()->getLastRegion(), seed,
        level);
    if (!reward) return 0;
    _core->getDataManager()->scheduleNoEnergyVideoReward(seed, reward->amount, login, stack, _placement);
    return reward->amount;
}

void EnergyFilm::filmEnded(bool isSeen) {
    if (isSeen && !_rewardId) videos()->addDebugLog("EnergyFilm - nothing was announced for " + _placement, true);
    if (!isSeen || !_rewardId) return _ended(0);
    _core->getEnergyManager()->addEnergy(_energyKind, _amount, _placement + "_video");
    _core->getDataManager()->processVideoReward(*_rewardId);
    _ended(_amount);
}
