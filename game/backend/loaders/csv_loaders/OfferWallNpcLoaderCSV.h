#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Who visits the camp for the offer wall, for how long, and when again.
class OfferWallNpcLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // 1 for players who buy little, 2 for the others
    IntColumn getCategory{this, "category"};
    IntColumn getNpcId{this, "npc_id"};
    IntColumn getDuration{this, "duration"}; // seconds, as all that follow
    IntColumn getCooldown{this, "cooldown"};
    IntColumn getLockoutDurationPromotion{this, "lockout_duration_promotion"};
    IntColumn getStartQuest{this, "start_quest"}; // finished before the first visit
};
