#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// News that open when the player reaches a level.
class NewsPopupForcedLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // the news that is shown
    IntColumn getOriginNewsPopupId{this, "origin_news_popup_id"};
    IntColumn getEnd{this, "end"};
    IntColumn getStart{this, "start"};
    IntColumn getMinLevel{this, "min_level"};
    IntColumn getMaxLevel{this, "max_level"}; // 0: none
    TextColumn getPlacement{this, "placement"}; // "level_up"
};
