#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/IObjectLoader.h"

/// What can be eaten: for energy, or to be quicker for a while.
class UsablesLoaderCSV : public DefinitionLoaderCSVBaseClass, public IObjectLoader {
public:
    std::string getNameLoc(int id) override { return getValueString(id, _index_name_loc); }
    std::string getMobileAsset(int id) override { return getValueString(id, _index_mobile_asset); }
    // "add_stamina", "speedup_ctrl"
    std::string getAction(int id) override { return getValueString(id, _index_action); }
    int getValue(int id) override { return getValueInt(id, _index_value); } // energy, or seconds
    int getBadgeMark(int id) override { return getValueInt(id, _index_badge_mark); }

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_action{this, "action"};
    Column _index_value{this, "value"};
    Column _index_badge_mark{this, "badge_mark"};
};
