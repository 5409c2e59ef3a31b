#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"
#include <map>
#include <memory>

/// One level of an achievement: what it takes, and what it brings.
struct AchievementLevelDef {
    int level_id = 0;
    std::string name;
    int amount = 0, fb_points = 0;
    std::vector<ItemDef> rewards;
};
using AchievementLevels = std::shared_ptr<const std::vector<AchievementLevelDef>>;

using AchievementsLevelsRewardABTestLoaderCSV = ItemsABTestLoaderCSV;

/// Rewards of levels, one a row.
class AchievementsLevelsRewardLoaderCSV : public TestedItemsLoaderCSV<RegionItemsLoaderCSV> {
public:
    AchievementsLevelsRewardLoaderCSV() : TestedItemsLoaderCSV("achievements_levels_reward_ab_tests") {}
};

/// The levels of all achievements, one a row.
class AchievementsLevelsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    AchievementLevelDef getLevel(int id, AchievementsLevelsRewardLoaderCSV& rewards);

private:
    Column _index_level_id{this, "level_id"};
    Column _index_name{this, "name"};
    Column _index_amount{this, "amount"};
    Column _index_fb_points{this, "fb_points"};
    Column _index_reward{this, "reward"};
};

/// What the museum counts: an action on a kind of thing.
class AchievementsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    AchievementsLoaderCSV();
    TextColumn getNameLoc{this, "name_loc"};
    TextColumn getDesc{this, "desc"};
    // with room for the whole amount; "" for most
    TextColumn getDescDynamic{this, "dynamic_desc"};
    int getObjectId(int id) { return getValueInt(id, _index_object_id); } // 0 stands for none, not for all
    std::string getType(int id) { return getValueString(id, _index_type); }
    TextColumn getAction{this, "action"};
    int getRegionId(int id) { return getValueInt(id, _index_region_id); } // from which it is known
    IntColumn getEventId{this, "event_id"};
    TextColumn getMobileAsset{this, "mobile_asset"};
    IntColumn getHide{this, "hide"};
    TextColumn getPlatform{this, "platform"};
    AchievementLevels getLevels(int id); // shared by all who ask

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_region_id{this, "region_id"};
    Column _index_levels{this, "levels"};
    Ref<AchievementsLevelsRewardLoaderCSV> _rewardLoader;
    Ref<AchievementsLevelsLoaderCSV> _levelsLoader;
    std::map<int, AchievementLevels> _levels;
};
