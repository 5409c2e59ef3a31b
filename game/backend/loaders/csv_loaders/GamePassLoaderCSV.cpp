/*
 * Assembles the tracks of story passes and answers lookups in the other direction. A request for a
 * track goes from the pass to its rows, then to their milestones and on to the rewards, each step
 * through a submodule of the loader above. The track's id and premium flag are handed down and set
 * on each reward. The reverse lookups go through the keys of a table and give 0 when nothing
 * matches.
 */
#include "game/backend/loaders/csv_loaders/GamePassLoaderCSV.h"
#include "base/Register.h"
#include <algorithm>

static const Register<GamePassLoaderCSV, DefinitionLoaderCSVBaseClass> gamePassLoaderCSV("GamePassLoaderCSV");
static const Register<GamePassEventLoaderCSV, DefinitionLoaderCSVBaseClass>
    gamePassEventLoaderCSV("GamePassEventLoaderCSV");

PassMilestoneRewardDef GamePassRowsMilestonesRewardsLoaderCSV::getReward(int id) {
    return {.type = getValueString(id, _index_type),
            .object_id = getValueInt(id, _index_object_id),
            .amount = getValueInt(id, _index_amount),
            .region_id = getValueInt(id, _index_region_id),
            .popupRow = getValueInt(id, _index_popup_row),
            .highlighted = getValueInt(id, _index_highlighted) == 1};
}

PassMilestoneDef GamePassRowsMilestonesLoaderCSV::getMilestone(int id, int rowId, bool premium) {
    PassMilestoneDef level{.def_id = id,
                           .progress_requirement = getValueInt(id, _index_progress_requirement),
                           .order_id = getValueInt(id, _index_order_id),
                           .region_id = getValueInt(id, _index_region_id),
                           .recurrent = getValueInt(id, _index_recurrent) != 0};
    for (int line : getValueVectorInt(id, _index_rewards)) {
        PassMilestoneRewardDef reward = _rewardsLoader->getReward(line);
        // The reward table has no columns for these two; they come from the track that getRow is
        // building.
        reward.premium = premium;
        reward.rowId = rowId;
        level.rewards.push_back(reward);
    }
    return level;
}

GamePassRowDef GamePassRowsLoaderCSV::getRow(int id) {
    GamePassRowDef row{id,
                       getValueInt(id, _index_premium) == 1,
                       getValueString(id, _index_apple_inapp_id),
                       getValueString(id, _index_google_inapp_id),
                       {}};
    // Id and Premium must be known before this loop, since both are passed down to the rewards.
    for (int level : getValueVectorInt(id, _index_milestones))
        row.Milestones.push_back(_milestonesLoader->getMilestone(level, id, row.Premium));
    return row;
}

GamePassLoaderCSV::GamePassLoaderCSV() {
    addSubmodule(_infosLoader.get(), "game_passs_infos");
    addSubmodule(_conditionsLoader.get(), "game_passs_collect_conditions");
    addSubmodule(_rowsLoader.get(), "game_passs_rows");
}

std::optional<GamePassRowDef> GamePassLoaderCSV::getRow(int id, bool premium) {
    // Each row is built in full, milestones and rewards included, before its flag is tested. If
    // the rows are 4 (free) and 5 (premium), asking for premium builds both and returns 5.
    for (int row : getValueVectorInt(id, _index_rows))
        if (GamePassRowDef found = _rowsLoader->getRow(row); found.Premium == premium) return found;
    return {};
}

int GamePassLoaderCSV::getPassIdByRowId(int rowId) {
    // If several passes list the row, the first one in the order of getKeys wins.
    for (int id : getKeys())
        if (std::ranges::count(getValueVectorInt(id, _index_rows), rowId)) return id;
    return 0;
}

std::optional<ItemDef> GamePassLoaderCSV::getCollectItem(int id, int regionId) {
    // A condition with region 0 fits every region, and the first fit wins. With conditions for
    // regions 0 and 3 in that order, region 3 gets the general one, so regional conditions must be
    // listed first to count.
    for (int condition : getValueVectorInt(id, _index_collect_conditions))
        if (ItemDef item = _conditionsLoader->getItem(condition); item.region_id == 0 || item.region_id == regionId)
            return item;
    return {};
}

int GamePassEventLoaderCSV::getIdByPassId(int passId) {
    for (int id : getKeys())
        if (getGamePassId(id) == passId) return id;
    return 0;
}
