#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/IObjectLoader.h"

/// Tokens: things that quests and events ask for.
class TokensLoaderCSV : public DefinitionLoaderCSVBaseClass, public IObjectLoader {
public:
    int getVisibility(int id) { return getValueInt(id, _index_visibility); }   // 1: the player may see it
    std::string getNameLoc(int id) override { return getValueString(id, _index_name_loc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    std::string getDesc(int id) { return getValueString(id, _index_desc); }
    int getEventId(int id) { return getValueInt(id, _index_event_id); }        // 0: of no event
    int getQuestId(int id) { return getValueInt(id, _index_quest_id); }        // below 1: of no quest

private:
    Column _index_visibility{this, "visibility"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_event_id{this, "event_id"};
    Column _index_desc{this, "desc"};
    Column _index_quest_id{this, "quest_id"};
};
