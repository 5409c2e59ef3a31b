#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Pages of info popups, row by row.
class InfoContentLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getContentId(int id) { return getValueInt(id, _index_content_id); }
    int getOrder(int id) { return getValueInt(id, _index_order_id); }
    std::string getTitle(int id) { return getValueString(id, _index_title); }
    std::string getImage(int id) { return getValueString(id, _index_image); }
    std::string getSpeaker(int id) { return getValueString(id, _index_speaker); }
    std::string getText(int id) { return getValueString(id, _index_text); }
    std::vector<int> getContentList(int contentId);        // the rows of one popup, in their order

private:
    Column _index_content_id{this, "content_id"};
    Column _index_order_id{this, "order_id"};
    Column _index_title{this, "title"};
    Column _index_image{this, "image"};
    Column _index_speaker{this, "speaker"};
    Column _index_text{this, "text"};
};
