#include "game/seasons/passes/PassInstance.h"
#include <gtest/gtest.h>

namespace {

/// Levels at 20, 60 and 120, then a chest for every 50.
struct Pass : PassInstance {
    Pass(GCallback1<int>& changed, GCallback1<int>& bought) : PassInstance(nullptr, 1, 0, changed, bought) {
        std::vector<PassMilestoneDef> levels;
        for (int needed : {20, 40, 60}) {
            PassMilestoneDef level{.progress_requirement = needed, .order_id = int(levels.size()) + 1};
            level.rewards = {{.type = "material", .amount = 1},
                             {.type = "material", .amount = 2, .premium = true},
                             {.type = "material", .amount = 3, .region_id = 4}};
            levels.push_back(level);
        }
        levels.push_back({.progress_requirement = 50,
                          .order_id = 4,
                          .recurrent = true,
                          .rewards = {{.type = "random_reward", .premium = true}}});
        setData(levels, false);
    }
    PassType getType() const override { return PassType::EVENT; }
    void confirmPassRewardOnBackend(int) override {}
    void sendLevel(int level) override { told += "level " + std::to_string(level) + " "; }
    void sendChestAvailable() override { told += "chest "; }
    std::string told;
};

} // namespace

TEST(Passes, ProgressGivesLevelsThenChests) {
    GCallback1<int> changed, bought;
    Ref<Pass> pass = make<Pass>(changed, bought);
    struct Case {
        int progress, level, inLevel, unclaimed, unclaimedPremium, chests;
    };
    for (const Case& c : {Case{0, 1, 0, 0, 0, 0},
                          {19, 1, 19, 0, 0, 0},
                          {20, 2, 0, 1, 2, 0},
                          {119, 3, 59, 2, 4, 0},
                          {120, 3, 60, 3, 6, 0},
                          {169, 3, 60, 3, 6, 0},
                          {225, 3, 60, 3, 8, 2}}) {
        SCOPED_TRACE(c.progress);
        pass->setProgressAndPremium(c.progress, false);
        EXPECT_EQ(pass->getCurrentLevel(), c.level);
        EXPECT_EQ(std::min(pass->getCurrentLevelXp(), pass->getCurrentLevelMaxXp()), c.inLevel);
        EXPECT_EQ(pass->getNumberOfUnclaimedRewards(), c.unclaimed);
        EXPECT_EQ(pass->getNumberOfUnclaimedChests(), c.chests);
        pass->setProgressAndPremium(c.progress, true);
        EXPECT_EQ(pass->getNumberOfUnclaimedRewards(), c.unclaimedPremium);
    }
}

TEST(Passes, TellsEachLevelOnce) {
    GCallback1<int> changed, bought;
    Ref<Pass> pass = make<Pass>(changed, bought);
    pass->setProgressAndPremium(10, true);
    for (int value : {5, 5, 100, 49, 1, 100}) pass->addProgress(value);
    EXPECT_EQ(pass->told, "level 1 level 2 level 3 chest chest chest ");
}
