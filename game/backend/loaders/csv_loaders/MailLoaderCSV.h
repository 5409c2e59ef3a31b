#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"

/// The rewards of mails, a line each.
class MailRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    ItemDef getReward(int id) {
        return {.object_id = getValueInt(id, _index_object_id),
                .type = getValueString(id, _index_type),
                .amount = getValueInt(id, _index_amount)};
    }

private:
    Column _index_type{this, "type"};
    Column _index_object_id{this, "object_id"};
    Column _index_amount{this, "amount"};
};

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
