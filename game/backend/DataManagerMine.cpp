/*
 * Turns the player's mine, city and quest actions into named DataStackTask entries and hands them
 * to addTask, which queues them for the next packet to the server. The builder calls attach the
 * fields and, where the caller waits for an answer, a reply handler. Tile positions given as x and
 * y go out as column and row, so x belongs in the column field and y in the row field. The send
 * time decides how soon a packet may leave: AT_ONCE ends the wait, WITHIN_DELAY lets the action
 * travel with others.
 */
#include "base/Numbers.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"

void DataManager::getFloorData(int p_id, int p_floor, const ReplyHandler& p_callback, bool p_immidiately) {
    addTask(
        DataStackTask("get_floor_data").with("location_id", p_id).with("level_order_id", p_floor).onReply(p_callback),
        p_immidiately ? SendTime::AT_ONCE : SendTime::WITHIN_DELAY);
}

void DataManager::enterMine(int p_id, const ReplyHandler& p_callback) {
    // Set when the action is queued, so the profile names this mine before the server has
    // answered.
    _profile->lastMine = p_id;
    addTask(DataStackTask("enter_mine").with("loc_id", p_id).onReply(p_callback), SendTime::AT_ONCE);
}

void DataManager::leaveMine(int p_loc_id, int p_floor_id, int p_cur_col, int p_cur_row) {
    // The parameters come column first, the fields go out row first. All four are plain ints, so
    // the compiler won't notice a swap.
    addTask(DataStackTask("leave_mine")
                .with("cur_row", p_cur_row)
                .with("cur_column", p_cur_col)
                .with("loc_id", p_loc_id)
                .with("level", p_floor_id)
                .ghost(),
            SendTime::AT_ONCE);
}

void DataManager::changeLevel(int p_exitId, const std::string& p_exitType, const ReplyHandler& p_callback) {
    // The exit is sent, not the floor behind it. When follow-ups are on, the confirmed task goes
    // to the same _enterMineCallback as enter_mine.
    addTask(DataStackTask("change_level")
                .with("exit_id", p_exitId)
                .with("direction", p_exitType)
                .ghost()
                .onReply(p_callback),
            SendTime::AT_ONCE);
}

void DataManager::enterCity(int p_id, const ReplyHandler& p_callback) {
    addTask(DataStackTask("enter_city").with("city_id", p_id).onReply(p_callback), SendTime::AT_ONCE);
}

void DataManager::speedupMine(int p_locId) { addTask(DataStackTask("speedup_reset").with("loc_id", p_locId)); }
void DataManager::resetMine(int p_locId) {
    // The level is fixed at 1, whatever floor the player is on.
    addTask(DataStackTask("reset").with("loc_id", p_locId).with("level_id", 1));
}

/// He hears of it with the next frame, when the whole answer has been read.
void DataManager::ping(const Callback<>& p_callback) {
    // A forced flush with an empty stack queues a ping as well, so that there is a packet to send.
    addTask(DataStackTask("ping").onReply(bind([p_callback] { GTween::delay(0, p_callback); })), SendTime::AT_ONCE);
}

void DataManager::finishStep(int p_questId, int p_stepId, bool p_is_last_step,
                             const UsableAmounts& p_afterClaimUsables) {
    DataStackTask task("complete_quest_step");
    task.with("quest_id", p_questId).with("step_id", p_stepId);
    // Must come before addTask, because the send time below depends on has_video_reward. For quest
    // 12 the id is built from "Q12".
    if (p_is_last_step) addVideoRewardId(task, "finish_quest", "Q" + formatNumber(p_questId));
    task.usables(p_afterClaimUsables);
    addTask(task, task.has_video_reward ? SendTime::AT_ONCE : SendTime::WITHIN_DELAY);
}

void DataManager::levelUpFakeAction(int p_level, const UsableAmounts& p_afterClaimUsables) {
    addTask(DataStackTask("level_up").with("level", p_level).usables(p_afterClaimUsables));
}

void DataManager::useBeacon(int p_murroX, int p_murroY, int p_beaconX, int p_beaconY, bool p_skipPathFinding) {
    addTask(DataStackTask("use_beacon")
                .with("row", p_beaconY)
                .with("column", p_beaconX)
                .with("cur_row", p_murroY)
                .with("cur_column", p_murroX)
                .flag("skip_path", p_skipPathFinding)
                .ghost());
}

void DataManager::useTeleport(int p_murroX, int p_murroY, int p_teleportX, int p_teleportY, int p_targetX,
                              int p_targetY) {
    // Three positions travel in one task: the teleport in row and column, the murro in the cur_
    // fields, the destination in the target_ fields.
    addTask(DataStackTask("use_teleport")
                .with("row", p_teleportY)
                .with("column", p_teleportX)
                .with("cur_row", p_murroY)
                .with("cur_column", p_murroX)
                .with("target_row", p_targetY)
                .with("target_column", p_targetX)
                .ghost());
}

void DataManager::dragObject(int p_x, int p_y, const std::string& p_dir, const std::string& p_type) {
    addTask(DataStackTask("drag_object")
                .with("row", p_y)
                .with("column", p_x)
                .with("direction", p_dir)
                .with("type", p_type)
                .ghost());
}

void DataManager::manipulateObject(int p_x, int p_y, const std::string& p_dir, int p_murroX, int p_murroY) {
    addTask(DataStackTask("manipulate_object")
                .with("row", p_y)
                .with("column", p_x)
                .with("direction", p_dir)
                .with("cur_row", p_murroY)
                .with("cur_column", p_murroX)
                .ghost());
}

void DataManager::digTile(int p_murroX, int p_murroY, int p_x, int p_y, double p_stamina, bool diggingLastTile,
                          bool isRefreshable, bool p_useNewChanceAlgorithm, bool p_startedRegen,
                          const UsableAmounts& p_afterClaimUsables) {
    DataStackTask task("mine");
    task.with("row", p_y)
        .with("column", p_x)
        .with("stamina", p_stamina)
        .with("cur_row", p_murroY)
        .with("cur_column", p_murroX);
    if (diggingLastTile) task.trace(",last");
    task.usables(p_afterClaimUsables);
    // Written only when the flag is set; otherwise the element is left out rather than sent as 0.
    if (p_useNewChanceAlgorithm) task.raw("<new_chance_algorithm>1</new_chance_algorithm>");
    task.ghost();
    if (diggingLastTile) addVideoRewardId(task, isRefreshable ? "complete_refresh_mine" : "complete_mine");
    // The last tile leaves at once even without a video reward, and so does a dig with
    // p_startedRegen. Other digs may wait and share a packet.
    addTask(task,
            task.has_video_reward || p_startedRegen || diggingLastTile ? SendTime::AT_ONCE : SendTime::WITHIN_DELAY);
}
