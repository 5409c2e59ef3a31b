#pragma once
#include "base/Dynamic.h"
#include "base/Guests.h"
#include "engine/GCallback.h"
#include <utility>
#include <vector>

class Core;

/// A feature that has a say in the upper camp, as long as it lives: the tutorial, a pass, films. What nobody answers isn't
/// there.
///
///     int person = CampGuest::ask(&CampGuest::getOfferWall).npcId;
class CampGuest : public Guests<CampGuest> {
public:
    virtual bool isTutorialCamp() { return false; } // the first one, which looks different
    /// The quest and the step from which the dog follows the hero.
    virtual std::pair<int, int> getCompanionQuest() { return {}; }

    struct OfferWall {
        int npcId = 0; // 0: he isn't here
        bool promoted = false;
        bool operator==(const OfferWall&) const = default;
    };
    virtual OfferWall getOfferWall() { return {}; }

    struct StoryPass {
        bool active = false, finished = false;
        int remaining = 0, unclaimed = 0; // seconds, rewards
        double progress = 0; // 0 to 1 of the way to the next reward
        int done = 0, needed = 0; // of its stars, on that way
        std::string getCount() const { return std::to_string(done) + " / " + std::to_string(needed); }
        bool operator==(const StoryPass&) const = default;
    };
    virtual StoryPass getStoryPass() { return {}; }

    /// The wheel of lucky cards, which a film turns.
    struct LuckyCards {
        bool running = false, canShow = false, limitReached = false, isReady = false;
        int cooldown = 0, untilReset = 0, bonuses = 0; // seconds, seconds, turns that are owed
        bool operator==(const LuckyCards&) const = default;
    };
    virtual LuckyCards getLuckyCards() { return {}; }

    /// Somebody stands there for the feature, and leads to it. False: he talks like anybody else.
    virtual bool receive(int /*npcId*/) { return false; }

    static inline GCallback0 onChanged; // an answer differs from before
};

/// What opens when the player comes to the camp. Each feature tells its own, in its own source:
///
///     static const CampWelcome boxes([](Core& core, Dynamic data) { core.getPopupManager()->showDialog<..>(); });
struct CampWelcome {
    using Open = void (*)(Core& core, Dynamic data); // the screen's data: what led him there
    explicit CampWelcome(Open open, bool isAboutStories = false) : open(open), isAboutStories(isAboutStories) {
        all().push_back(this);
    }
    static std::vector<const CampWelcome*>& all();
    Open open;
    bool isAboutStories; // comes also when a story begins while he is there
};
