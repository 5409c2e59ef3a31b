#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/backend/DataManager.h"
#include "game/backend/IVideoRewardsManager.h"

// A video's reward takes two steps: an action announces it and carries an id, and after the video a second one claims
// it. Where no video can follow, most announcements are not worth sending.

void DataManager::addVideoRewardId(DataStackTask& task, const std::string& placement, const std::string& p_seed,
                                   bool p_force) {
    if (!_videoRewardsManager) {
        MurroError::info("DM.addVideoRewardId - cant add video reward for placement " + placement + " seed " +
                         (p_seed.empty() ? "null" : p_seed));
        return;
    }
    auto id = _videoRewardsManager->generateVideoRewardID(placement, p_seed, p_force);
    if (!id) return;
    task.with("video_ad_reward_id", id->generated_def_id).with("video_ad_def_id", id->def_id);
    task.has_video_reward = true;
}

void DataManager::scheduleLtfVideoReward() {
    DataStackTask task("schedule_ltf_video_reward", "schedule_ltf_video_reward,");
    addVideoRewardId(task, "ltf_speedup");
    addTask(task, SendTime::AT_ONCE);
}

void DataManager::scheduleNoEnergyVideoReward(double p_randomSeed, int p_rewardAmount, int p_loginCount,
                                              int p_stackCounter, const std::string& p_placement) {
    DataStackTask task("schedule_no_energy_video_reward", "schedule_no_energy_video_reward,");
    task.element("video_ad_client_seed", p_randomSeed)
        .element("video_ad_client_amount", p_rewardAmount)
        .element("video_ad_client_login_count", p_loginCount)
        .element("video_ad_client_stack_counter", p_stackCounter);
    addVideoRewardId(task, p_placement);
    if (task.has_video_reward) addTask(task, SendTime::AT_ONCE);
    else MurroError::info("DataManager.scheduleNoEnergyVideoReward - Could not add video reward id " + task.xml_string);
}

void DataManager::scheduleAchievementVideoReward(int p_achievementId, int p_achievementLevel) {
    DataStackTask task("schedule_achievement_video_reward");
    task.with("achievement_id", p_achievementId).with("achievement_level", p_achievementLevel);
    addVideoRewardId(task, "achievement", "A" + formatNumber(p_achievementId) + "_" + formatNumber(p_achievementLevel));
    if (task.has_video_reward) addTask(task, SendTime::AT_ONCE);
    else
        MurroError::info("DataManager.scheduleAchievementVideoReward - Could not add video reward id " +
                         task.xml_string);
}

void DataManager::scheduleLuckyCardsVideoReward(double p_randomSeed, int p_rewardAmount, int p_loginCount,
                                                int p_counter, int p_stackCounter, int p_rewardGenerateTimestamp) {
    std::string values = formatNumber(p_randomSeed) + " , " + formatNumber(p_rewardAmount) + " , " +
                         formatNumber(p_loginCount) + " , " + formatNumber(p_counter) + " , " +
                         formatNumber(p_stackCounter) + "," + formatNumber(p_rewardGenerateTimestamp);
    if (_videoRewardsManager) _videoRewardsManager->addDebugLog("schedule_lucky_cards_video_reward - " + values);
    DataStackTask task("schedule_lucky_cards_video_reward", "schedule_lucky_cards_video_reward," + values);
    task.element("video_ad_client_seed", p_randomSeed)
        .element("video_ad_client_amount", p_rewardAmount)
        .element("video_ad_client_login_count", p_loginCount)
        .element("video_ad_client_stack_counter", p_stackCounter)
        .element("video_ad_client_counter", p_counter);
    if (p_rewardGenerateTimestamp > 0) task.element("video_ad_client_time", p_rewardGenerateTimestamp);
    addVideoRewardId(task, "lucky_cards", "", true);
    if (task.has_video_reward) addTask(task);
    else
        MurroError::info("DataManager.scheduleLuckyCardsVideoReward - Could not add video reward id " +
                         task.xml_string);
}

void DataManager::processVideoReward(const VideoRewardGeneratedId& reward, int p_rewardGenerateTimestamp,
                                     const UsableAmounts& p_afterClaimUsables) {
    std::string time = formatNumber(p_rewardGenerateTimestamp);
    if (_videoRewardsManager)
        _videoRewardsManager->addDebugLog("DM.process_waiting_rewards - " + reward.generated_def_id + " , " +
                                          formatNumber(reward.def_id) + "," + time);
    DataStackTask task("process_waiting_rewards");
    task.with("video_ad_reward_id", reward.generated_def_id).with("video_ad_def_id", reward.def_id).trace("," + time);
    if (p_rewardGenerateTimestamp > 0) task.element("video_ad_client_time", p_rewardGenerateTimestamp);
    task.onReply(bind(this, [this](const Dynamic& result) {
        if (_videoRewardsManager) _videoRewardsManager->parseVideoAdLimit(result);
    }));
    addTask(task.usables(p_afterClaimUsables), SendTime::AT_ONCE);
}

void DataManager::openLuckyCardsChest(int p_lucky_cards_seed) {
    addTask(DataStackTask("open_lucky_cards_chest").with("lucky_cards_seed", p_lucky_cards_seed), SendTime::AT_ONCE);
}

void DataManager::confirmVideoReward(bool p_force) {
    addTask(DataStackTask("confirm_video_reward"), p_force ? SendTime::AT_ONCE : SendTime::WITHIN_DELAY);
}

void DataManager::scheduleDailyTaskCooldownSpeedupVideoReward(const std::string& p_generatedVideoReference,
                                                              int p_mainDailyTaskDefId, int p_taskDefId) {
    DataStackTask task("DailyTask:PrepareVideoAdForTaskCooldownRevoke");
    task.element("reference", p_generatedVideoReference)
        .with("daily_task_id", p_mainDailyTaskDefId)
        .with("task_id", p_taskDefId);
    addVideoRewardId(task, "daily_task_cooldown_speedup");
    addTask(task, SendTime::AT_ONCE);
}

void DataManager::processVideoRewardNewServerCode(const VideoRewardGeneratedId& reward) {
    addTask(DataStackTask("VideoAd:ProcessVideoAd").with("reference", reward.generated_def_id), SendTime::AT_ONCE);
}
