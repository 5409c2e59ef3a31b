#pragma once
#include "engine/GCallback.h"
#include "game/backend/loaders/csv_loaders/GlobalContractsLoaderCSV.h"

class InventoryManager;

/// How far one region is.
struct GlobalContractRegionStats {
    const GlobalContractRegionDef* definition = nullptr; // the contract holds it
    int progress = 0, level = 0; // given so far; the last milestone that was reached
    int rank = 0; // 1 to 3; 0: no place
    int completed_at = 0; // the server's seconds; 0: not yet
    double globalProgress = 0; // from 0 to 1
    int personalAchievementId = 0, ticketQuestId = 0; // of the player's own region

    void setProgress(int value);
    double getGlobalProgressPercentRounded() const; // with one decimal, cut
};

/// The builder event that a player takes part in, for one region.
class GlobalContract : public Object {
public:
    GlobalContract(int defId, int regionId, int eventId, int eventFinished, GlobalContractRegions regions);
    const int def_id, region_id, event_id;

    GlobalContractRegionStats& getPlayersRegionContractStats(); // his own
    const std::vector<GlobalContractRegionStats>& getAllRegionContractStats(); // the best first
    void setRegionProgress(int regionId, int progress, int completedAt);
    int getStoryRemainingTime() const; // seconds
    bool canExchangeResources(const InventoryManager& inventory); // he has a whole stack

    /// He gave more than so many of a hundred; -1: nobody knows yet.
    int getMyDonatePercentInTop() const { return _myDonatePercentInTop; }
    void setMyDonatePercentInTop(int value);
    GCallback0 onMyDonatePercentInTop;

private:
    void handleRegionStatsDirty();
    GlobalContractRegions _regions;
    std::vector<GlobalContractRegionStats> _region_contract_stats;
    int _event_finished, _myDonatePercentInTop = -1;
    bool _regionStatsDirty = false;
};
