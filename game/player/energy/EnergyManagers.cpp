#include "game/player/energy/EnergyManagers.h"
#include "base/Dynamic.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/records/ItemType.h"
#include "game/player/energy/EventEnergyManager.h"
#include "game/player/energy/StaminaManager.h"

void EnergyManagers::init(DataManager* dataManager, LoadersManager* loadersManager,
                          GlobalTaskManager* globalTaskManager, InventoryManager* inventoryManager) {
    _loadersManager = loadersManager;
    Ref<StaminaManager> stamina =
        make<StaminaManager>(dataManager, loadersManager, globalTaskManager, inventoryManager);
    stamina->onStaminaChanged.add(bind(this, [this](int id, bool cycle) { onEnergyChanged.dispatch(id, cycle); }));
    put(STAMINA, stamina);
    stamina->initStamina(); // the inventory sets its limits through us
}

void EnergyManagers::setEventEnergy(const Dynamic& data) {
    Ref<EventEnergyManager> energy =
        make<EventEnergyManager>(_loadersManager ? _loadersManager->getEnergyLoader() : nullptr);
    energy->onEnergyChanged.add(bind(this, [this](int id, bool cycle) { onEnergyChanged.dispatch(id, cycle); }));
    energy->loadFromData(data);
    put(TOWER_ENERGY, energy);
    onEnergyChanged.dispatch(TOWER_ENERGY, false); // the counter shows it at once
}

void EnergyManagers::put(int id, Ref<AbstractGameObject> manager) {
    if (Ref<AbstractGameObject> earlier = std::exchange(_managers[id], manager)) earlier->dispose();
}

IEnergyManager& EnergyManagers::get(int id) const {
    static IEnergyManager none;
    auto found = _managers.find(id);
    return found == _managers.end() ? none : dynamic_cast<IEnergyManager&>(*found->second);
}

void EnergyManagers::update() {
    auto found = _managers.find(STAMINA);
    if (found != _managers.end()) static_cast<StaminaManager&>(*found->second).update();
    if (auto tower = _managers.find(TOWER_ENERGY); tower != _managers.end())
        static_cast<EventEnergyManager&>(*tower->second).revalidateEnergy();
}

ItemDef EnergyManagers::getItemDef(int id, int amount) const {
    return id == STAMINA ? ItemDef{ItemId::SYSTEM_STAMINA, ItemType::SYSTEM, amount}
                         : ItemDef{id, ItemType::ENERGY, amount};
}

void EnergyManagers::dispose_protected() {
    for (const auto& [id, manager] : std::exchange(_managers, {})) manager->dispose();
    AbstractGameObject::dispose_protected();
}
