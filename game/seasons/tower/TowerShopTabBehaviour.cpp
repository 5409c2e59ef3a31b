#include "game/seasons/tower/TowerShopTabBehaviour.h"
#include "base/Register.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/seasons/tower/TowerEventManager.h"

static const Register<TowerShopTabBehaviour, EventShopTab> shop("TowerShopTabBehaviour");

int TowerShopTabBehaviour::getEventId() const { return TowerEventManager::current().getEventId(); }

/// The tower's energy is worth nothing once it is over; the usual one is.
std::string TowerShopTabBehaviour::getLockedText(const SaleItemStruct& sale) const {
    bool isForTower =
        sale.sale_type.starts_with("special_energy") && sale.sale_object_id == EnergyManagers::TOWER_ENERGY;
    return TowerEventManager::current().isFinished() && isForTower ? LocalizationManager::trans("GUI3789") : "";
}
