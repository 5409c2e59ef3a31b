#pragma once
#include "game/backend/ServerAlarm.h"
#include "game/backend/loaders/csv_loaders/CraftingEventLoaderCSV.h"
#include "game/backend/records/ItemDef.h"
#include "game/managers/GameManagerInstance.h"
#include "game/player/unlocks/MineGuest.h"
#include <optional>
#include <vector>

class Core;
class StoryDef;

struct CraftingEventDef {
    int def_id = 0, event_id = 0;
    ItemDef reward; // for every few mines
};

/// An event in which the player makes things from what its mines hold, and trades them in its shop. Each mine that he
/// finishes counts towards a reward. Two days before the end the mines close; crafting and the shop go on.
class CraftingEventManager : public GameManagerInstance, public MineGuest {
public:
    static constexpr int PROGRESS_LOCK_DURATION = CraftingEventLoaderCSV::PROGRESS_LOCK_DURATION;
    static constexpr int PROGRESS_REWARD_STEP = 5; // mines for a reward

    static CraftingEventManager& current(); // of the session that runs
    void init(Core* core);
    // null: none runs
    const CraftingEventDef* getActiveCraftingEvent() const {
        return _activeCraftingEvent ? &*_activeCraftingEvent : nullptr;
    }
    std::vector<int> getCraftingEventMaterialIds() const;
    int countReady() const; // what was made and waits for him

    // Its time, in seconds
    int getStoryRemainingTime() const;
    bool isCraftingEventProgressUnlocked() const { return getStoryRemainingTime() > PROGRESS_LOCK_DURATION; }
    int getRemainingTimeToShow() const; // until the mines close, then until the end
    bool closes(int locationId) const override;
    bool closesMinesOf(int eventId) const override;
    int getTimeToDig(int eventId) const override {
        return _activeCraftingEvent && _activeCraftingEvent->event_id == eventId ? getRemainingTimeToShow() : 0;
    }

    // Progress
    void mineFinished(int eventId) override; // of any event
    int getCraftingEventProgress() const { return _progress; }
    int getNextRewardProgress() const { return (_claimed + 1) * PROGRESS_REWARD_STEP; }
    bool canClaimReward() const { return _activeCraftingEvent && _progress >= getNextRewardProgress(); }
    void claimReward();

private:
    void checkStory(const StoryDef& story);
    void storyStarted(int eventId);
    void storyEnded(int eventId);
    WeakRef<Core> _core;
    std::optional<CraftingEventDef> _activeCraftingEvent;
    int _progress = 0, _claimed = 0;
    ServerAlarm _minesClose;
};
