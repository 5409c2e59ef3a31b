/*
 * Turns what the player does in camp, shop, quests and reward screens into named tasks and hands
 * them to addTask. The methods return nothing, so a caller can't learn here whether the server
 * agreed. Confirmed rewards ask for SendTime::AT_ONCE, while plain actions name no time. The last
 * two methods fill their task step by step, because a video reward id may or may not join it and
 * that decides when it is sent.
 */
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/backend/DataManager.h"

// Both shop purchases take their sale_type from here, so they can't drift apart: true gives
// "special", false "standard".
static std::string saleType(bool special) { return special ? "special" : "standard"; }

void DataManager::unlockBuildline(int p_lineId, const std::string& p_payment,
                                  const UsableAmounts& p_afterClaimUsables) {
    addTask(
        DataStackTask("unlock_line").with("line_id", p_lineId).with("payment", p_payment).usables(p_afterClaimUsables));
}
void DataManager::purchaseFromShop(int p_saleId, bool p_special) {
    addTask(DataStackTask("sale").with("sale_id", p_saleId).with("sale_type", saleType(p_special)));
}
// Sends the same "sale" action as purchaseFromShop. Only the added line_id and slot tell the two
// apart.
void DataManager::purchaseBuildingFromShop(int p_saleId, bool p_special, int p_lineId, int p_slot) {
    addTask(DataStackTask("sale")
                .with("sale_id", p_saleId)
                .with("line_id", p_lineId)
                .with("slot", p_slot)
                .with("sale_type", saleType(p_special)));
}
void DataManager::useUsable(int p_usableId, int p_amount, int p_storedEnergy, int p_amountBeforeUse) {
    addTask(DataStackTask("use_usable")
                .with("usable_id", p_usableId)
                .with("amount", p_amount)
                .element("inventory_amount", p_storedEnergy)
                .element("usables_before_use_amount", p_amountBeforeUse));
}

// Keeps pickNpc and pickChild alike except for the action. The picked cell comes first and the
// hero's second; all four are plain ints, so the compiler won't notice a swapped pair.
static DataStackTask pick(const char* action, int row, int column, int heroRow, int heroColumn) {
    return DataStackTask(action)
        .with("row", row)
        .with("column", column)
        .with("cur_row", heroRow)
        .with("cur_column", heroColumn)
        .ghost();
}
void DataManager::pickNpc(int p_row, int p_column, int p_heroRow, int p_heroColumn) {
    addTask(pick("pick_npc", p_row, p_column, p_heroRow, p_heroColumn));
}
void DataManager::pickChild(int p_row, int p_column, int p_heroRow, int p_heroColumn) {
    addTask(pick("pick_child", p_row, p_column, p_heroRow, p_heroColumn));
}
void DataManager::talkToNpc(int p_npcId) { addTask(DataStackTask("talk_to_npc").with("npc_id", p_npcId)); }
void DataManager::acceptQuest(int p_questId) { addTask(DataStackTask("accept_quest").with("quest_id", p_questId)); }

void DataManager::removeBuilding(int p_instanceId) {
    addTask(DataStackTask("remove_building").with("building_id", p_instanceId));
}
void DataManager::moveBuilding(int p_instanceId, int p_lineId, int p_slot) {
    addTask(DataStackTask("move_building")
                .with("building_id", p_instanceId)
                .with("line_id", p_lineId)
                .with("slot", p_slot));
}
// p_isInstance is used twice: the flag reduces it to yes or no, the trace keeps the number. A
// value of 2 gives a true flag and the trace ",2".
void DataManager::placeBuilding(int p_buildingId, int p_lineId, int p_slot, int p_isInstance) {
    addTask(DataStackTask("place_building")
                .with("building_id", p_buildingId)
                .with("line_id", p_lineId)
                .with("slot", p_slot)
                .flag("inst", p_isInstance != 0)
                .trace("," + formatNumber(p_isInstance)));
}
void DataManager::sellItem(int p_id, const std::string& p_type) {
    addTask(DataStackTask("sell_object").with("object_id", p_id).with("type", p_type));
}
void DataManager::switchCamp() { addTask(DataStackTask("camp_switch"), bySwitch()); }

void DataManager::confirmDailyReward(int p_rewardOrderId, const UsableAmounts& p_afterClaimUsables) {
    addTask(DataStackTask("confirm_daily_reward").with("dr_id", p_rewardOrderId).usables(p_afterClaimUsables),
            SendTime::AT_ONCE);
}
// The video fields are added on every call, so the caller must pass values for them even when no
// video was watched.
void DataManager::confirmAchievement(int p_achievementId, int p_level, int p_progress, int p_videoDefId,
                                     const std::string& p_videoRewardId, const UsableAmounts& p_afterClaimUsables) {
    addTask(DataStackTask("confirm_achievements")
                .with("achievs_ids", p_achievementId)
                .with("level", p_level)
                .with("progress", p_progress)
                .with("video_ad_def_id", p_videoDefId)
                .with("video_ad_reward_id", p_videoRewardId)
                .usables(p_afterClaimUsables),
            SendTime::AT_ONCE);
}
void DataManager::confirmTreasure(int p_collectionId) {
    addTask(DataStackTask("confirm_treasure").with("collection_id", p_collectionId), SendTime::AT_ONCE);
}

void DataManager::confirmEventpassReward(int p_passId, int p_levelId, bool p_premium, int p_clientSeed, bool p_video,
                                         const std::string& p_placement) {
    DataStackTask task("confirm_eventpass_reward");
    task.element("event_pass_id", p_passId);
    // the server knows this form
    task.raw("<level_id>" + formatNumber(p_levelId) + "</level_id >\n").trace("," + formatNumber(p_levelId));
    task.with("premium", int(p_premium));
    // Zero means that there is no seed, and the element is then left out altogether.
    if (p_clientSeed != 0) task.element("client_seed", p_clientSeed);
    // This must come before addTask, because the send time below depends on has_video_reward. If
    // no id could be added, that is logged and the reward is still confirmed, only WITHIN_DELAY
    // instead of AT_ONCE.
    if (p_video) {
        addVideoRewardId(task, p_placement);
        // the reward is his all the same
        if (!task.has_video_reward)
            MurroError::info("DataManager.confirmEventpassReward - Could not add video reward id " + task.xml_string);
    }
    addTask(task, task.has_video_reward ? SendTime::AT_ONCE : SendTime::WITHIN_DELAY);
}

void DataManager::forceFinishQuestStep(int p_questId, bool p_isLastStep) {
    DataStackTask task("force_finish_quest_step");
    task.with("quest_id", p_questId);
    // Only the last step asks for a video reward id. Quest 17 passes "Q17" along with the
    // placement.
    if (p_isLastStep) addVideoRewardId(task, "finish_quest", "Q" + formatNumber(p_questId));
    addTask(task, task.has_video_reward ? SendTime::AT_ONCE : SendTime::WITHIN_DELAY);
}
