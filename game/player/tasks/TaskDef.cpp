#include "game/backend/records/TaskDef.h"
#include "game/player/energy/EnergyManagers.h"

void TaskDef::evaluateStaticProgress(const EnergyManagers& energy) {
    if (type == TASK_HAVE_REGEN) setProgress(energy.getEnergyRegen(EnergyManagers::STAMINA));
    if (type == TASK_HAVE_STORAGE) setProgress(energy.getMaxEnergy(EnergyManagers::STAMINA));
}
