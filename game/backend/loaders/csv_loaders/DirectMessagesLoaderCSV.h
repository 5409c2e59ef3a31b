#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Messages to single players: the server names them by their ids here.
class DirectMessagesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // "survey", or an ordinary one
    std::string getMessageType(int id) { return getValueString(id, _index_message_type); }
    std::string getMessageLoc(int id) { return getValueString(id, _index_message_loc); }
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }   // of its reward; 0: none
    int getAmount(int id) { return getValueInt(id, _index_amount); }
    int getShowLimit(int id) { return getValueInt(id, _index_show_limit); }   // so often a survey is offered
    std::string getType(int id) { return getValueString(id, _index_type); }
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    // of a survey; "{player_id}" in it is replaced
    std::string getFormUrl(int id) { return getValueString(id, _index_form_url); }

private:
    Column _index_message_type{this, "message_type"};
    Column _index_message_loc{this, "message_loc"};
    Column _index_object_id{this, "object_id"};
    Column _index_amount{this, "amount"};
    Column _index_show_limit{this, "show_limit"};
    Column _index_type{this, "type"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_form_url{this, "form_url"};
};
