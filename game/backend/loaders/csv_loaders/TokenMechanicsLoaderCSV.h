#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Which tokens the player gets for doing something.
class TokenMechanicsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getType(int id) { return getValueString(id, _index_type); }    // what was done, as ItemType names it
    int getTokenId(int id) { return getValueInt(id, _index_token_id); }

private:
    Column _index_type{this, "type"};
    Column _index_token_id{this, "token_id"};
};
