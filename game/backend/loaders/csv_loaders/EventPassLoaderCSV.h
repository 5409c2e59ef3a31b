/*
 * Describes event passes as four tables: passes, their levels, the rewards of the levels, and
 * prices. EventPassLoaderCSV is the entry point for milestones, but it owns only the info screens;
 * the level and reward loaders are handed to getMilestones by the caller and passed on from there.
 * The private columns are read by row id inside the methods, while the public ones are called
 * directly like getters.
 */
#pragma once
#include "game/backend/loaders/InfosLoaderCSV.h"
#include "game/backend/records/PassDefs.h"

/// What the levels of event passes pay.
class EventPassLevelRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // Leaves the claimed count to getMilestone, which knows the level's number.
    PassMilestoneRewardDef getReward(int id);

private:
    Column _index_type{this, "type"};
    Column _index_object_id{this, "object_id"};
    Column _index_amount{this, "amount"};
    Column _index_region_id{this, "region_id"};
    Column _index_premium{this, "premium"};
    Column _index_highlighted{this, "highlighted"};
    Column _index_popup_row{this, "popup_row"};
};

/// The levels of event passes.
class EventPassLevelsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    /// The claimed lists have a level's number once for each claim.
    PassMilestoneDef getMilestone(int id, EventPassLevelRewardsLoaderCSV& rewards, const std::vector<int>& claimed,
                                  const std::vector<int>& claimedPremium);

private:
    Column _index_xp_req{this, "xp_req"};
    // Becomes the order_id of the milestone, the number that the claimed lists are searched for.
    Column _index_level_id{this, "level_id"};
    Column _index_rewards{this, "rewards"};
    Column _index_recurrent{this, "recurrent"};
};

// Prices stand in a table of their own, each row with a currency and an amount.
class EventPassPricesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getCurrency{this, "currency"};
    // Returns a double through getValueNumber, unlike the reward amounts, which are read as
    // integers.
    double getAmount(int id) { return getValueNumber(id, _index_amount); }

private:
    Column _index_amount{this, "amount"};
};

/// The passes of events and towers.
class EventPassLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // The default initialiser of _infosLoader runs before this body, so get() already has an
    // object to give.
    EventPassLoaderCSV() { addSubmodule(_infosLoader.get(), "eventpasss_infos"); }
    TextColumn getAppleInappId{this, "apple_inapp_id"};
    TextColumn getGoogleInappId{this, "google_inapp_id"};
    FlagColumn getSpeedBonus{this, "speed_bonus"}; // buying it brings quick boots
    // "eventpass_xp", or what the tower counts
    TextColumn getCollectObjectType{this, "collect_object_type"};
    std::vector<PassMilestoneDef> getMilestones(int id, EventPassLevelsLoaderCSV& levels,
                                                EventPassLevelRewardsLoaderCSV& rewards,
                                                const std::vector<int>& claimed,
                                                const std::vector<int>& claimedPremium);
    InfoScreensDef getInfos(int id) { return _infosLoader->getInfos(getValueVectorInt(id, _index_infos)); }

private:
    Column _index_name{this, "name"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_desc{this, "desc"};
    Column _index_prices{this, "prices"};
    Column _index_levels{this, "levels"};
    Column _index_infos{this, "infos"};
    Ref<InfosLoaderCSV> _infosLoader = make<InfosLoaderCSV>();
};
