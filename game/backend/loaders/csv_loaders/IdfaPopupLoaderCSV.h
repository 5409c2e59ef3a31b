/*
 * Holds the variants of the tracking question with their delays, level threshold and share of
 * players, and tells when a variant comes.
 */
#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Variants of the question that comes before the system asks for tracking.
class IdfaPopupLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    static inline const std::string BEFORE_VIDEO = "before_video", AFTER_VIDEO = "after_video";
    IntColumn getLowLevelDelay{this, "low_level_delay"};
    IntColumn getHighLevelDelay{this, "high_level_delay"};
    IntColumn getLowLevelThreshold{this, "low_level_threshold"};
    IntColumn getPercentOfPlayers{this, "percent_of_players"};
    TextColumn getVariant{this, "variant"};
    // The comparison is exact, so with any other text both this and isAfterVideo are false.
    bool isBeforeVideo(int id) { return getVariant(id) == BEFORE_VIDEO; }
    bool isAfterVideo(int id) { return getVariant(id) == AFTER_VIDEO; }
    FlagColumn isIngameDialogDisplayed{this, "display_ingame_dialog"};
};
