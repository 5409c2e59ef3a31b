#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// What speakers say in hints, row by row.
class PopupHintContentLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getContentId{this, "content_id"};
    IntColumn getOrder{this, "order_id"};
    TextColumn getSpeaker{this, "speaker"};
    TextColumn getType{this, "type"};
    TextColumn getContent{this, "content"};
    IntColumn getPosition2{this, "position"};
    std::vector<int> getContentList(int contentId); // the rows of one hint, in their order
};
