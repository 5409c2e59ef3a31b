#pragma once
#include "game/player/unlocks/CampGuest.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/seasons/passes/PassManager.h"
#include <map>
#include <optional>

struct HeroActed;

/// A pass of the main story.
class StoryPassInstance : public PassInstance {
public:
    StoryPassInstance(Core* core, int passId, int endAt, int region, GCallback1<int>& progressChanged,
                      GCallback1<int>& premiumBought)
        : PassInstance(core, passId, endAt, progressChanged, premiumBought), _startedRegionId(region) {}
    int getStartedRegion() const override { return _startedRegionId; }
    int getRemainingTime() const override;
    PassType getType() const override { return PassType::STORY; }

protected:
    void confirmPassRewardOnBackend(int clientSeed) override;
    void sendChestOpened(const ObjectDiffTrackingData& diff) override {
        DWHEvents::sendStoryPassChestOpened(getPassId(), getCurrentProgress(), diff);
    }
    void sendLevel(int level) override { DWHEvents::sendStoryPassLevel(level, getPassId(), getCurrentProgress()); }
    void sendChestAvailable() override {
        DWHEvents::sendStoryPassChestAvailable(getPassId(), getCurrentProgress(), isPremium());
    }
    void sendView() override { DWHEvents::sendStoryPassView(getPassId()); }

private:
    int _startedRegionId;
};

/// The pass of the main story: it runs for some weeks, and counts a thing that digging in the story's mines brings.
class StoryPassManager : public PassManager, public MineGuest, public CampGuest {
public:
    GCallback1<int> onPassStarted, onPassEnded; // its id

    void init(Core* core);
    void update() override;
    int getFirstPassId() const override; // also of one that is over
    int getStoryPassId(bool includeFinished = true, bool includePrepared = false) const;
    std::optional<ItemDef> getCollectItem(bool includePrepared = false) const;
    std::optional<ItemDef> getThingToDigFor() const override;
    int getActiveRemainingTime() const;
    bool isPassActiveOrFinished() const { return !getAllInstances().empty(); }
    /// The one that ended last: its rewards can be taken, though the next may run already. Null: none has ended.
    PassInstance* getEndedPass() const { return _finishedPassList.empty() ? nullptr : _finishedPassList.back().get(); }
    bool isPassFinished() const { return _activePassList.empty() && !_finishedPassList.empty(); }
    bool CanShowEndedPopup() const { return _showEndedPopup; } // one has ended, and nobody has told him yet
    void OnEndedPopupShown() { _showEndedPopup = false; }

    // What the camp asks
    StoryPass getStoryPass() override;

private:
    struct Planned {
        int id, passId, start, end, requirementQuestId;
    };
    bool isReady(int quest) const;
    void start(const Planned& planned);
    void createInstance(int passId, int endAt, int regionId, int progress,
                        const std::map<int, std::vector<int>>& claimed);
    void tellOthers();
    void passEnded();
    void screenChanged();
    void heroActed(const HeroActed& event);
    void itemChanged(const std::string& itemType, int itemId, int change);
    std::vector<Planned> _availableGamePassEvents; // will begin today, or wait for a quest
    bool _showEndedPopup = false;
};
