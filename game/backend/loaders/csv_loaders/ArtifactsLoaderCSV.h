#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/IObjectLoader.h"

/// The pieces that treasures are made of.
class ArtifactsLoaderCSV : public DefinitionLoaderCSVBaseClass, public IObjectLoader {
public:
    std::string getNameLoc(int id) override { return getValueString(id, _index_name_loc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    IntColumn getColId{this, "col_id"}; // its treasure
    // a location, or "_" and a filter of the map
    TextColumn getFoundIn{this, "found_in"};
    IntColumn getEventPassXP{this, "eventpass_xp"};

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
};
