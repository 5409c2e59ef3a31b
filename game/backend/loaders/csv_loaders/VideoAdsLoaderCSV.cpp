#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "game/backend/ServerTime.h"

static const Register<VideoAdsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("VideoAdsLoaderCSV");

// One offer

bool VideoAdsRewardsDef::lists(const std::string& cell, int id) {
    if (cell == ALL || cell == NONE) return cell == ALL;
    std::vector<std::string> ids = split(cell, ",");
    return contains(ids, formatNumber(id));
}

bool VideoAdsDef::isRunning() const { return start <= ServerTime::getTimestamp() && ServerTime::getTimestamp() < end; }

/// Every rule for its kind has to agree; without one it stays as it is.
bool VideoAdsDef::isAllowedReward(const ItemDef& reward) const {
    bool handled = false;
    for (const VideoAdsRewardsDef& rule : rewards) {
        if (!rule.isHandlingItemType(reward)) continue;
        if (!rule.isAllowed(reward)) return false;
        handled = true;
    }
    return handled;
}

ItemDef VideoAdsDef::multiply(ItemDef reward) const {
    if (isAllowedReward(reward)) reward.amount = truncToInt(reward.amount * coefficient);
    return reward;
}

std::vector<ItemDef> VideoAdsDef::getAllowedRewards(const std::vector<ItemDef>& list) const {
    std::vector<ItemDef> allowed;
    std::copy_if(list.begin(), list.end(), std::back_inserter(allowed),
                 [this](const ItemDef& reward) { return isAllowedReward(reward); });
    return allowed;
}

std::vector<int> VideoAdsDef::getRewardAfterXIdAsArray() const {
    std::vector<int> ids;
    for (const std::string& id : split(rewardAfterXId, ",")) ids.push_back(ReflectUtil::stringToIntDef(id, 0));
    return ids;
}

// The table

VideoAdsLoaderCSV::VideoAdsLoaderCSV()
    : _rewardsLoader(make<VideoAdRewardsLoaderCSV>()), _videoAdsABTestLoaderCSV(make<VideoAdsABTestLoaderCSV>()) {
    addSubmodule(_rewardsLoader.get(), "video_ads_reward_specs");
    addSubmodule(_videoAdsABTestLoaderCSV.get(), "video_ads_ab_tests");
}

const VideoAdsDef& VideoAdsLoaderCSV::getVideoAdDef(int id) {
    auto known = _ads.find(id);
    if (known != _ads.end()) return known->second;
    VideoAdsDef def{.defId = id,
                    .type = getValueString(id, _index_type),
                    // an empty cell is no number, and multiplies nothing
                    .coefficient = std::max(1.0, getValueNumber(id, _index_reward_coefficient)),
                    .coefficientLoc = getValueString(id, _index_reward_coefficient_loc),
                    .dailyLimit = getValueInt(id, _index_daily_limit),
                    .start = getValueInt(id, _index_start),
                    .end = getValueInt(id, _index_end),
                    .reqQuests = getReqQuests(id),
                    .reqOr = getReqOr(id),
                    .rewardAfterXType = getValueString(id, _index_reward_after_x_type),
                    .rewardAfterXId = getValueString(id, _index_reward_after_x_id),
                    .rewardAfterXCount = getValueInt(id, _index_reward_after_x_count),
                    .cooldownSeconds = getValueInt(id, _index_cooldown_seconds),
                    .dailyLimitCooldownSeconds = getValueInt(id, _index_daily_limit_cooldown)};
    for (int rule : getValueVectorInt(id, _index_reward_specs)) def.rewards.push_back(_rewardsLoader->getRule(rule));
    return _ads[id] = def;
}

const VideoAdsDef* VideoAdsLoaderCSV::getRunningVideoAdDefByType(const std::string& type) {
    for (int id : getKeys())
        if (getValueString(id, _index_type) == type && getVideoAdDef(id).isRunning()) return &getVideoAdDef(id);
    return nullptr;
}

const VideoAdsDef* VideoAdsLoaderCSV::getVideoAdDefByType(const std::string& type) {
    for (int id : getKeys())
        if (getValueString(id, _index_type) == type) return &getVideoAdDef(id);
    return nullptr;
}

int VideoAdsLoaderCSV::getRewardIdByPlacement(const std::string& type) {
    const VideoAdsDef* def = getVideoAdDefByType(type);
    return def ? getRewardId(def->defId) : 0;
}

std::vector<int> VideoAdsLoaderCSV::getReqQuests(int id) {
    return REQ_QUEST_DISABLED ? std::vector{0} : getValueVectorInt(id, _index_req_quest);
}

std::vector<int> VideoAdsLoaderCSV::getReqOr(int id) {
    if (REQ_OR_DISABLED) return {0};
    int other = getEarlyRebalanceAbTestGroupId(_videoAdsABTestLoaderCSV, id, getValueVectorInt(id, _index_ab_tests));
    return other ? _videoAdsABTestLoaderCSV->getReqOr(other) : getValueVectorInt(id, _index_req_or);
}
