#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/IObjectLoader.h"

/// The pieces that treasures are made of.
class ArtifactsLoaderCSV : public DefinitionLoaderCSVBaseClass, public IObjectLoader {
public:
    std::string getNameLoc(int id) override { return getValueString(id, _index_name_loc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    int getColId(int id) { return getValueInt(id, _index_col_id); }            // its treasure
    // a location, or "_" and a filter of the map
    std::string getFoundIn(int id) { return getValueString(id, _index_found_in); }
    int getEventPassXP(int id) { return getValueInt(id, _index_eventpass_xp); }

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_col_id{this, "col_id"};
    Column _index_found_in{this, "found_in"};
    Column _index_eventpass_xp{this, "eventpass_xp"};
};
