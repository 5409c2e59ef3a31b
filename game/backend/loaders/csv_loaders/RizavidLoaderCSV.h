#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The gods of the pantheon: statues that the player puts together from tablets.
class RizavidLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getCategory(int id) { return getValueString(id, _index_category); } // the name of its region
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }
    int getLastQuest(int id) { return getValueInt(id, _index_last_quest); } // of its line of quests
    std::string getName(int id) { return getValueString(id, _index_name); }
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    std::string getMobileDesc(int id) { return getValueString(id, _index_mobile_desc); }
    // in the order of the statue's parts
    const std::vector<int>& getPieces(int id) { return getValueVectorInt(id, _index_pieces); }
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    std::string getBadgeAsset(int id) { return getValueString(id, _index_badge_asset); }

private:
    Column _index_category{this, "category"};
    Column _index_order_id{this, "order_id"};
    Column _index_last_quest{this, "last_quest"};
    Column _index_name{this, "name"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_desc{this, "desc"};
    Column _index_mobile_desc{this, "mobile_desc"};
    Column _index_pieces{this, "pieces"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_badge_asset{this, "badge_asset"};
};
