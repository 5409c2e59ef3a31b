#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"

/// The rewards of mails, a line each.
class MailRewardsLoaderCSV : public ItemsLoaderCSV {};

/// What the mails say that the server sends: it names them by their ids here.
class MailLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    MailLoaderCSV() { addSubmodule(_rewardsLoader.get(), "mails_rewards"); }
    // normal, info, system, gift, survey, community_selection, event, event_free, event_shop
    TextColumn getMessageType{this, "message_type"};
    // takes the place of any other title
    TextColumn getHeaderLoc{this, "header_loc"};
    TextColumn getMessageLoc{this, "message_loc"};
    TextColumn getButtonLoc{this, "button_loc"};
    TextColumn getMobileAsset{this, "mobile_asset"};
    // all, mobile, or names of platforms
    TextColumn getPlatform{this, "platform"};
    IntColumn getEventId{this, "event_id"};
    // an address; "{player_id}" in it is replaced
    TextColumn getPrimaryButtonTarget{this, "primary_button_target"};
    IntColumn getSpecialWeekId{this, "special_week_id"};
    FlagColumn isImportant{this, "important"};
    std::vector<ItemDef> getRewards(int id);

private:
    Column _index_rewards{this, "rewards"};
    Ref<MailRewardsLoaderCSV> _rewardsLoader = make<MailRewardsLoaderCSV>();
};
