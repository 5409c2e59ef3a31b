#pragma once
#include "client/log/DWHEvents.h"
#include "engine/GCallback.h"
#include "game/backend/records/PassDefs.h"

class Core;

/// One pass of the player: he collects something, and each level that this completes has a reward for all and one for
/// who has bought the premium track. Behind the last level a chest fills, again and again, for those who bought it.
class PassInstance : public Object {
public:
    PassInstance(Core* core, int passId, int endAt, GCallback1<int>& progressChanged, GCallback1<int>& premiumBought);

    // As the profile says
    void setData(std::vector<PassMilestoneDef> milestones, bool speedBonus);
    void setProgressAndPremium(int progress, bool premium);

    int getPassId() const { return _passId; }
    bool hasSpeedBonus() const { return _speedBonus; }
    int getEndAt() const { return _endAt; } // server's seconds
    std::vector<PassMilestoneDef>& getMilestones() { return _milestones; }
    bool isPremium() const { return _premium; }
    virtual int getStartedRegion() const { return 0; } // whose rewards he gets
    virtual int getRemainingTime() const { return 0; } // seconds
    virtual PassType getType() const = 0;

    // Progress
    int getCurrentProgress() const { return _progress; }
    int getProgressRequired() const { return _totalProgressRequired; } // up to the last level
    int getCurrentLevel() const { return _level; } // from 1
    int getAchievedLevel() const { return _level - 1 + _maxLevelReached; }
    int getCurrentLevelXp() const; // within the level
    int getCurrentLevelMaxXp() const;
    bool isMaxLevelReached() const { return _maxLevelReached; }
    bool milestoneReached(int levelIndex) const {
        return levelIndex + 1 < _level || (levelIndex + 1 == _level && _maxLevelReached);
    }
    /// To the next level, or behind the last one to the next chest.
    struct Way {
        int done, needed;
        std::string getText() const { return std::to_string(done) + "/" + std::to_string(needed); }
    };
    Way getWayToReward() const;
    double getRewardProgress() const; // 0 to 1 of that way
    void addProgress(int value);

    // Rewards
    PassMilestoneDef* getRecurrentLevel(); // null: it has no chest
    int getNumberOfUnclaimedChests();
    int getNumberOfUnclaimedRewards();
    int getNumberOfClaimedPremiumRewards();
    /// A taken reward was multiplied: the server doesn't tell it again, so this device remembers it for the track.
    void setFinalAmount(int levelIndex, int rewardIndex, int amount);
    // drawn from the chest's pool with that seed
    void claimRecurrentReward(const ItemDef& randomReward, int clientSeed);

    // The premium track
    void enablePremium();
    void addPremiumSpeedPotion(); // some passes come with quick boots until they end
    void onOpenUI() { sendView(); }

protected:
    // What the kinds of passes tell the server and the warehouse
    virtual void confirmPassRewardOnBackend(int clientSeed) = 0;
    virtual void sendChestOpened(const ObjectDiffTrackingData&) {}
    virtual void sendLevel(int /*level*/) {}
    virtual void sendChestAvailable() {}
    virtual void sendView() {}
    WeakRef<Core> _core;

private:
    void calculateCurrentLevel();
    std::string getMultipliedKey() const;
    void readMultiplied();
    double getCurrentObjectAmount(const ItemDef& reward) const;
    GCallback1<int>&_onProgressChanged, &_onPremiumBought; // the manager's
    std::vector<PassMilestoneDef> _milestones; // in their order, the chest last
    int _passId, _endAt, _progress = 0, _totalProgressRequired = 0, _maxLevel = 0, _level = 1;
    bool _premium = false, _maxLevelReached = false, _speedBonus = false;
};
