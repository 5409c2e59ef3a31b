#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Messages to single players: the server names them by their ids here.
class DirectMessagesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // "survey", or an ordinary one
    TextColumn getMessageType{this, "message_type"};
    TextColumn getMessageLoc{this, "message_loc"};
    IntColumn getObjectId{this, "object_id"}; // of its reward; 0: none
    IntColumn getAmount{this, "amount"};
    IntColumn getShowLimit{this, "show_limit"}; // so often a survey is offered
    TextColumn getType{this, "type"};
    TextColumn getMobileAsset{this, "mobile_asset"};
    // of a survey; "{player_id}" in it is replaced
    TextColumn getFormUrl{this, "form_url"};
};
