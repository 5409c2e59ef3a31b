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
    std::string getMessageType(int id) { return getValueString(id, _index_message_type); }
    // takes the place of any other title
    std::string getHeaderLoc(int id) { return getValueString(id, _index_header_loc); }
    std::string getMessageLoc(int id) { return getValueString(id, _index_message_loc); }
    std::string getButtonLoc(int id) { return getValueString(id, _index_button_loc); }
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    // all, mobile, or names of platforms
    std::string getPlatform(int id) { return getValueString(id, _index_platform); }
    int getEventId(int id) { return getValueInt(id, _index_event_id); }
    // an address; "{player_id}" in it is replaced
    std::string getPrimaryButtonTarget(int id) { return getValueString(id, _index_primary_button_target); }
    int getSpecialWeekId(int id) { return getValueInt(id, _index_special_week_id); }
    bool isImportant(int id) { return getValueInt(id, _index_important) == 1; }
    std::vector<ItemDef> getRewards(int id);

private:
    Column _index_message_type{this, "message_type"};
    Column _index_header_loc{this, "header_loc"};
    Column _index_message_loc{this, "message_loc"};
    Column _index_button_loc{this, "button_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_platform{this, "platform"};
    Column _index_event_id{this, "event_id"};
    Column _index_primary_button_target{this, "primary_button_target"};
    Column _index_rewards{this, "rewards"};
    Column _index_important{this, "important"};
    Column _index_special_week_id{this, "special_week_id"};
    Ref<MailRewardsLoaderCSV> _rewardsLoader = make<MailRewardsLoaderCSV>();
};
