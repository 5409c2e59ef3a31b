#pragma once
#include "game/backend/records/ItemDef.h"
#include <string>
#include <vector>

class LoadersManager;

enum class PassType { EVENT, TOWER, STORY };

/// A reward of one level of a pass.
struct PassMilestoneRewardDef {
    // "random_reward": a chest, whose content is drawn from that pool
    std::string type;
    int object_id = 0, amount = 0, region_id = 0; // region 0: any
    bool premium = false;
    int popupRow = 0; // of the popup that sells the pass; 0: it isn't shown there
    bool highlighted = false;
    int claimed = 0; // so often; chests come again and again
    int rowId = 0; // of a story pass's track
    int doubledAmount = 0; // a film has doubled it; 0: none has

    int getFinalAmount() const { return doubledAmount >= 1 ? doubledAmount : amount; }
    ItemDef getRewardAsItem() const { return {object_id, type, getFinalAmount(), region_id}; }
    std::string getName(LoadersManager& loaders) const;
    bool isForRegion(int region) const { return region_id == 0 || region_id == region; }
};

/// One level of a pass.
struct PassMilestoneDef {
    int def_id = 0, premium_def_id = 0, free_def_id = 0; // the latter two: the story pass has a record for each track
    int progress_requirement = 0; // on top of the levels before
    int order_id = 0, region_id = 0;
    bool recurrent = false; // the chest behind the last level, which fills again
    std::vector<PassMilestoneRewardDef> rewards;
};
