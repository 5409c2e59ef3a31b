#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/IObjectLoader.h"

/// Materials: what is dug up, made and paid with. Coins and gems are such.
class MaterialsLoaderCSV : public DefinitionLoaderCSVBaseClass, public IObjectLoader {
public:
    std::string getNameLoc(int id) override { return getValueString(id, _index_name_loc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    IntColumn getEventId{this, "event_id"}; // 0: of no event
    IntColumn getOrderId{this, "order_id"}; // its place in the storage
    TextColumn getDesc{this, "desc"};
    int getMaterialWithEventId(int eventId); // the first of that event; -1: none

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
};
