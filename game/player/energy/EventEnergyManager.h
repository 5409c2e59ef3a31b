#pragma once
#include "game/player/energy/EnergyManagers.h"

class EnergyLoaderCSV;

/// The tower's energy. It counts on the server's clock, with parts of a unit.
class EventEnergyManager : public AbstractGameObject, public IEnergyManager {
public:
    static constexpr int ENERGY_REM_DENOMINATOR = 1000000, ENERGY_REFRESH_MINIMAL_INTERVAL_MS = 300;
    explicit EventEnergyManager(EnergyLoaderCSV* loader);
    void loadFromData(const Dynamic& data); // null: there is none
    bool isRunning() const { return _energyId > 0; }
    GCallback2<int, bool> onEnergyChanged;

    int getMaxEnergy() override { return _energyMax; }
    int getEnergyRegen() override { return _energyRegen; }
    bool hasFullEnergy() override { return _energyMax > 0 && _energyCurrent >= _energyMax; }
    double getCurrentEnergy(bool = false) override { return _energyCurrent; }
    double getEnergyWithFraction() const { return _energyCurrent + _energyCurrentRem / ENERGY_REM_DENOMINATOR; }
    int getEnergyBaseRegen() override { return _energyBaseRegen; }
    void setEnergyRegen(int value) override;
    void addEnergy(int amount, const std::string& reason) override;
    void removeEnergy(int amount, const std::string& reason) override { addEnergy(-amount, reason); }
    int getEnergyFinishTime() override { return int(_fullEnergyRegeneratedAt); }
    double getSecondsToFullEnergy() override;
    void revalidateEnergy(); // what has come since: twice a second, and before each change
    int getMsForNextEnergy() const; // 0: it is full
    void setEnergyMax(int value) override;
    // Nobody pauses this kind
    void pause() override;
    void unpause() override { pause(); }
    void switchBaseRegen(bool) override { pause(); }

private:
    void setEnergyFinishTime();
    int _energyRegen = 0, _energyBaseRegen = 0, _energyMax = 0, _energyId = 0;
    double _lastReneratedAt = 0, _energyCurrent = 0, _energyCurrentRem = 0, _fullEnergyRegeneratedAt = 0;
    double _fullSince = 0; // if it became so by itself
    WeakRef<EnergyLoaderCSV> _loader;
};
