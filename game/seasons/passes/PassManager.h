#pragma once
#include "game/managers/GameManagerInstance.h"
#include "game/seasons/passes/PassInstance.h"

/// The player's passes of one kind. A finished one gains no more progress, but its rewards can still be taken while the
/// event's shop is open.
class PassManager : public GameManagerInstance {
public:
    GCallback1<int> onPassPremiumBought, onProgressChanged; // with the pass's id

    PassInstance* getPassById(int passId, bool includeFinished = true) const; // 0: the first one; null: he has none
    virtual int getFirstPassId() const;
    std::vector<PassInstance*> getAllInstances() const; // the active ones first
    bool isAnyPassActive() const { return !_activePassList.empty(); }
    void addProgress(int amount, int passId); // of an active one

    /// Tells the server that a level's reward was taken; the caller has credited it. `placement`: of the film that doubled it.
    void claimReward(PassInstance& pass, int levelIndex, const PassMilestoneRewardDef& reward,
                     const std::string& placement = "");
    /// The server draws the same reward from the same seed.
    int getChestSeed(PassInstance& pass) const;

    // Its premium track in the store, see PassPurchases.cpp
    static std::string getPassCost(PassType type, int passId);
    static bool buy(PassType type, int passId); // false: it can't be bought now
    static bool isProcessingPurchase(PassType type, int passId); // or any other: it can't be bought meanwhile
    static inline GCallback0 onPurchaseChanged; // one has begun or ended, or its price is known

protected:
    void dispose_protected() override;
    WeakRef<Core> _core;
    std::vector<Ref<PassInstance>> _activePassList, _finishedPassList;
};
