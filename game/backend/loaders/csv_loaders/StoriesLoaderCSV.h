#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"

/// What stories pay, one reward a row.
class StoriesRewardsLoaderCSV : public RegionItemsLoaderCSV {};

/// The stories: events of a limited time with their own mines and quests. Times are the server's seconds.
class StoriesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    StoriesLoaderCSV();

    IntsColumn getLocations{this, "locations"};
    // the event map's second row
    IntsColumn getExtendedLocations{this, "extended_locations"};
    IntsColumn getQuests{this, "quests"};
    // all finished: so is the story
    IntsColumn getEndQuests{this, "end_quests"};
    IntsColumn getAchievements{this, "achievements"};
    IntsColumn getCollections{this, "collections"};
    // gone when it is bought anew
    IntsColumn getTokens{this, "tokens"};

    IntColumn getPremium{this, "premium"}; // 1: bought for gems; 0: comes by itself
    // days for which its shop stays open afterwards
    IntColumn getSaleEnd{this, "sale_end"};
    IntColumn getPrepare{this, "prepare"}; // when it is announced; 0: it isn't
    IntColumn getStart{this, "start"};
    IntColumn getEnd{this, "end"};
    IntColumn getSleep{this, "sleep"}; // the end for those who haven't begun it
    IntColumn getStartQuest{this, "start_quest"};
    IntColumn getLevel{this, "level"};
    IntColumn getDuration{this, "duration"}; // of a bought one
    // the windmill that comes with a bought one
    IntColumn getWmId{this, "wm_id"};
    IntColumn getWmAmount{this, "wm_amount"};
    IntColumn getOrderId{this, "order_id"};
    IntColumn getGemsPrice{this, "gems_price"};
    IntColumn getQuestCount{this, "quest_count"};
    IntColumn getLeaderBoardId{this, "leaderboard_id"};

    // What else belongs to it; 0: nothing of that kind
    int getEventPassId(int id) { return getValueInt(id, _index_eventpass_id); }
    IntColumn getCraftingEventId{this, "crafting_event_id"};
    IntColumn getCookingEventId{this, "cooking_event_id"};
    int getTutorialEventId(int id) { return getValueInt(id, _index_tutorial_event_id); }
    IntColumn getTowerId{this, "tower_id"};

    // Keys of texts and names of pictures
    TextColumn getNameLoc{this, "name_loc"};
    TextColumn getDesc{this, "desc"};
    TextColumn getIntroDesc{this, "intro_desc"};
    // behind its map
    TextColumn getBgGraphics{this, "bg_graphics"};
    // on shelves and cards
    TextColumn getShelfGraphics{this, "shelf_graphics"};
    // marks what belongs to it
    TextColumn getShopIconGraphics{this, "shop_icon_graphics"};
    // in its popups
    TextColumn getMobileAsset{this, "mobile_asset"};
    TextColumn getIntroGraphics{this, "intro_graphics"};

    std::vector<ItemDef> getRewards(int id);
    std::vector<ItemDef> getRewardsForSegmentedRegion(int id, int p_segmented_region_id);
    int getEventIdByTutorialEventId(int p_tutorialEventId); // -1: none
    int getEventIdByEventpassId(int p_eventpassId); // -1: none

private:
    int find(int column, int value);

    Column _index_reward{this, "reward"};
    Column _index_eventpass_id{this, "eventpass_id"};
    Column _index_tutorial_event_id{this, "tutorial_event_id"};
    Ref<StoriesRewardsLoaderCSV> _rewardsLoader;
};
