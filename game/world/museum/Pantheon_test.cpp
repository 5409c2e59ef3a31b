#include "game/world/museum/RizavidManager.h"
#include <gtest/gtest.h>

TEST(Pantheon, KnowsItsQuestsHoweverTheyAreWritten) {
    RizavidStruct god{.name = "old_forge", .badgeAsset = "b7"};
    EXPECT_TRUE(god.isQuestLineForThisGod("Old Forge"));
    EXPECT_FALSE(god.isQuestLineForThisGod("New Forge"));
    EXPECT_FALSE(god.isQuestLineForThisGod(""));
}

TEST(Pantheon, HasABadgeForWhoeverIsWhole) {
    RizavidStruct god{.badgeAsset = "b7"};
    EXPECT_EQ(god.getBadgeAssetState(), "b72");
    god.isFinished = true;
    EXPECT_EQ(god.getBadgeAssetState(), "b71");
}
