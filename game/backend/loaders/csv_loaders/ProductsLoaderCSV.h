#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Gems that are sold for real money. A row's id is what the game server calls the purchase.
class ProductsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getAppleInappId{this, "apple_inapp_id"};
    TextColumn getGoogleInappId{this, "google_inapp_id"};
    TextColumn getSamsungInappId{this, "samsung_inapp_id"};
    TextColumn getAmazonInappId{this, "amazon_inapp_id"};
    IntColumn getPicture{this, "picture"};
    // comes with the player's very first purchase
    IntColumn getBonusUsable{this, "bonus_usable"};
    IntColumn getGems{this, "gems"};
    // on top while a gem sale lists it
    IntColumn getMobileBonusGems{this, "mobile_bonus"};
    IntColumn getSelected{this, "selected"}; // 1: the popular one
};
