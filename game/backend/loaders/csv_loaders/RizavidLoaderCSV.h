#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The gods of the pantheon: statues that the player puts together from tablets.
class RizavidLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getCategory{this, "category"}; // the name of its region
    IntColumn getOrderId{this, "order_id"};
    IntColumn getLastQuest{this, "last_quest"}; // of its line of quests
    TextColumn getName{this, "name"};
    TextColumn getNameLoc{this, "name_loc"};
    TextColumn getMobileDesc{this, "mobile_desc"};
    // in the order of the statue's parts
    IntsColumn getPieces{this, "pieces"};
    TextColumn getMobileAsset{this, "mobile_asset"};
    TextColumn getBadgeAsset{this, "badge_asset"};

private:
    Column _index_desc{this, "desc"};
};
