#include "game/seasons/passes/StoryPassDataManager.h"
#include "client/log/MurroError.h"
#include "game/backend/DataManager.h"
#include "game/backend/DataStackTask.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"

static const FeatureData::Register<StoryPassDataManager> registered;

StoryPassDataManager* DataManager::getStoryPassDataManager() const { return getFeature<StoryPassDataManager>(); }

StoryPassDataManager::StoryPassDataManager(DataManager* dataManager) : _dataManager(dataManager) {}

/// Of several passes the first counts.
void StoryPassDataManager::readProfile(const Dynamic& profile) {
    std::vector<Dynamic> passes = readList(profile["game_pass"]);
    if (passes.empty() || !passes[0].isObject()) return;
    PassBackendData pass{readInt(passes[0]["id"]), readInt(passes[0]["region_id"]), readInt(passes[0]["progress"]), {}};
    for (const Dynamic& row : readList(passes[0]["rows"])) {
        std::vector<int>& claimed = pass.claimedRewards[readInt(row["game_pass_row_id"])];
        claimed.clear();
        for (const Dynamic& level : readList(row["claimed_rewards"])) claimed.push_back(readInt(level));
    }
    _pass = pass;
}

void StoryPassDataManager::activate(int gamePassId) {
    _dataManager->addTask(DataStackTask("MainStoryPass:Activate")
                              .with("main_story_pass_id", gamePassId)
                              .element("time", ServerTime::getTimestamp()),
                          SendTime::AT_ONCE);
}

void StoryPassDataManager::claimReward(int passId, int rowId, int milestoneId, int clientSeed,
                                       const std::string& placement) {
    DataStackTask task = DataStackTask("GamePass:ClaimReward")
                             .with("id", passId)
                             .with("row_id", rowId)
                             .with("milestone_id", milestoneId);
    task.element("time", ServerTime::getTimestamp()).element("client_seed", clientSeed);
    if (!placement.empty()) {
        _dataManager->addVideoRewardId(task, placement);
        if (!task.has_video_reward)
            MurroError::info("StoryPassDataManager.claimReward - Could not add video reward id " + task.xml_string);
    }
    _dataManager->addTask(task, task.has_video_reward ? SendTime::AT_ONCE : SendTime::WITHIN_DELAY);
}
