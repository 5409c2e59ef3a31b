#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// What speakers say in hints, row by row.
class PopupHintContentLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getContentId(int id) { return getValueInt(id, _index_content_id); }
    int getOrder(int id) { return getValueInt(id, _index_order_id); }
    std::string getSpeaker(int id) { return getValueString(id, _index_speaker); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    std::string getContent(int id) { return getValueString(id, _index_content); }
    int getPosition2(int id) { return getValueInt(id, _index_position); }
    std::vector<int> getContentList(int contentId);        // the rows of one hint, in their order

private:
    Column _index_content_id{this, "content_id"};
    Column _index_order_id{this, "order_id"};
    Column _index_speaker{this, "speaker"};
    Column _index_type{this, "type"};
    Column _index_content{this, "content"};
    Column _index_position{this, "position"};
};
