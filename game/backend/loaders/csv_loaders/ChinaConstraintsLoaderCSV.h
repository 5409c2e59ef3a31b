#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Constraints of one market, by key.
class ChinaConstraintsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getKey(int id) { return getValueString(id, _index_key); }
    std::string getValue(int id) { return getValueString(id, _index_value); }
    std::string getValueForKey(const std::string& key);    // of the first row with that key; "": none

private:
    Column _index_key{this, "key"};
    Column _index_value{this, "value"};
};
