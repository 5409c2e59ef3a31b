#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Other games that players are told of, with gems for a look at them.
class CrossPromoLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getStoreLink(int id); // of the store that this build belongs to; "": none
    TextColumn getTitleLoc{this, "title_loc"};
    TextColumn getDescriptionLoc{this, "description_loc"};
    TextColumn getRewardTextLoc{this, "reward_text_loc"};
    TextColumn getPlayButtonLoc{this, "play_button_loc"};
    TextColumn getMobileAsset{this, "mobile_asset"};
    IntColumn getRewardGems{this, "reward_gems"};

private:
    Column _index_google_play_link{this, "google_play_link"};
    Column _index_huawei_link{this, "huawei_link"};
    Column _index_apple_link{this, "apple_link"};
};
