/*
 * Gives a player's balance figures from a single row of the configs table. setConfigID() has to
 * come first, since it sets the row id and the source of custom values that the getters share.
 * Getters of the first group ask that source by column name and fall back to the row. Those of the
 * second group, some lists and one threshold, read the row directly and pass the source by.
 */
#pragma once
#include "game/backend/IConfigCustomValues.h"
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// The numbers by which the game is balanced for a player.
class ConfigsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    /// Says which row holds for this player, and who knows the values that the server gave him instead.
    void setConfigID(int p_configID, IConfigCustomValues* p_dataManager);

    // Values that the server may replace
    int getChildCharges() { return checkCustomValueInt(_config_id, _index_child_charges); }
    // The replacement is looked up on each call and not kept here, so a value that changes in the
    // source shows at the next call.
    int getStartingStamina() { return checkCustomValueInt(_config_id, _index_starting_stamina); }
    int getStaminaReg() { return checkCustomValueInt(_config_id, _index_stamina_reg); }
    int getContentVer() { return checkCustomValueInt(_config_id, _index_content_ver); }
    int getVrMinLevel() { return checkCustomValueInt(_config_id, _index_vr_min_level); }
    int getVrMaxLevel() { return checkCustomValueInt(_config_id, _index_vr_max_level); }
    int getVrDelay() { return checkCustomValueInt(_config_id, _index_vr_delay); }
    int getVrVideoLimit() { return checkCustomValueInt(_config_id, _index_vr_video_limit); }
    int getTileFinderSpeedupGems() { return checkCustomValueInt(_config_id, _index_tile_finder_speedup_gems); }
    int getTileFinderCooldown() { return checkCustomValueInt(_config_id, _index_tile_finder_cooldown); }
    int getTileFinderTreshold() { return checkCustomValueInt(_config_id, _index_tile_finder_treshold); }
    int getDiggingQueueSize() { return checkCustomValueInt(_config_id, _index_digging_queue_size); }
    int getTeamsMinLevel() { return checkCustomValueInt(_config_id, _index_teams_min_level); }
    int getTeamsMemberLimit() { return checkCustomValueInt(_config_id, _index_teams_member_limit); }
    int getTeamsCreationPrice() { return checkCustomValueInt(_config_id, _index_teams_creation_price); }
    int getTeamsMemberNameChangePrice() {
        return checkCustomValueInt(_config_id, _index_teams_member_name_change_price);
    }
    // Reads the teams_leave_interval column, so a custom value has to carry that name to change
    // this cooldown.
    int getTeamsJoinCooldown() { return checkCustomValueInt(_config_id, _index_teams_leave_interval); }
    // Text goes through the string helper, which hands a replacement on without parsing it.
    std::string getDrReqQuest() { return checkCustomValueString(_config_id, _index_dr_req_quest); }
    std::string getVrReward() { return checkCustomValueString(_config_id, _index_vr_reward); }
    // Only 1 means on, whether it comes from the row or from the source: a custom "1" gives true,
    // a custom "2" gives false.
    bool getUseGlobalContractStats() { return checkCustomValueInt(_config_id, _index_use_global_contract_stats) == 1; }

    // Values that hold as they are
    const std::vector<int>& getTeamsLogoGraphics() { return getValueVectorInt(_config_id, _index_teams_logo_graphics); }
    // Like the other list getters, this returns a reference and not a copy. A caller who wants to
    // keep the list should copy it.
    const std::vector<int>& getTeamsPlayerLogoGraphics() {
        return getValueVectorInt(_config_id, _index_teams_player_logo_graphics);
    }
    const std::vector<int>& getIndexQuestFinderExcludedQuests() {
        return getValueVectorInt(_config_id, _index_quest_finder_excluded_quests);
    }
    // Unlike the integers above, this skips the source, so a custom value under its column name
    // changes nothing here.
    int getCascadePacksEnergyThreshold() { return getValueInt(_config_id, _index_cascade_packs_energy_treshold); }

    // Takes any name, not just that of a column declared here. The result is empty when the name
    // is empty, no source is set, or the source has nothing under that name.
    std::optional<std::string> getCustomValue(const std::string& p_name) const;

private:
    // For the replaceable values, the column's name is also the key by which the source is asked.
    // Renaming a column therefore affects both the table lookup and the replacement.
    Column _index_child_charges{this, "child_charges"};
    Column _index_starting_stamina{this, "starting_stamina"};
    Column _index_stamina_reg{this, "stamina_reg"};
    Column _index_content_ver{this, "content_ver"};
    Column _index_vr_min_level{this, "vr_min_level"};
    Column _index_vr_max_level{this, "vr_max_level"};
    Column _index_vr_delay{this, "vr_delay"};
    Column _index_vr_video_limit{this, "vr_video_limit"};
    Column _index_tile_finder_speedup_gems{this, "tile_finder_speedup_gems"};
    Column _index_tile_finder_cooldown{this, "tile_finder_cooldown"};
    Column _index_tile_finder_treshold{this, "tile_finder_treshold"};
    Column _index_digging_queue_size{this, "digging_queue_size"};
    Column _index_teams_min_level{this, "teams_min_level"};
    Column _index_teams_member_limit{this, "teams_member_limit"};
    Column _index_teams_creation_price{this, "teams_creation_price"};
    Column _index_teams_member_name_change_price{this, "teams_member_name_change_price"};
    Column _index_teams_leave_interval{this, "teams_leave_interval"};
    Column _index_dr_req_quest{this, "dr_req_quest"};
    Column _index_vr_reward{this, "vr_reward"};
    Column _index_use_global_contract_stats{this, "use_global_contract_stats"};
    Column _index_teams_logo_graphics{this, "teams_logo_graphics"};
    Column _index_teams_player_logo_graphics{this, "teams_player_logo_graphics"};
    Column _index_quest_finder_excluded_quests{this, "quest_finder_excluded_quests"};
    Column _index_cascade_packs_energy_treshold{this, "cascade_packs_energy_treshold"};

    // In both helpers the custom value depends on the column alone; the row id matters only for
    // the fallback.
    int checkCustomValueInt(int p_config_id, int p_index);
    std::string checkCustomValueString(int p_config_id, int p_index);
    // Until setConfigID() is called, lookups go to row 0.
    int _config_id = 0;
    // Tested in getCustomValue() before each use, so a null source leaves the table's values in
    // force.
    WeakRef<IConfigCustomValues> _custom_config_values;
};
