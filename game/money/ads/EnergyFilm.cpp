/*
 * Pays energy for a film watched at one placement. The reward is drawn and announced to the data
 * manager before the film starts, then handed over by a callback that RewardFilm gets together
 * with the id of the video. Both the preview of possible amounts and the draw itself read the same
 * reward pool for the player's region and level. Nothing is drawn unless an offer is running and a
 * film can be watched.
 */
#include "game/money/ads/EnergyFilm.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RandomRewardLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/decals/RewardDrop.h"
#include <algorithm>

EnergyFilm::EnergyFilm(Core* core, const std::string& placement) : _core(core), _placement(placement) {}

VideoRewardsManager* EnergyFilm::videos() const { return _core ? VideoRewardsManager::of(_core) : nullptr; }
const VideoAdsDef* EnergyFilm::getOffer() const {
    return _core->getLoadersManager()->getVideoRewardsLoader()->getRunningVideoAdDefByType(_placement);
}
bool EnergyFilm::canWatch() const { return getOffer() && RewardFilm::canWatch(*_core, _placement); }

// Without a running offer the list is empty, which getMostEnergy turns into 0.
std::vector<int> EnergyFilm::getAmounts() const {
    const VideoAdsDef* offer = getOffer();
    if (!offer) return {};
    LoadersManager& tables = *_core->getLoadersManager();
    std::vector<int> amounts;
    for (const RandomRewardItemDef& item : tables.getRandomRewardLoader()->getItems(
             tables.getVideoRewardsLoader()->getRewardId(offer->defId), _core->getDataManager()->getLastRegion(),
             _core->getInventoryManager()->getLevel()))
        amounts.push_back(item.amount);
    return amounts;
}

int EnergyFilm::getMostEnergy() const {
    std::vector<int> amounts = getAmounts();
    return amounts.empty() ? 0 : std::ranges::max(amounts);
}

void EnergyFilm::watch(const Dynamic& trackingData, const Callback<const ItemDef&>& seen, const Callback<>& ended) {
    // An amount of 0 stands for "nothing to pay": no film allowed or an empty draw. Both end up
    // without an id, so only `ended` is called.
    ItemDef reward = canWatch() ? drawReward() : ItemDef{};
    std::optional<VideoRewardGeneratedId> id =
        reward.amount > 0 ? videos()->getLastGeneratedVideoRewardID(_placement) : std::nullopt;
    if (!id) return ended();
    // Everything needed is captured by value and the Core is passed in, not `this`: the payment
    // may come when this object is gone.
    auto pay = bind([reward, id, placement = _placement, seen](Core& core) {
        core.getInventoryManager()->addReward(placement + "_video", reward.type, reward.object_id, reward.amount);
        core.getDataManager()->processVideoReward(*id);
        if (seen) seen(reward);
        else RewardDrop::showAll(core, {reward}); // he has closed the popup meanwhile
    });
    RewardFilm::watch(*_core, {_placement, trackingData, id, pay, {}, ended});
}

/// Drawn before the film, and announced: the server draws the same from these numbers.
ItemDef EnergyFilm::drawReward() {
    constexpr unsigned LEVEL = 6701, STACK = 90001, LOGIN = 1000003;
    int level = _core->getInventoryManager()->getLevel(),
        stack = videos()->getCurrentStackCounterForPlacement(_placement), login = Session::loginCount;
    // The sum is made in unsigned numbers, where overflow wraps; signed overflow would be
    // undefined. With session number 100, level 10, stack 2 and login 3 it is 100 + 67010 + 180002
    // + 3000009 = 3247121.
    int seed = int(unsigned(Session::getUniqueRnd()) + unsigned(level) * LEVEL + unsigned(stack) * STACK +
                   unsigned(login) * LOGIN);
    LoadersManager& tables = *_core->getLoadersManager();
    auto reward = tables.getRandomRewardLoader()->getRandomRewardFromPool(
        tables.getVideoRewardsLoader()->getRewardId(getOffer()->defId), _core->getDataManager()->getLastRegion(), seed,
        level);
    if (!reward || reward->amount < 1) return {};
    // The seed goes along with the login and stack counts that went into it.
    _core->getDataManager()->scheduleNoEnergyVideoReward(seed, reward->amount, login, stack, _placement);
    return *reward;
}
