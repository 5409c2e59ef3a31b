#include "game/player/inventory/CampRope.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/CampsLoaderCSV.h"
#include "game/player/inventory/InventoryManager.h"

int CampRope::getLevelFor(const Core& core, int rows) {
    if (rows < 3 || rows > 4) return 0;
    const InventoryManager& owned = *core.getInventoryManager();
    int line = owned.getActiveBuildlineId(2 * rows - 3); // there are two of each height
    return owned.getRopeId() < core.getLoadersManager()->getCampLoader()->getUndrgLinesReqRope(line)
               ? FREE_ROPE_LEVELS[rows]
               : 0;
}
