#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Gems that are sold for real money. A row's id is what the game server calls the purchase.
class ProductsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getAppleInappId(int id) { return getValueString(id, _index_apple_inapp_id); }
    std::string getGoogleInappId(int id) { return getValueString(id, _index_google_inapp_id); }
    std::string getSamsungInappId(int id) { return getValueString(id, _index_samsung_inapp_id); }
    std::string getAmazonInappId(int id) { return getValueString(id, _index_amazon_inapp_id); }
    int getPicture(int id) { return getValueInt(id, _index_picture); }
    // comes with the player's very first purchase
    int getBonusUsable(int id) { return getValueInt(id, _index_bonus_usable); }
    int getGems(int id) { return getValueInt(id, _index_gems); }
    // on top while a gem sale lists it
    int getMobileBonusGems(int id) { return getValueInt(id, _index_mobile_bonus); }
    int getSelected(int id) { return getValueInt(id, _index_selected); }               // 1: the popular one

private:
    Column _index_apple_inapp_id{this, "apple_inapp_id"};
    Column _index_google_inapp_id{this, "google_inapp_id"};
    Column _index_samsung_inapp_id{this, "samsung_inapp_id"};
    Column _index_amazon_inapp_id{this, "amazon_inapp_id"};
    Column _index_picture{this, "picture"};
    Column _index_bonus_usable{this, "bonus_usable"};
    Column _index_gems{this, "gems"};
    Column _index_selected{this, "selected"};
    Column _index_mobile_bonus{this, "mobile_bonus"};
};
