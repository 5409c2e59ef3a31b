#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// How much of a material there is in a whole event.
class EventMaterialTotalsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getEventId(int id) { return getValueInt(id, _index_event_id); }
    int getMaterialId(int id) { return getValueInt(id, _index_material_id); }
    bool getIsUnlimited(int id) { return getValueInt(id, _index_is_unlimited) == 1; }
    int getAmount(int id) { return getValueInt(id, _index_amount); }

private:
    Column _index_event_id{this, "event_id"};
    Column _index_material_id{this, "material_id"};
    Column _index_is_unlimited{this, "is_unlimited"};
    Column _index_amount{this, "amount"};
};
