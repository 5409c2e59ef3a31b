#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Who visits the camp for the offer wall, for how long, and when again.
class OfferWallNpcLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // 1 for players who buy little, 2 for the others
    int getCategory(int id) { return getValueInt(id, _index_category); }
    int getNpcId(int id) { return getValueInt(id, _index_npc_id); }
    int getDuration(int id) { return getValueInt(id, _index_duration); }       // seconds, as all that follow
    int getCooldown(int id) { return getValueInt(id, _index_cooldown); }
    int getLockoutDurationPromotion(int id) { return getValueInt(id, _index_lockout_duration_promotion); }
    int getStartQuest(int id) { return getValueInt(id, _index_start_quest); }  // finished before the first visit

private:
    Column _index_category{this, "category"};
    Column _index_npc_id{this, "npc_id"};
    Column _index_duration{this, "duration"};
    Column _index_cooldown{this, "cooldown"};
    Column _index_lockout_duration_promotion{this, "lockout_duration_promotion"};
    Column _index_start_quest{this, "start_quest"};
};
