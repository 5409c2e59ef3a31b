/*
 * Builds the milestones of a pass from three tables: the pass row lists levels, each level row
 * lists reward lines, and each line becomes one record. Levels and rewards are registered as
 * loaders of their own, not added as submodules, so the caller has to pass them in. Claims arrive
 * as lists of level numbers and are counted into the rewards on the way.
 */
#include "game/backend/loaders/csv_loaders/EventPassLoaderCSV.h"
#include "base/Register.h"
#include <algorithm>

static const Register<EventPassLoaderCSV, DefinitionLoaderCSVBaseClass> eventPassLoaderCSV("EventPassLoaderCSV");
static const Register<EventPassLevelsLoaderCSV, DefinitionLoaderCSVBaseClass>
    eventPassLevelsLoaderCSV("EventPassLevelsLoaderCSV");
static const Register<EventPassLevelRewardsLoaderCSV, DefinitionLoaderCSVBaseClass>
    eventPassLevelRewardsLoaderCSV("EventPassLevelRewardsLoaderCSV");
static const Register<EventPassPricesLoaderCSV, DefinitionLoaderCSVBaseClass>
    eventPassPricesLoaderCSV("EventPassPricesLoaderCSV");

// Any premium value from 1 up counts as set, while highlighted has to be exactly 1. The claimed
// count isn't in the table; getMilestone fills it in.
PassMilestoneRewardDef EventPassLevelRewardsLoaderCSV::getReward(int id) {
    return {.type = getValueString(id, _index_type),
            .object_id = getValueInt(id, _index_object_id),
            .amount = getValueInt(id, _index_amount),
            .region_id = getValueInt(id, _index_region_id),
            .premium = getValueInt(id, _index_premium) >= 1,
            .popupRow = getValueInt(id, _index_popup_row),
            .highlighted = getValueInt(id, _index_highlighted) == 1};
}

PassMilestoneDef EventPassLevelsLoaderCSV::getMilestone(int id, EventPassLevelRewardsLoaderCSV& rewards,
                                                        const std::vector<int>& claimed,
                                                        const std::vector<int>& claimedPremium) {
    PassMilestoneDef level{.def_id = id,
                           .progress_requirement = getValueInt(id, _index_xp_req),
                           .order_id = getValueInt(id, _index_level_id),
                           .recurrent = getValueInt(id, _index_recurrent) != 0};
    for (int line : getValueVectorInt(id, _index_rewards)) {
        PassMilestoneRewardDef reward = rewards.getReward(line);
        // Claims are matched by order_id, which holds the level_id column, not by the row's id.
        // With claimed {3, 3, 5}, a free reward of level 3 gets 2; a premium one is counted in
        // claimedPremium instead.
        reward.claimed = int(std::ranges::count(reward.premium ? claimedPremium : claimed, level.order_id));
        level.rewards.push_back(reward);
    }
    return level;
}

std::vector<PassMilestoneDef> EventPassLoaderCSV::getMilestones(int id, EventPassLevelsLoaderCSV& levels,
                                                                EventPassLevelRewardsLoaderCSV& rewards,
                                                                const std::vector<int>& claimed,
                                                                const std::vector<int>& claimedPremium) {
    std::vector<PassMilestoneDef> milestones;
    // The milestones keep the order of the pass row; nothing sorts them by order_id.
    for (int level : getValueVectorInt(id, _index_levels))
        milestones.push_back(levels.getMilestone(level, rewards, claimed, claimedPremium));
    return milestones;
}
