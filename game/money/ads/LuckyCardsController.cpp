/*
 * Works out from the video counters which lucky cards state applies, how rare the cards are and
 * which reward pool belongs to them. evaluateState sets state and rarity together, and
 * getPoolIndex, getRandomRewardId and getRewards then build on that rarity, so it has to run
 * first. While cards are played, the caller moves the state on with setState. The chest progress
 * is read once on construction and afterwards changed only through the increase and decrease
 * methods.
 */
#include "game/money/ads/LuckyCardsController.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RandomRewardLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/player/inventory/InventoryManager.h"

static const VideoAdsDef* findOffer(const Core& core) {
    return core.getLoadersManager()->getVideoRewardsLoader()->getVideoAdDefByType(
        LuckyCardsController::VIDEO_PLACEMENT);
}

// Copies the numbers at once, so the seed stays the same even if the stack counter or level
// changes later.
LuckyCardsSeed::LuckyCardsSeed(const Core& core)
    : stackCounter(
          VideoRewardsManager::of(&core)->getCurrentStackCounterForPlacement(LuckyCardsController::VIDEO_PLACEMENT)),
      loginCount(Session::loginCount), sessionUID(Session::getUniqueRnd()),
      level(core.getInventoryManager()->getLevel()) {}

/// The server uses the same factors.
int LuckyCardsSeed::getSeedForRandom() const {
    // Unsigned, so that a large sum wraps instead of overflowing a signed int. Session number 10,
    // level 2, stack 1 and login 1 give 10 + 15838 + 104729 + 1299709 = 1420286.
    constexpr unsigned LEVEL = 7919, STACK = 104729, LOGIN = 1299709;
    return int(unsigned(sessionUID) + unsigned(level) * LEVEL + unsigned(stackCounter) * STACK +
               unsigned(loginCount) * LOGIN);
}

LuckyCardsController::LuckyCardsController(Core* core) : _core(core) {
    const VideoAdsDef* offer = findOffer(*core);
    // A negative counter is shown as no progress.
    _chestProgress = std::max(0, videos().getCurrentStackCounterForPlacement(VIDEO_PLACEMENT));
    // Without an offer the maximum is 0, and isChestFull then stays false whatever the progress.
    _chestMaxProgress = offer ? offer->rewardAfterXCount : 0;
}

VideoRewardsManager& LuckyCardsController::videos() const { return *VideoRewardsManager::of(_core); }
bool LuckyCardsController::videoReadyToShow() const { return videos().canShowVideo(VIDEO_PLACEMENT); }
bool LuckyCardsController::isOnCooldown() const { return videos().isLimitReachedForPlacement(VIDEO_PLACEMENT); }
bool LuckyCardsController::hasCooldownOccurred() const {
    // Compares the stored rarity with the present count. After one video the rarity is SILVER;
    // when the count falls back to 0, this turns true until evaluateState makes it GOLD again.
    // Before the first evaluation the rarity is NONE, so a count of 0 gives true as well.
    return _rarity != LuckyCardsRarity::GOLD && !videos().getCurrentVideoLimitForPlacement(VIDEO_PLACEMENT);
}
int LuckyCardsController::getRemainingCooldownSeconds() const {
    return videos().getRemainingTimeToDailyReset(VIDEO_PLACEMENT);
}

// Overwrites a state put there by setState, so a call in the middle of a card game would lose that
// step.
void LuckyCardsController::evaluateState() {
    using enum LuckyCardsRarity;
    int watched = videos().getCurrentVideoLimitForPlacement(VIDEO_PLACEMENT);
    // Three or more give NONE, as there is no fourth rarity.
    _rarity = watched == 0 ? GOLD : watched == 1 ? SILVER : watched == 2 ? BRONZE : LuckyCardsRarity::NONE;
    bool runs = _core->getLoadersManager()->getVideoRewardsLoader()->getRunningVideoAdDefByType(VIDEO_PLACEMENT);
    // The order matters: a full chest comes before the cooldown, so it can be opened even when the
    // day's videos are used up. VIDEO_READY goes by the count alone; canEnableButton also asks
    // whether a video can really be shown.
    _state = isChestFull()                       ? CHEST_FULL
             : isOnCooldown()                    ? VIDEO_COOLDOWN
             : _rarity != LuckyCardsRarity::NONE ? VIDEO_READY
             : runs                              ? VIDEO_UNAVAILABLE
                                                 : VIDEO_PLACEMENT_ENDED;
}

const char* LuckyCardsController::getStateName() const {
    // Indexed by the state, so it must follow the order of the State enum.
    static constexpr const char* NAMES[] = {"",
                                            "video_ready",
                                            "video_cooldown",
                                            "chest_full",
                                            "cards_ready_to_shuffle",
                                            "video_placement_ended",
                                            "video_unavailable",
                                            "shuffling",
                                            "picking",
                                            "picked"};
    return NAMES[_state];
}

// GOLD and NONE both give 0, the first pool.
int LuckyCardsController::getPoolIndex() const {
    return _rarity == LuckyCardsRarity::BRONZE ? 2 : _rarity == LuckyCardsRarity::SILVER ? 1 : 0;
}

int LuckyCardsController::getRandomRewardId() const {
    auto fail = [](const std::string& reason) {
        MurroError::warning("LuckyCardsCardController.getRandomRewardId", reason);
        return -1;
    };
    const VideoAdsDef* offer = findOffer(*_core);
    if (!offer) return fail(std::string("videoRewardDef is null for placement: ") + VIDEO_PLACEMENT);
    const std::vector<int>& pools = _core->getLoadersManager()->getVideoRewardsLoader()->getRewardIds(offer->defId);
    int index = getPoolIndex();
    // With a single pool and SILVER cards the index 1 isn't below the size 1, so the result is a
    // warning and -1 instead of a read past the end.
    return index < int(pools.size()) ? pools[size_t(index)]
                                     : fail("random rewards too short! length: " + formatNumber(int(pools.size())) +
                                            " index: " + formatNumber(index));
}

std::vector<RandomRewardItemDef> LuckyCardsController::getRewards() const {
    int pool = getRandomRewardId();
    // Catches the -1 of a failed search and also an id of 0; the list is then empty.
    if (pool < 1) return {};
    return _core->getLoadersManager()->getRandomRewardLoader()->getItems(pool, _core->getDataManager()->getLastRegion(),
                                                                         _core->getInventoryManager()->getLevel());
}
