#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "game/backend/records/ItemDef.h"
#include <map>
#include <string>

class DataManager;
class Dynamic;
class GlobalTaskManager;
class InventoryManager;
class LoadersManager;

/// One kind of energy. What a kind lacks stays as it is here.
class IEnergyManager {
public:
    virtual ~IEnergyManager() = default;
    virtual std::string getLootTextureId() { return "loot_energy_new_small"; }
    virtual int getMaxEnergy() { return 0; }
    virtual int getEnergyRegen() { return 0; } // units an hour
    virtual bool hasFullEnergy() { return false; }
    // true: with what came since the last tick
    virtual double getCurrentEnergy(bool /*withRevalidate*/ = false) { return 0; }
    virtual int getEnergyBaseRegen() { return 0; } // without buildings
    virtual void setEnergyRegen(int) {}
    virtual void addEnergy(int /*amount*/, const std::string& /*reason*/) {}
    virtual void removeEnergy(int /*amount*/, const std::string& /*reason*/) {}
    virtual int getEnergyFinishTime() { return 0; } // the server's time when it will be full
    virtual double getSecondsToFullEnergy() { return 0; }
    virtual void pause() {}
    virtual void unpause() {}
    virtual bool isPaused() { return false; }
    virtual void switchBaseRegen(bool) {}
    virtual void setEnergyMax(int) {}
};

/// Digging takes energy. Here is all of it, by its kind: the usual one, and that of the tower.
class EnergyManagers : public AbstractGameObject {
public:
    static constexpr int STAMINA = 0, TOWER_ENERGY = 1;

    void init(DataManager* dataManager, LoadersManager* loadersManager, GlobalTaskManager* globalTaskManager,
              InventoryManager* inventoryManager);
    /// The tower's energy, as the server keeps it. A new record replaces the earlier one.
    void setEventEnergy(const Dynamic& data);
    void update(); // twice a second

    /// The kind, and whether it only grew by itself.
    GCallback2<int, bool> onEnergyChanged;
    void dispatchStaminaChanged() { onEnergyChanged.dispatch(STAMINA, false); }

    // All take the kind. One that there is not now has no energy.
    std::string getLootTextureId(int id) const { return get(id).getLootTextureId(); }
    double getCurrentEnergy(int id, bool withRevalidate = false) const {
        return get(id).getCurrentEnergy(withRevalidate);
    }
    int getMaxEnergy(int id) const { return get(id).getMaxEnergy(); }
    int getEnergyMax(int id) const { return get(id).getMaxEnergy(); }
    void setEnergyMax(int id, int value) { get(id).setEnergyMax(value); }
    int getEnergyRegen(int id) const { return get(id).getEnergyRegen(); }
    int getEnergyBaseRegen(int id) const { return get(id).getEnergyBaseRegen(); }
    void setEnergyRegen(int id, int value) { get(id).setEnergyRegen(value); }
    bool hasFullEnergy(int id) const { return get(id).hasFullEnergy(); }
    double getSecondsToFullEnergy(int id) const { return get(id).getSecondsToFullEnergy(); }
    int getEnergyFinishTime(int id) const { return get(id).getEnergyFinishTime(); }
    void addEnergy(int id, int amount, const std::string& reason) { get(id).addEnergy(amount, reason); }
    void removeEnergy(int id, int amount, const std::string& reason) { get(id).removeEnergy(amount, reason); }
    void pause(int id) { get(id).pause(); }
    void unpause(int id) { get(id).unpause(); }
    bool isPaused(int id) const { return get(id).isPaused(); }
    void switchBaseRegen(int id, bool on) { get(id).switchBaseRegen(on); }
    ItemDef getItemDef(int id, int amount) const; // the energy as a thing, to show it

protected:
    void dispose_protected() override;

private:
    IEnergyManager& get(int id) const;
    void put(int id, Ref<AbstractGameObject> manager);
    WeakRef<LoadersManager> _loadersManager;
    std::map<int, Ref<AbstractGameObject>> _managers;
};
