#pragma once
#include "base/Dynamic.h"
#include "engine/GCallback.h"
#include <utility>
#include <vector>

class Core;

/// A feature that has a say in the upper camp: the tutorial, a pass, films. It joins when it begins, and has left when it
/// is disposed. What nobody answers isn't there.
///
///     int person = CampGuest::ask(&CampGuest::getOfferWall).npcId;
class CampGuest {
public:
    virtual ~CampGuest() = default;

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
    static bool doesAnyReceive(int npcId);

    void joinCamp();
    static inline GCallback0 onChanged; // an answer differs from before

    /// The first answer that says something.
    template<class R> static R ask(R (CampGuest::*question)()) {
        for (const WeakRef<CampGuest>& guest : all())
            if (R answer = guest ? (guest.get()->*question)() : R(); !(answer == R())) return answer;
        return R();
    }

private:
    static std::vector<WeakRef<CampGuest>>& all();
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
