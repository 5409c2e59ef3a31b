#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Other games that players are told of, with gems for a look at them.
class CrossPromoLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getStoreLink(int id);                      // of the store that this build belongs to; "": none
    std::string getTitleLoc(int id) { return getValueString(id, _index_title_loc); }
    std::string getDescriptionLoc(int id) { return getValueString(id, _index_description_loc); }
    std::string getRewardTextLoc(int id) { return getValueString(id, _index_reward_text_loc); }
    std::string getPlayButtonLoc(int id) { return getValueString(id, _index_play_button_loc); }
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    int getRewardGems(int id) { return getValueInt(id, _index_reward_gems); }

private:
    Column _index_title_loc{this, "title_loc"};
    Column _index_description_loc{this, "description_loc"};
    Column _index_reward_text_loc{this, "reward_text_loc"};
    Column _index_play_button_loc{this, "play_button_loc"};
    Column _index_google_play_link{this, "google_play_link"};
    Column _index_huawei_link{this, "huawei_link"};
    Column _index_apple_link{this, "apple_link"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_reward_gems{this, "reward_gems"};
};
