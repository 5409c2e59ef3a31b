#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"

/// What lies under the rubble of one slot.
class CampUndrgLinesLootLoaderCSV : public ItemsLoaderCSV {
public:
    IntColumn getSlot{this, "slot"};
};

/// The lower camp's lines, one a row.
class CampsUndrgLinesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getLineId{this, "line_id"};
    TextColumn getOrientation{this, "orientation"};
    IntColumn getReqRope{this, "req_rope"};
    IntsColumn getLoots{this, "loot"};
};

/// The lower camp. Lines are asked for by the id that the server uses, see `InventoryManager::DEBRIS_BUILDLINE_IDS`.
class CampsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    CampsLoaderCSV();
    int getUndrgLinesDefId(int lineId); // its row; 0: none
    /// "left": loot counts the slots from the other end.
    std::string getUndrgLinesOrientation(int lineId) {
        return _undrgLinesLoaderCSV->getOrientation(getUndrgLinesDefId(lineId));
    }
    int getUndrgLinesReqRope(int lineId) { return _undrgLinesLoaderCSV->getReqRope(getUndrgLinesDefId(lineId)); }
    std::vector<ItemDef> getUndrgLinesLoot(int lineId, int slot);

private:
    Column _index_undrg_lines{this, "undrg_lines"};
    Ref<CampsUndrgLinesLoaderCSV> _undrgLinesLoaderCSV;
    Ref<CampUndrgLinesLootLoaderCSV> _undrgLinesLootLoaderCSV;
};
