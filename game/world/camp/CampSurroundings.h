#pragma once
#include "engine/GCallback.h"
#include <functional>
#include <string>
#include <utility>

/// What the upper camp asks of features that come and go: events, passes, films. Each of them sets its own answer when it
/// begins, and dispatches `onChanged` when it differs; until then there is nothing of it in the camp.
struct CampSurroundings {
    static inline std::function<bool()> isTutorialCamp; // the first one, which looks different
    // the quest and the step from which he follows the hero
    static inline std::function<std::pair<int, int>()> companionQuest;
    // the person who buys materials this week; 0: nobody
    static inline std::function<int()> materialSeller;
    static inline std::function<std::string()> particleEffect; // of the week, "" for none
    // there is something to clear, and it costs less this week
    static inline std::function<bool()> isDebrisDiscount;

    struct OfferWall {
        int npcId = 0; // 0: he isn't here
        bool promoted = false;
    };
    static inline std::function<OfferWall()> offerWall;

    struct StoryPass {
        bool active = false, finished = false;
        int remaining = 0, unclaimed = 0; // seconds, rewards
        double progress = 0; // 0 to 1 of the way to the next reward
    };
    static inline std::function<StoryPass()> storyPass;

    /// The wheel of lucky cards, which a film turns.
    struct LuckyCards {
        bool running = false, canShow = false, limitReached = false, isReady = false;
        int cooldown = 0, untilReset = 0, bonuses = 0; // seconds, seconds, turns that are owed
    };
    static inline std::function<LuckyCards()> luckyCards;

    static inline std::function<bool()> hasAchievements, isAchievementWaiting;
    static inline GCallback0 onChanged;
};
