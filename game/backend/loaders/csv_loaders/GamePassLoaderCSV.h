/*
 * Describes story passes as nested tables, from the pass through its rows and milestones down to
 * the rewards. Each loader holds the one below it and adds it as a submodule in its constructor,
 * so a caller needs only GamePassLoaderCSV to get a whole track. The records for milestones and
 * rewards are the same as for event passes and come in through that header. The run times are in a
 * separate loader that points to a pass by its id.
 */
#pragma once
#include "game/backend/loaders/csv_loaders/EventPassLoaderCSV.h"
#include <optional>

// The reward lines of story milestones. Unlike event passes there is no premium column here,
// because the whole track is either premium or not.
class GamePassRowsMilestonesRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    PassMilestoneRewardDef getReward(int id);

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_region_id{this, "region_id"};
    Column _index_highlighted{this, "highlighted"};
    Column _index_popup_row{this, "popup_row"};
};

// The milestones of a track; each lists its reward lines and can name a region.
class GamePassRowsMilestonesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    // The submodule names repeat the nesting: game_passs_rows, then game_passs_rows_milestones,
    // then this one.
    GamePassRowsMilestonesLoaderCSV() { addSubmodule(_rewardsLoader.get(), "game_passs_rows_milestones_rewards"); }
    // rowId and premium aren't read from the table; they are only copied into the rewards.
    PassMilestoneDef getMilestone(int id, int rowId, bool premium);

private:
    Column _index_region_id{this, "region_id"};
    Column _index_order_id{this, "order_id"};
    Column _index_progress_requirement{this, "progress_requirement"};
    Column _index_recurrent{this, "recurrent"};
    Column _index_rewards{this, "rewards"};
    Ref<GamePassRowsMilestonesRewardsLoaderCSV> _rewardsLoader = make<GamePassRowsMilestonesRewardsLoaderCSV>();
};

/// One track of a story pass: that for all, or that which is bought.
struct GamePassRowDef {
    // The id of the row, not of the pass; getPassIdByRowId leads back to the pass.
    int Id = 0;
    bool Premium = false;
    std::string AppleInappId, GoogleInappId;
    std::vector<PassMilestoneDef> Milestones;
};

// The tracks. getRow returns a new record by value at each call, with the milestones built anew.
class GamePassRowsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    GamePassRowsLoaderCSV() { addSubmodule(_milestonesLoader.get(), "game_passs_rows_milestones"); }
    GamePassRowDef getRow(int id);

private:
    // Only the value 1 makes a track premium.
    Column _index_premium{this, "premium"};
    Column _index_order_id{this, "order_id"};
    Column _index_apple_inapp_id{this, "apple_inapp_id"};
    Column _index_apple_inapp_id_cn{this, "apple_inapp_id_cn"};
    Column _index_google_inapp_id{this, "google_inapp_id"};
    Column _index_google_inapp_id_cn{this, "google_inapp_id_cn"};
    Column _index_milestones{this, "milestones"};
    Column _index_prices{this, "prices"};
    Ref<GamePassRowsMilestonesLoaderCSV> _milestonesLoader = make<GamePassRowsMilestonesLoaderCSV>();
};

/// What feeds a story pass, by region.
class GamePassConditionsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    ItemDef getItem(int id) {
        // The third field is fixed at 0, since the columns give only the object's id, its type and
        // a region.
        return {getValueInt(id, _index_object_def_id), getValueString(id, _index_object_type), 0,
                getValueInt(id, _index_region_id)};
    }

private:
    Column _index_object_type{this, "object_type"};
    Column _index_object_def_id{this, "object_def_id"};
    Column _index_region_id{this, "region_id"};
};

/// The passes of the main story.
class GamePassLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    GamePassLoaderCSV();
    TextColumn getNameLoc{this, "name_loc"};
    FlagColumn getSpeedBonus{this, "speed_bonus"};
    // Empty if the pass has no track with that flag.
    std::optional<GamePassRowDef> getRow(int id, bool premium);
    int getPassIdByRowId(int rowId); // 0: none
    // Empty if no condition is for region 0 or for the given one.
    std::optional<ItemDef> getCollectItem(int id, int regionId);
    InfoScreensDef getInfos(int id) { return _infosLoader->getInfos(getValueVectorInt(id, _index_infos)); }

private:
    Column _index_infos{this, "infos"};
    Column _index_rows{this, "rows"};
    Column _index_collect_conditions{this, "collect_conditions"};
    Ref<InfosLoaderCSV> _infosLoader = make<InfosLoaderCSV>();
    Ref<GamePassConditionsLoaderCSV> _conditionsLoader = make<GamePassConditionsLoaderCSV>();
    // Must be set before the constructor body runs, which hands its raw pointer to addSubmodule;
    // the initialiser here sees to that.
    Ref<GamePassRowsLoaderCSV> _rowsLoader = make<GamePassRowsLoaderCSV>();
};

/// When the story passes run.
class GamePassEventLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getStart{this, "start"};
    IntColumn getEnd{this, "end"};
    // What getIdByPassId searches by; if two events share a pass, the first key found wins.
    IntColumn getGamePassId{this, "game_pass_id"};
    IntColumn getRequirementQuestId{this, "requirement_quest_id"};
    int getIdByPassId(int passId); // 0: none

private:
    Column _index_name_loc{this, "name_loc"};
};
