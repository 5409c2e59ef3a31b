#include "game/player/inventory/CampRope.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/CampsLoaderCSV.h"
#include "game/player/inventory/InventoryManager.h"

bool CampRope::reaches(const Core& core, int line) {
    const InventoryManager& owned = *core.getInventoryManager();
    return owned.getRopeId() >=
           core.getLoadersManager()->getCampLoader()->getUndrgLinesReqRope(owned.getActiveBuildlineId(line));
}

int CampRope::getLevelFor(const Core& core, int rows) {
    int line = 2 * rows - 3; // the first of two that are so high
    return rows < 3 || rows > 4 || reaches(core, line) ? 0 : FREE_ROPE_LEVELS[rows];
}

int CampRope::countRubble(const Core& core) {
    int covered = 0, line = 0;
    for (int open : core.getInventoryManager()->getDebrisInstance())
        if (reaches(core, ++line)) covered += InventoryManager::DEBRIS_SLOTS_PER_LINE - open;
    return covered;
}
