#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// How much of a material there is in a whole event.
class EventMaterialTotalsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getEventId{this, "event_id"};
    IntColumn getMaterialId{this, "material_id"};
    FlagColumn getIsUnlimited{this, "is_unlimited"};
    IntColumn getAmount{this, "amount"};
};
