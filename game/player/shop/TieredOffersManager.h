#pragma once
#include "game/managers/GameManagerInstance.h"
#include <vector>

class Core;
class DataManager;
class TieredOffersLoaderCSV;
struct TieredOfferTierStruct;

/// The offer in tiers that runs for this player. One that he has seen or begun stays his, wherever he goes meanwhile.
class TieredOffersManager : public GameManagerInstance {
public:
    void readProfile(const Dynamic& profile) override;
    void revalidateOffers(Core& core);
    void update() override; // it ends with its time
    int getActiveOfferId() const; // 0: none, also once its time is over
    int getSpecialOfferFinishTime() const { return _tieredOfferFinishTime; } // of the active one; server seconds
    bool isBought(int tierId) const;
    bool isEveryTierBoughtForOffer(int offerId, TieredOffersLoaderCSV& table) const;
    // the next one to buy; null: none is left
    const TieredOfferTierStruct* getEligibleTier(TieredOffersLoaderCSV& table) const;
    void buyOffer(const TieredOfferTierStruct& tier); // tells the server
    void viewOffer(int offerId); // the first time it does

private:
    WeakRef<DataManager> _dataManager;
    std::vector<int> _boughtTiers, _viewedOffers;
    int _tieredOfferFinishTime = 0, _activeOfferId = 0;
};
