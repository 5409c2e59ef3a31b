#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// All whom one can meet.
class NpcLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // "default": the usual figure
    TextColumn getSpineAsset{this, "spine_asset"};
    TextColumn getMobileAsset{this, "mobile_asset"};
    TextColumn getMobileSoundAsset{this, "mobile_sound_asset"};
    // when no quest has something to say
    TextColumn getIdleText{this, "idle_text"};
    TextColumn getNameLoc{this, "name_loc"};
    TextColumn getOrientation{this, "orientation"}; // "left": as it is drawn
    IntColumn getRows{this, "rows"}; // in tiles of a mine
    IntColumn getColumns{this, "columns"};
    IntColumn getPickChild{this, "pick_child"}; // not 0: a child that the hero picks up
    IntColumn getEventId{this, "event_id"};
    // what it hands out
    const std::vector<int>& getPickToken(int id) { return getValueVectorInt(id, _index_pick_token, false); }
    const std::vector<int>& getPickAmount(int id) { return getValueVectorInt(id, _index_pick_amount, false); }
    bool getRemote(int id) { return getValueInt(id, _index_remote) != 0; } // one talks to it from afar

private:
    Column _index_pick_token{this, "pick_token"};
    Column _index_pick_amount{this, "pick_amount"};
    Column _index_remote{this, "remote"};
};
