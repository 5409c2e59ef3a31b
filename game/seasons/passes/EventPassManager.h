#pragma once
#include "game/screens/rewards/EventPassXp.h"
#include "game/seasons/passes/PassManager.h"

class StoriesManager;
struct HeroActed;

/// The pass of one event, or of one tower.
class EventPassInstance : public PassInstance {
public:
    EventPassInstance(int eventId, int towerId, bool usingXPprogress, Core* core, int passId, int endAt,
                      GCallback1<int>& progressChanged, GCallback1<int>& premiumBought)
        : PassInstance(core, passId, endAt, progressChanged, premiumBought), _eventId(eventId), _towerId(towerId),
          _usingXPprogress(usingXPprogress) {}
    int getEventId() const { return _eventId; }
    int getTowerId() const { return _towerId; } // 0: none
    // digging and finds in the event's mines count
    bool isUsingXPprogress() const { return _usingXPprogress; }
    int getStartedRegion() const override;
    int getRemainingTime() const override;
    PassType getType() const override { return _towerId ? PassType::TOWER : PassType::EVENT; }

protected:
    void confirmPassRewardOnBackend(int clientSeed) override;
    void sendChestOpened(const ObjectDiffTrackingData& diff) override {
        DWHEvents::sendEventPassChestOpened(getPassId(), getCurrentProgress(), diff);
    }
    void sendLevel(int level) override { DWHEvents::sendEventEventPassLevel(level, getPassId(), getCurrentProgress()); }
    void sendChestAvailable() override {
        DWHEvents::sendEventPassChestAvailable(getPassId(), getCurrentProgress(), isPremium());
    }
    void sendView() override { DWHEvents::sendEventPassView(getPassId()); }

private:
    int _eventId, _towerId;
    bool _usingXPprogress;
};

/// What the server knows of one event pass of the player.
struct EventPassBackendData {
    int eventPassId = 0, eventPassPremium = 0, eventPassXp = 0;
    std::vector<int> eventPassClaimedRewards, eventPassClaimedPremiumRewards;
};

/// The passes of events and towers: each begins and ends with its event.
class EventPassManager : public PassManager, public EventPassXp {
public:
    void readProfile(const Dynamic& profile) override;
    void init(Core* core);
    int getFirstPassId() const override; // that of an event, not of a tower
    int getEventPassId() const { return _eventPassId; } // of the present event; -1: it is over
    EventPassInstance* getEventPassByEventId(int eventId) const; // an active one, or null
    int getEventId(int passId) const;
    bool isXPEventPassActive() const override;
    bool isActivePassAndCorrectXPEvent(int eventId) const override;
    bool allowEventpassXPRewardsByEventId(int eventId) const override;
    bool canShowEventIcon(int passId) const; // in the camp, and in the event's mines

    // in a pass that has ended
    bool hasUnclaimedRewards() const { return _hasUnclaimedRewards; }

    /// Experience for the pass of that event, if it counts any. False: nobody counted it.
    bool addXp(int eventId, int amount);

private:
    void initEligibleEventPass(int eventId, int passId, int endAt, bool finished);
    void createInstance(int eventId, int passId, int endAt, bool finished);
    void storyStarted(int eventId);
    void storyEnded(int eventId);
    void storySaleEnded(int eventId);
    void heroActed(const HeroActed& event);
    int passOf(int eventId) const;
    std::vector<int> _XPeventPassEndedDuringSession;
    std::vector<EventPassBackendData> _eventPassList;
    bool _hasUnclaimedRewards = false;
    int _eventPassId = 0;
};
