#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// News that open when the player reaches a level.
class NewsPopupForcedLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // the news that is shown
    int getOriginNewsPopupId(int id) { return getValueInt(id, _index_origin_news_popup_id); }
    int getEnd(int id) { return getValueInt(id, _index_end); }
    int getStart(int id) { return getValueInt(id, _index_start); }
    int getMinLevel(int id) { return getValueInt(id, _index_min_level); }
    int getMaxLevel(int id) { return getValueInt(id, _index_max_level); }   // 0: none
    std::string getPlacement(int id) { return getValueString(id, _index_placement); }   // "level_up"

private:
    Column _index_origin_news_popup_id{this, "origin_news_popup_id"};
    Column _index_end{this, "end"};
    Column _index_start{this, "start"};
    Column _index_min_level{this, "min_level"};
    Column _index_max_level{this, "max_level"};
    Column _index_placement{this, "placement"};
};
