#pragma once
#include "game/player/energy/EnergyManagers.h"

/// The usual energy. One unit comes at a time, as often as the camp's buildings make it.
class StaminaManager : public AbstractGameObject, public IEnergyManager {
public:
    StaminaManager(DataManager* dataManager, LoadersManager* loadersManager, GlobalTaskManager* globalTaskManager,
                   InventoryManager* inventoryManager);
    void initStamina(); // from the profile
    void update();
    GCallback2<int, bool> onStaminaChanged;

    int getMaxEnergy() override { return _staminaMax; }
    int getEnergyRegen() override { return _staminaRegen; }
    bool hasFullEnergy() override { return _staminaMax > 0 && _staminaCurrent >= _staminaMax; }
    double getCurrentEnergy(bool withRevalidate = false) override;
    int getEnergyBaseRegen() override { return _staminaBaseRegen; }
    void setEnergyRegen(int value) override { _staminaRegen = value; } // from the next update on
    void addEnergy(int amount, const std::string& reason) override; // may go beyond the limit
    void removeEnergy(int amount, const std::string& reason) override;
    int getEnergyFinishTime() override;
    void pause() override { _staminaPaused = true; } // only its countdown stands still
    void unpause() override { _staminaPaused = false; }
    bool isPaused() override { return _staminaPaused; }
    void switchBaseRegen(bool on) override;
    void setEnergyMax(int value) override { _staminaMax = value; }
    double getStaminaTime() const; // milliseconds since the last unit was due

private:
    void calculateCycle();
    void catchUp();
    void giveBack();
    void change(const std::string& reason, int value);
    void log(const std::string& reason, double value);
    void report(const std::string& refusal);
    WeakRef<DataManager> _dataManager;
    WeakRef<LoadersManager> _loadersManager;
    WeakRef<GlobalTaskManager> _globalTaskManager;
    WeakRef<InventoryManager> _inventoryManager;
    int _staminaRegen = 0, _staminaBaseRegen = 0, _staminaMax = 0;
    double _staminaTime = 0, _staminaCurrent = 0, _staminaCycle = 0; // milliseconds; a cycle of 0: none comes
    double _owedUntil = 0; // he waits for what he has eaten too early, in the time of `_staminaTime`
    std::vector<double> _gains; // when the last units came, in the time of `_staminaTime`
    bool _isLogged = false; // the server wants to know
    std::vector<std::string> _log;
    int _generated = 0; // since the last entry in the log
    bool _staminaPaused = false;
};
