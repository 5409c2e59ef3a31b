#pragma once
#include "game/backend/ServerAlarm.h"
#include "game/money/payments/IPackManager.h"

class DataManager;
class LoadersManager;
class ServerApi;

/// Asks the game server for the player's packs, and keeps them until their time is up.
class PackManagerServerApi : public IPackManager {
public:
    static constexpr int ENERGY_THRESHOLD_PACK_SERVER_PING_COOLDOWN = 1800; // seconds

    PackManagerServerApi(LoadersManager* loadersManager, DataManager* dataManager, ServerApi* serverApi);
    void init(const Dynamic& xml) override;
    void evaluatePacks(bool atLogin = false) override;
    bool isMaxBought(int id) const override;
    bool canShowPack() const override;
    const Packs& getActivePacks() const override { return _activePacks; }
    bool haveActivePacks() const override { return !_activePacks.empty(); }
    void buyPack(int id) override;
    event::Signal2<const Packs&, PacksLoaderCSV*>& onEvaluatePack() override { return _onEvaluatePack; }
    int getViewedPackCount() const override { return int(_packsViewed.size()); }
    const std::map<std::string, Packs>& getPacksMap() const override { return _packsMap; }
    const PackDef* getPackWithHighestDefId() const override;
    GCallback0& getPacksMapChangedSignal() override { return _packsMapChangedSignal; }
    Packs getPacksWithDefId(int defId) const override;

    void serverApiActivePack_completed(const Dynamic& reply);

private:
    void addPackBought(int id);
    void addPackViewed(int id);
    bool removeInactivePacks();
    void refreshMap();

    WeakRef<DataManager> _dataManager;
    WeakRef<LoadersManager> _loadersManager;
    WeakRef<ServerApi> _serverApi;
    Packs _activePacks; // in the server's order
    std::map<int, int> _packsBought; // how often each
    std::vector<int> _packsViewed;
    event::Signal2<const Packs&, PacksLoaderCSV*> _onEvaluatePack;
    GCallback0 _packsMapChangedSignal;
    ServerAlarm _nextEnd; // of a pack
    std::map<std::string, Packs> _packsMap;
};
