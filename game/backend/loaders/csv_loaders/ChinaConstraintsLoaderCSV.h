#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Constraints of one market, by key.
class ChinaConstraintsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getKey{this, "key"};
    TextColumn getValue{this, "value"};
    std::string getValueForKey(const std::string& key); // of the first row with that key; "": none
};
