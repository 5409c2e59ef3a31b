#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"
#include <map>

/// Which things of one kind a video may multiply.
struct VideoAdsRewardsDef {
    static inline const std::string ALL = "all", NONE = "none";
    std::string type; // of the things
    std::string allow, deny; // ALL, NONE, or ids with commas
    bool isHandlingItemType(const ItemDef& item) const { return item.type == type; }
    bool isAllowed(const ItemDef& item) const {
        return isHandlingItemType(item) && !lists(deny, item.object_id) && lists(allow, item.object_id);
    }

private:
    static bool lists(const std::string& cell, int id);
};

/// One offer of rewarded videos: where, when, how many, for whom and for what.
struct VideoAdsDef {
    int defId = 0;
    std::string type; // the placement
    double coefficient = 1; // of the rewards that it multiplies
    std::string coefficientLoc;
    int dailyLimit = 0, start = 0, end = 0;
    std::vector<VideoAdsRewardsDef> rewards;
    std::vector<int> reqQuests, reqOr; // all of these quests, one of those
    std::string rewardAfterXType, rewardAfterXId;
    int rewardAfterXCount = 0, cooldownSeconds = 0, dailyLimitCooldownSeconds = 0;

    bool isRunning() const;
    bool isAllowedReward(const ItemDef& reward) const; // may it be multiplied?
    ItemDef multiply(ItemDef reward) const; // as it is after the film
    std::vector<ItemDef> getAllowedRewards(const std::vector<ItemDef>& list) const;
    bool hasAnyAllowedRewards(const std::vector<ItemDef>& list) const { return !getAllowedRewards(list).empty(); }
    std::vector<int> getRewardAfterXIdAsArray() const;
};

class VideoAdRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    VideoAdsRewardsDef getRule(int id) {
        return {getValueString(id, _index_type), getValueString(id, _index_allow), getValueString(id, _index_deny)};
    }

private:
    Column _index_type{this, "type"};
    Column _index_allow{this, "allow"};
    Column _index_deny{this, "deny"};
};

class VideoAdsABTestLoaderCSV : public DefinitionLoaderCSVBaseClass, public IGroupLoader {
public:
    std::string getGroup(int id) override { return getValueString(id, _index_group); }
    const std::vector<int>& getReqOr(int id) { return getValueVectorInt(id, _index_req_or); }

private:
    Column _index_group{this, "group"};
    Column _index_req_or{this, "req_or"};
};

/// All offers of rewarded videos. A placement may have several, one after the other.
class VideoAdsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    static inline bool REQ_OR_DISABLED = false, REQ_QUEST_DISABLED = false; // for groups of a test

    VideoAdsLoaderCSV();
    const VideoAdsDef* getRunningVideoAdDefByType(const std::string& type); // null: none now
    const VideoAdsDef* getVideoAdDefByType(const std::string& type); // the first, whether it runs or not
    const VideoAdsDef& getVideoAdDef(int id);
    std::vector<int> getReqQuests(int id);
    std::vector<int> getReqOr(int id);
    TextColumn getRewardType{this, "reward_type"};
    IntColumn getRewardId{this, "reward_id"}; // a pool of random rewards
    IntsColumn getRewardIds{this, "reward_ids"};
    int getRewardIdByPlacement(const std::string& type);

private:
    Column _index_type{this, "type"};
    Column _index_ab_tests{this, "ab_tests"};
    Column _index_reward_coefficient{this, "reward_coefficient"};
    Column _index_reward_coefficient_loc{this, "reward_coefficient_loc"};
    Column _index_daily_limit{this, "daily_limit"};
    Column _index_start{this, "start"};
    Column _index_end{this, "end"};
    Column _index_req_quest{this, "req_quest"};
    Column _index_req_or{this, "req_or"};
    Column _index_reward_specs{this, "reward_specs"};
    Column _index_reward_after_x_type{this, "reward_after_x_type"};
    Column _index_reward_after_x_id{this, "reward_after_x_id"};
    Column _index_reward_after_x_count{this, "reward_after_x_count"};
    Column _index_cooldown_seconds{this, "cooldown_seconds"};
    Column _index_daily_limit_cooldown{this, "daily_limit_cooldown"};
    Ref<VideoAdRewardsLoaderCSV> _rewardsLoader;
    Ref<VideoAdsABTestLoaderCSV> _videoAdsABTestLoaderCSV;
    std::map<int, VideoAdsDef> _ads;
};
