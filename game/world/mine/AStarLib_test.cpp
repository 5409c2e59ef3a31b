#include "game/world/mine/AStarLib.h"
#include <gtest/gtest.h>

TEST(AStarLib, AlwaysTakesTheSameOfEquallyShortWays) {
    using Path = std::vector<int>;
    AStarLib small(3, 3), five(5, 5), walled(4, 4);
    EXPECT_EQ(small.findPath(0, 0, 2, 2), (Path{0, 1, 0, 2, 1, 2, 2, 2}));
    EXPECT_EQ(five.findPath(2, 2, 0, 0), (Path{1, 2, 0, 2, 0, 1, 0, 0}));
    walled.setWalkability(1, 0, 32);
    walled.setWalkability(1, 1, 1);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(walled.findPath(0, 0, 2, 0), (Path{0, 1, 0, 2, 1, 2, 2, 2, 2, 1, 2, 0}));
    EXPECT_EQ(walled.findPath(0, 0, 1, 0), Path());
    EXPECT_EQ(walled.findPath(0, 0, 0, 0), Path());
    EXPECT_EQ(walled.findPath(0, 0, 4, 0), Path());
    walled.setWalkability(0, 1, 1);
    EXPECT_EQ(walled.findPath(0, 0, 3, 3), Path());
}
