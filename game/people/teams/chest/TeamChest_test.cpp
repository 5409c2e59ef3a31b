/*
 * Checks how the team chest tables are read: which tasks a chest offers in a region, and in what
 * order its chests are filled. Each test feeds short texts with a header row and columns split by
 * bars, so it needs no game data.
 */
#include "game/backend/loaders/csv_loaders/TeamChestsLoaderCSV.h"
#include <gtest/gtest.h>

TEST(TeamChests, OfferTheTasksOfARegionAndThoseOfAll) {
    Ref<TeamChestsLoaderCSV> table = make<TeamChestsLoaderCSV>();
    // The 0 among the tasks is no task and must not turn up in any result.
    table->read("id|gems_cancel_task|end_lock_seconds|chests|tasks\n1|3|3600|2,1|5,6,0,7\n");
    table->tasks().read("id|name_loc|region_id|type|amount|map_tokens_reward|chance\n5|a|0|dig_tiles|10|2|1\n6|b|1|dig_"
                        "tiles|20|3|1\n7|c|2|earn_coins|5|1|1\n");
    // Task 7 belongs to region 2 and task 5, with region 0, to all; task 6 is for region 1 only.
    EXPECT_EQ(table->getTaskIdsForChest(1, 2), (std::vector<int>{5, 7}));
    EXPECT_EQ(table->getTaskIdsForChest(1, 0), (std::vector<int>{5, 6, 7})) << "region 0 asks for all";
    // An unknown chest gives an empty list.
    EXPECT_TRUE(table->getTaskIdsForChest(9, 1).empty());
    TaskDef task = table->tasks().getTask(6);
    EXPECT_EQ(task.type, "dig_tiles");
    EXPECT_EQ(task.maxProgress, 20);
    EXPECT_EQ(task.tokens_reward, 3);
    EXPECT_FALSE(task.isFinished());
    table->dispose();
}

TEST(TeamChests, AreFilledInTheirOrder) {
    Ref<TeamChestsLoaderCSV> table = make<TeamChestsLoaderCSV>();
    table->read("id|gems_cancel_task|end_lock_seconds|chests|tasks\n1|3|3600|7,8,9|\n");
    // The order_id values 3, 1, 2 decide, not the order 7, 8, 9 in the chest's own row.
    table->chests().read("id|name_loc|order_id|map_tokens|spine_asset|rewards\n7|a|3|0||\n8|b|1|20||\n9|c|2|30||\n");
    EXPECT_EQ(table->getChests(1), (std::vector<int>{8, 9, 7}));
    EXPECT_EQ(table->chests().getMapTokens(9), 30);
    EXPECT_EQ(table->chests().getMapTokens(7), 1000) << "what needs nothing would be full at once";
    table->dispose();
}
