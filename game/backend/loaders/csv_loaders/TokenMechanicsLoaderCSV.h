#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Which tokens the player gets for doing something.
class TokenMechanicsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getType{this, "type"}; // what was done, as ItemType names it
    IntColumn getTokenId{this, "token_id"};
};
