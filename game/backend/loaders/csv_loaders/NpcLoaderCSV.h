#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// All whom one can meet.
class NpcLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // "default": the usual figure
    std::string getSpineAsset(int id) { return getValueString(id, _index_spine_asset); }
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    std::string getMobileSoundAsset(int id) { return getValueString(id, _index_mobile_sound_asset); }
    // when no quest has something to say
    std::string getIdleText(int id) { return getValueString(id, _index_idle_text); }
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    std::string getOrientation(int id) { return getValueString(id, _index_orientation); }   // "left": as it is drawn
    int getRows(int id) { return getValueInt(id, _index_rows); }   // in tiles of a mine
    int getColumns(int id) { return getValueInt(id, _index_columns); }
    int getPickChild(int id) { return getValueInt(id, _index_pick_child); }   // not 0: a child that the hero picks up
    int getEventId(int id) { return getValueInt(id, _index_event_id); }
    // what it hands out
    const std::vector<int>& getPickToken(int id) { return getValueVectorInt(id, _index_pick_token, false); }
    const std::vector<int>& getPickAmount(int id) { return getValueVectorInt(id, _index_pick_amount, false); }
    bool getRemote(int id) { return getValueInt(id, _index_remote) != 0; }     // one talks to it from afar

private:
    Column _index_spine_asset{this, "spine_asset"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_mobile_sound_asset{this, "mobile_sound_asset"};
    Column _index_idle_text{this, "idle_text"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_orientation{this, "orientation"};
    Column _index_rows{this, "rows"};
    Column _index_columns{this, "columns"};
    Column _index_pick_child{this, "pick_child"};
    Column _index_event_id{this, "event_id"};
    Column _index_pick_token{this, "pick_token"};
    Column _index_pick_amount{this, "pick_amount"};
    Column _index_remote{this, "remote"};
};
