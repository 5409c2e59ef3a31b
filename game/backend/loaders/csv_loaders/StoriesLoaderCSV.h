#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"

/// What stories pay, one reward a row.
class StoriesRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    int getAmount(int id) { return getValueInt(id, _index_amount); }
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }      // 0: of every region

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_region_id{this, "region_id"};
};

/// The stories: events of a limited time with their own mines and quests. Times are the server's seconds.
class StoriesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    StoriesLoaderCSV();

    const std::vector<int>& getLocations(int id) { return getValueVectorInt(id, _index_locations); }
    // the event map's second row
    const std::vector<int>& getExtendedLocations(int id) { return getValueVectorInt(id, _index_extended_locations); }
    const std::vector<int>& getQuests(int id) { return getValueVectorInt(id, _index_quests); }
    // all finished: so is the story
    const std::vector<int>& getEndQuests(int id) { return getValueVectorInt(id, _index_end_quests); }
    const std::vector<int>& getAchievements(int id) { return getValueVectorInt(id, _index_achievements); }
    const std::vector<int>& getCollections(int id) { return getValueVectorInt(id, _index_collections); }
    // gone when it is bought anew
    const std::vector<int>& getTokens(int id) { return getValueVectorInt(id, _index_tokens); }

    int getPremium(int id) { return getValueInt(id, _index_premium); } // 1: bought for gems; 0: comes by itself
    // days for which its shop stays open afterwards
    int getSaleEnd(int id) { return getValueInt(id, _index_sale_end); }
    int getPrepare(int id) { return getValueInt(id, _index_prepare); } // when it is announced; 0: it isn't
    int getStart(int id) { return getValueInt(id, _index_start); }
    int getEnd(int id) { return getValueInt(id, _index_end); }
    int getSleep(int id) { return getValueInt(id, _index_sleep); } // the end for those who haven't begun it
    int getStartQuest(int id) { return getValueInt(id, _index_start_quest); }
    int getLevel(int id) { return getValueInt(id, _index_level); }
    int getDuration(int id) { return getValueInt(id, _index_duration); } // of a bought one
    // the windmill that comes with a bought one
    int getWmId(int id) { return getValueInt(id, _index_wm_id); }
    int getWmAmount(int id) { return getValueInt(id, _index_wm_amount); }
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }
    int getGemsPrice(int id) { return getValueInt(id, _index_gems_price); }
    int getQuestCount(int id) { return getValueInt(id, _index_quest_count); }
    int getLeaderBoardId(int id) { return getValueInt(id, _index_leaderboard_id); }

    // What else belongs to it; 0: nothing of that kind
    int getEventPassId(int id) { return getValueInt(id, _index_eventpass_id); }
    int getCraftingEventId(int id) { return getValueInt(id, _index_crafting_event_id); }
    int getCookingEventId(int id) { return getValueInt(id, _index_cooking_event_id); }
    int getTutorialEventId(int id) { return getValueInt(id, _index_tutorial_event_id); }
    int getTowerId(int id) { return getValueInt(id, _index_tower_id); }

    // Keys of texts and names of pictures
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    std::string getDesc(int id) { return getValueString(id, _index_desc); }
    std::string getIntroDesc(int id) { return getValueString(id, _index_intro_desc); }
    // behind its map
    std::string getBgGraphics(int id) { return getValueString(id, _index_bg_graphics); }
    // on shelves and cards
    std::string getShelfGraphics(int id) { return getValueString(id, _index_shelf_graphics); }
    // marks what belongs to it
    std::string getShopIconGraphics(int id) { return getValueString(id, _index_shop_icon_graphics); }
    // in its popups
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    std::string getIntroGraphics(int id) { return getValueString(id, _index_intro_graphics); }

    std::vector<ItemDef> getRewards(int id);
    std::vector<ItemDef> getRewardsForSegmentedRegion(int id, int p_segmented_region_id);
    int getEventIdByTutorialEventId(int p_tutorialEventId); // -1: none
    int getEventIdByEventpassId(int p_eventpassId); // -1: none

private:
    int find(int column, int value);

    Column _index_locations{this, "locations"};
    Column _index_extended_locations{this, "extended_locations"};
    Column _index_quests{this, "quests"};
    Column _index_end_quests{this, "end_quests"};
    Column _index_achievements{this, "achievements"};
    Column _index_collections{this, "collections"};
    Column _index_premium{this, "premium"};
    Column _index_reward{this, "reward"};
    Column _index_sale_end{this, "sale_end"};
    Column _index_prepare{this, "prepare"};
    Column _index_start{this, "start"};
    Column _index_end{this, "end"};
    Column _index_sleep{this, "sleep"};
    Column _index_start_quest{this, "start_quest"};
    Column _index_level{this, "level"};
    Column _index_duration{this, "duration"};
    Column _index_wm_id{this, "wm_id"};
    Column _index_wm_amount{this, "wm_amount"};
    Column _index_order_id{this, "order_id"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_bg_graphics{this, "bg_graphics"};
    Column _index_gems_price{this, "gems_price"};
    Column _index_desc{this, "desc"};
    Column _index_shelf_graphics{this, "shelf_graphics"};
    Column _index_shop_icon_graphics{this, "shop_icon_graphics"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_intro_graphics{this, "intro_graphics"};
    Column _index_intro_desc{this, "intro_desc"};
    Column _index_tokens{this, "tokens"};
    Column _index_eventpass_id{this, "eventpass_id"};
    Column _index_crafting_event_id{this, "crafting_event_id"};
    Column _index_cooking_event_id{this, "cooking_event_id"};
    Column _index_tutorial_event_id{this, "tutorial_event_id"};
    Column _index_quest_count{this, "quest_count"};
    Column _index_tower_id{this, "tower_id"};
    Column _index_leaderboard_id{this, "leaderboard_id"};
    Ref<StoriesRewardsLoaderCSV> _rewardsLoader;
};
