#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Pages of info popups, row by row.
class InfoContentLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getContentId{this, "content_id"};
    IntColumn getOrder{this, "order_id"};
    TextColumn getTitle{this, "title"};
    TextColumn getImage{this, "image"};
    TextColumn getSpeaker{this, "speaker"};
    TextColumn getText{this, "text"};
    std::vector<int> getContentList(int contentId); // the rows of one popup, in their order
};
