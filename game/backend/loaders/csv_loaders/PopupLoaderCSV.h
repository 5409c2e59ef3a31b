#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Popups of the tutorial: which kind an id opens, how often, and where its rows stand.
class PopupLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getType{this, "type"}; // a PopupType
    TextColumn getImage{this, "image"};
    TextColumn getParams{this, "params"};
    IntColumn getViewCount{this, "view_count"}; // 0 or less: without a limit
    IntColumn getRefId{this, "ref_id"};
    TextColumn getRefTable{this, "ref_table"}; // a PopupRefTables
};
