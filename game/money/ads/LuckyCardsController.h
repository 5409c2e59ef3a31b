#pragma once
#include "base/Object.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include <string>
#include <vector>

class Core;
class VideoRewardsManager;
struct RandomRewardItemDef;

/// How precious the cards are: the first video of a day plays for gold, the second for silver, the third for bronze.
enum class LuckyCardsRarity { BRONZE, SILVER, GOLD, NONE };

/// Whatever draws a reward alike here and on the server, as it was at that moment.
struct LuckyCardsSeed {
    int stackCounter = 0, loginCount = 0, sessionUID = 0, level = 0;
    explicit LuckyCardsSeed(const Core& core);
    int getSeedForRandom() const;
};

/// Decides what the lucky cards allow now: a video, none any more today, the chest. It lives as long as the popup that
/// asks. The cards are in `seasons/games/cards/`; this is on a lower floor because the popup for a hero without energy
/// offers them, too.
class LuckyCardsController : public Object {
public:
    static constexpr const char* VIDEO_PLACEMENT = VideoRewardsConstants::PLACEMENT_LUCKY_CARDS;
    enum State {
        NONE,
        VIDEO_READY,
        VIDEO_COOLDOWN,
        CHEST_FULL,
        CARDS_READY_TO_SHUFFLE,
        VIDEO_PLACEMENT_ENDED,
        VIDEO_UNAVAILABLE,
        SHUFFLING,
        PICKING,
        PICKED
    };

    explicit LuckyCardsController(Core* core);
    void evaluateState();
    State getState() const { return _state; }
    void setState(State value) { _state = value; } // while the cards are played
    const char* getStateName() const; // as the prototype of the popup has it
    bool isChoosingReward() const {
        return _state == SHUFFLING || _state == PICKING || _state == CARDS_READY_TO_SHUFFLE;
    }

    bool videoReadyToShow() const;
    bool canEnableButton() const { return _state == VIDEO_READY && videoReadyToShow(); }
    bool isOnCooldown() const; // today's videos are used up
    bool hasCooldownOccurred() const; // a new day has begun since the last evaluation
    int getRemainingCooldownSeconds() const;

    LuckyCardsRarity getCurrentRarity() const { return _rarity; }
    int getPoolIndex() const; // of the pools of the day's videos
    int getRandomRewardId() const; // the pool; -1: there is none
    std::vector<RandomRewardItemDef> getRewards() const; // that the next video can win

    int getChestProgress() const { return _chestProgress; }
    int getChestMaxProgress() const { return _chestMaxProgress; }
    bool isChestFull() const { return _chestMaxProgress > 0 && _chestProgress >= _chestMaxProgress; }
    void increaseProgress() { ++_chestProgress; }
    void decreaseProgress() { _chestProgress -= _chestMaxProgress; } // the chest was opened

private:
    VideoRewardsManager& videos() const;
    WeakRef<Core> _core;
    State _state = NONE;
    LuckyCardsRarity _rarity = LuckyCardsRarity::NONE;
    int _chestProgress = 0, _chestMaxProgress = 0;
};
