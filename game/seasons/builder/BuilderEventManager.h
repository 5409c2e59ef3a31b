#pragma once
#include "game/backend/records/ItemDef.h"
#include "game/managers/GameManagerInstance.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/player/unlocks/MineGuest.h"
#include "game/seasons/builder/GlobalContract.h"
#include <optional>
#include <set>

class Core;
class MineLoader;

/// The builder event: the regions of the world compete for a contract. Players give a material, a stack at a time, get
/// another one for it, and push their region from one milestone to the next. The server knows how far each region is.
class BuilderEventManager : public GameManagerInstance, public CampGuest, public MineGuest {
public:
    void init(Core* core);

    // null: none
    GlobalContract* getFirstActiveContract() const {
        return _activeContracts.empty() ? nullptr : _activeContracts.front().get();
    }
    GlobalContract* getActiveContractByID(int id) const;
    bool isEventActive() const { return !_activeContracts.empty(); }
    int getEventId() const { return isEventActive() ? getFirstActiveContract()->event_id : 0; }
    std::string getNameLoc() const;
    std::string getHudIcon() const;
    void openUI(); // its screen, while it runs
    bool receive(int npcId) override; // its architect, in the camp
    bool openOwnScreen(int eventId) override;
    void floorReady(MineLoader* mine) override { openGates(mine); }
    void openGates(MineLoader* mine); // those that the region's milestones open there

    /// Gives a stack; false, and nothing has changed, if that can't be.
    bool exchangeContractMaterial(int contractId, int amount);
    /// The key of the region's mine that the player's own achievement pays at that level.
    std::optional<ItemDef> getTokenRewardForAchievementLevel(int level);

    // Asks the server; the callback comes when it has answered
    void refreshContractProgress(int contractId, const Callback<>& callback = {});
    void refreshGlobalContractStats();

    // Milestones light up once
    bool GetAnimationFlag(int milestoneIndex) const { return _reachedAnimations.contains(milestoneIndex); }
    void SetAnimationFlag(int milestoneIndex) { _reachedAnimations.insert(milestoneIndex); }

protected:
    void dispose_protected() override;

private:
    void storyStarted(int eventId);
    void storyEnded(int eventId);
    void initEligibleContract(int eventId, int regionId, int eventFinished);
    int getAchievementForMaterial(int materialId) const;
    int getTicketQuest(int materialId) const;
    void updateGlobalContractProgress(const Dynamic& reply);
    void parseGlobalContractStats(const Dynamic& reply);
    GlobalContractsLoaderCSV& table() const;

    WeakRef<Core> _core;
    std::vector<Ref<GlobalContract>> _activeContracts; // all screens show the first
    std::set<int> _reachedAnimations;
};
