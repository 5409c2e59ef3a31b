#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"

/// What lies under the rubble of one slot.
class CampUndrgLinesLootLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getAmount(int id) { return getValueInt(id, _index_amount); }
    int getSlot(int id) { return getValueInt(id, _index_slot); }

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_slot{this, "slot"};
};

/// The lower camp's lines, one a row.
class CampsUndrgLinesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getLineId(int id) { return getValueInt(id, _index_line_id); }
    std::string getOrientation(int id) { return getValueString(id, _index_orientation); }
    int getReqRope(int id) { return getValueInt(id, _index_req_rope); }
    const std::vector<int>& getLoots(int id) { return getValueVectorInt(id, _index_loot); }

private:
    Column _index_line_id{this, "line_id"};
    Column _index_orientation{this, "orientation"};
    Column _index_req_rope{this, "req_rope"};
    Column _index_loot{this, "loot"};
};

/// The lower camp. Lines are asked for by the id that the server uses, see `InventoryManager::DEBRIS_BUILDLINE_IDS`.
class CampsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    CampsLoaderCSV();
    int getUndrgLinesDefId(int lineId);                    // its row; 0: none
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
