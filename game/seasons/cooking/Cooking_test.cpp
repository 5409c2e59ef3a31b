#include "game/backend/records/CookingEventDefs.h"
#include <gtest/gtest.h>

/// The server counts the same.
TEST(Cooking, TheBonusOfARowIsTheNextMultipleOfFive) {
    struct Case {
        int first;
        double growth;
        std::vector<int> rows;
    };
    for (const Case& c : {Case{20, 1.4, {20, 30, 45, 65, 95}}, {10, 1, {10, 15, 20}}, {12, 1.5, {12, 20, 35}}})
        for (size_t row = 0; row < c.rows.size(); ++row)
            EXPECT_EQ(
                (CookingEventDef{.checkpointRewardScore = c.first, .rewardCoefficient = c.growth}.getCheckpointBonus(
                    int(row))),
                c.rows[row])
                << c.first << " row " << row;
}
