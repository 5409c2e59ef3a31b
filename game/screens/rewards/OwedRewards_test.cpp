#include "game/screens/rewards/OwedRewards.h"
#include <gtest/gtest.h>

TEST(OwedRewards, eachIsPaidOnceWhateverComesFirst) {
    struct Owner : Object {};
    Ref<Owner> core = make<Owner>();
    Ref<OwedRewards> owed = make<OwedRewards>();
    std::string paid;
    auto credit = bind(core, [&paid](const std::vector<ItemDef>& rewards) {
        for (const ItemDef& reward : rewards) paid += reward.type + std::to_string(reward.amount) + " ";
    });
    auto level = bind(core, [&](const std::vector<ItemDef>&) { owed->owe({{1, "usable", 2}}, credit); });
    Ref<Debt> quest = owed->owe({{1, "coins", 100}, {2, "xp", 7}}, credit);
    Ref<Debt> doubled = owed->owe({{1, "gems", 5}}, credit);
    owed->owe({}, level); // a new level owes something, too
    doubled->raise({{1, "gems", 10}});
    doubled->pay();
    EXPECT_EQ(paid, "gems10 ");
    owed->payAll();
    EXPECT_EQ(paid, "gems10 coins100 xp7 usable2 ");
    using Rewards = std::vector<ItemDef>;
    EXPECT_EQ(quest->raise({{2, "xp", 7}, {1, "coins", 200}}), Rewards({{1, "coins", 100}})) << "a late film's";
    quest->pay();
    owed->payAll();
    EXPECT_EQ(paid, "gems10 coins100 xp7 usable2 ");
    Ref<Debt> elsewhere = owed->owe({{1, "coins", 3}}, credit);
    core->dispose();
    EXPECT_EQ(elsewhere->raise({{1, "coins", 6}}), Rewards({{1, "coins", 3}})) << "the session has ended";
}

TEST(OwedRewards, whatTheServerCountsHoldsThePassesExperienceByEvent) {
    Ref<OwedRewards> owed = make<OwedRewards>();
    Ref<Debt> quest = owed->owe({{0, "eventpass_xp", 50}, {1, "material", 5}}, {});
    quest->event = 3;
    owed->owe({{1, "usable", 2}}, {})->isOfferedAgain = true;
    EXPECT_EQ(owed->getCounted(), (std::vector<ItemDef>{{3, "eventpass_xp", 50}, {1, "material", 5}}));
}
