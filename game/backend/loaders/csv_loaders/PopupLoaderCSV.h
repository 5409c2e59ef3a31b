#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Popups of the tutorial: which kind an id opens, how often, and where its rows stand.
class PopupLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getType(int id) { return getValueString(id, _index_type); }            // a PopupType
    std::string getImage(int id) { return getValueString(id, _index_image); }
    std::string getParams(int id) { return getValueString(id, _index_params); }
    int getViewCount(int id) { return getValueInt(id, _index_view_count); }            // 0 or less: without a limit
    int getRefId(int id) { return getValueInt(id, _index_ref_id); }
    std::string getRefTable(int id) { return getValueString(id, _index_ref_table); }   // a PopupRefTables

private:
    Column _index_type{this, "type"};
    Column _index_image{this, "image"};
    Column _index_params{this, "params"};
    Column _index_view_count{this, "view_count"};
    Column _index_ref_id{this, "ref_id"};
    Column _index_ref_table{this, "ref_table"};
};
