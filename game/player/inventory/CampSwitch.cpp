#include "game/player/inventory/CampSwitch.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/EventAggregator.h"

/// The buildings that stand there now give his energy.
void switchCamp(Core& core) {
    DataManager& data = *core.getDataManager();
    data.setCampState(data.getCampStateInactive());
    data.switchCamp();
    core.getInventoryManager()->refreshStaminaStats();
    core.getEventAggregator()->Trigger(CampSwitched{});
}
