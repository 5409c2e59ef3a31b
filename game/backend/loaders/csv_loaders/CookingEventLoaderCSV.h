/*
 * Builds a chain of table loaders: an event row lists item rows and level rows, and a level row
 * lists reward rows that are chosen by region. A loader with tables below it creates them as
 * members and adds them as submodules in its constructor, so creating the event loader sets up the
 * whole chain.
 */
#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"
#include "game/backend/records/CookingEventDefs.h"

// Its row ids come from the items column of an event. A row is handed out as a record that keeps
// the row id in defId.
class CookingEventItemLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    CookingEventItemDef getItem(int id);

private:
    Column _index_name{this, "name"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_token_id{this, "token_id"};
    Column _index_type{this, "type"};
    Column _index_limit{this, "limit"};
    Column _index_score{this, "score"};
    Column _index_coefficient{this, "coefficient"};
    Column _index_gems_amount{this, "gems_amount"};
};

// Adds nothing to its base but a type of its own for the rewards table.
class CookingEventLevelRewardLoaderCSV : public RegionItemsLoaderCSV {};

class CookingEventLevelLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // Members are initialised before this body runs, so _rewardsLoader is already made when its
    // pointer is passed on.
    CookingEventLevelLoaderCSV() { addSubmodule(_rewardsLoader.get(), "cooking_events_levels_rewards"); }
    IntColumn getLevelId{this, "level_id"};
    // The score for this level alone; getLevelRewards() of the event loader sums these up.
    IntColumn getReqScore{this, "score_req"};
    // Takes the reward ids from the level's row and leaves the choice by region to the rewards
    // loader.
    std::vector<ItemDef> getRewards(int id, int region) {
        return _rewardsLoader->getItems(getValueVectorInt(id, _index_rewards), region);
    }

private:
    Column _index_rewards{this, "rewards"};
    Ref<CookingEventLevelRewardLoaderCSV> _rewardsLoader = make<CookingEventLevelRewardLoaderCSV>();
};

/// Events in which one cooks: their rules, what goes into the pot, and what the scores pay.
class CookingEventLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    CookingEventLoaderCSV();
    // The caller supplies eventId, since it is not read from the table.
    CookingEventDef getEvent(int id, int eventId);
    std::vector<CookingEventItemDef> getItems(int id);
    // with the score that each takes in all
    std::vector<CookingEventLevelRewardDef> getLevelRewards(int id, int regionId);

private:
    Column _index_name{this, "name"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_max_death_tokens{this, "max_death_tokens"};
    Column _index_cooking_cooldown{this, "cooking_cooldown"};
    Column _index_gems_start_cooking{this, "gems_start_cooking"};
    Column _index_gems_death_token_remove{this, "gems_death_token_remove"};
    Column _index_death_token_remove_coefficient{this, "death_token_remove_coefficient"};
    Column _index_death_token_step{this, "death_token_step"};
    Column _index_game_reward_score{this, "game_reward_score"};
    Column _index_game_reward_step{this, "game_reward_step"};
    Column _index_game_fields{this, "game_fields"};
    Column _index_game_coefficient{this, "game_coefficient"};
    Column _index_event_end_lock_seconds{this, "event_end_lock_seconds"};
    Column _index_items{this, "items"};
    Column _index_levels{this, "levels"};
    Ref<CookingEventItemLoaderCSV> _itemsLoader = make<CookingEventItemLoaderCSV>();
    Ref<CookingEventLevelLoaderCSV> _levelsLoader = make<CookingEventLevelLoaderCSV>();
};
