#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Variants of the question that comes before the system asks for tracking.
class IdfaPopupLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    static inline const std::string BEFORE_VIDEO = "before_video", AFTER_VIDEO = "after_video";
    int getLowLevelDelay(int id) { return getValueInt(id, _index_low_level_delay); }
    int getHighLevelDelay(int id) { return getValueInt(id, _index_high_level_delay); }
    int getLowLevelThreshold(int id) { return getValueInt(id, _index_low_level_threshold); }
    int getPercentOfPlayers(int id) { return getValueInt(id, _index_percent_of_players); }
    std::string getVariant(int id) { return getValueString(id, _index_variant); }
    bool isBeforeVideo(int id) { return getVariant(id) == BEFORE_VIDEO; }
    bool isAfterVideo(int id) { return getVariant(id) == AFTER_VIDEO; }
    bool isIngameDialogDisplayed(int id) { return getValueInt(id, _index_display_ingame_dialog) == 1; }

private:
    Column _index_low_level_delay{this, "low_level_delay"};
    Column _index_high_level_delay{this, "high_level_delay"};
    Column _index_low_level_threshold{this, "low_level_threshold"};
    Column _index_percent_of_players{this, "percent_of_players"};
    Column _index_variant{this, "variant"};
    Column _index_display_ingame_dialog{this, "display_ingame_dialog"};
};
