#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/IObjectLoader.h"

/// Tokens: things that quests and events ask for.
class TokensLoaderCSV : public DefinitionLoaderCSVBaseClass, public IObjectLoader {
public:
    IntColumn getVisibility{this, "visibility"}; // 1: the player may see it
    std::string getNameLoc(int id) override { return getValueString(id, _index_name_loc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    TextColumn getDesc{this, "desc"};
    IntColumn getEventId{this, "event_id"}; // 0: of no event
    IntColumn getQuestId{this, "quest_id"}; // below 1: of no quest

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
};
