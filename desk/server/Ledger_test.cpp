/*
 * Each test sends reports to a fresh player through ServerFeature::apply and reads the outcome
 * back from the profile, much of it filled in by completeProfile. The order of the steps matters,
 * because what one report stores is the ground for the next expectation. Where time counts, the
 * test either moves a stored moment back or sets the clock that the server code reads.
 */
#include "base/Clock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/features/Goods.h"
#include <gtest/gtest.h>

TEST(Ledger, WhatIsOwnedComesBackWithTheProfile) {
    Player player;
    Dynamic profile = Dynamic::object(), result = Dynamic::object();
    ServerFeature::completeProfile(player, profile);
    EXPECT_EQ(profile["materials"]["item"][0]["amount"].toInt(), 300);
    EXPECT_EQ(profile["stamina"].toInt(), 100);
    // Goods are "type:id:amount," with totals, not differences: material 1 falls from 300 to 0 and
    // leaves the list, while material 2, which isn't mentioned, keeps its 20.
    ServerTask task{"desk_goods",
                    {{"goods", "material:1:0,material:7:12,artifact:3:1,artifact:5:1,passive_effect_extension:2:4,"},
                     {"level", "6"},
                     {"exp", "11"},
                     {"stamina", "5"},
                     {"stamina_max", "70"},
                     {"stamina_regen", "36"},
                     {"speedup", "100"}}};
    ServerFeature::apply(player, task, result);
    ServerFeature::completeProfile(player, profile);
    EXPECT_EQ(profile["materials"]["item"].toJson(), R"([{"def_id":2,"amount":20},{"def_id":7,"amount":12}])");
    EXPECT_EQ(profile["artifacts"].toText(), "3,5");
    EXPECT_EQ(profile["passive_effect_extension"]["item"][0]["extension_level"].toInt(), 4);
    EXPECT_EQ(player.profile["level"].toInt(), 6);
    EXPECT_EQ(profile["stamina"].toInt(), 5);
    EXPECT_NEAR(profile["stamina_time"].toInt(), 100, 1);
    // Moving the stored moment back by 1000 seconds gives ten steps of 100 seconds each, so 5
    // becomes 15, still below the maximum of 70.
    player.part("energy").set("at", player.part("energy")["at"].toDouble() - 1000);
    ServerFeature::completeProfile(player, profile);
    EXPECT_EQ(profile["stamina"].toInt(), 15);
    task.fields["goods"] = "rubbish,";
    EXPECT_THROW(ServerFeature::apply(player, task, result), Refusal);
}

TEST(Ledger, ACostumeThatComesLateIsPaidInGemsToWhoHasItByNow) {
    Player player;
    // The second round finds the costume owned: the list keeps a single 29, and 45 of material 2
    // come on top of the first 20.
    for (int i = 0; i < 2; ++i) Goods::add(player, "murro_skin", 29, 1);
    EXPECT_EQ(player.profile["murro_skins"].toText(), "29");
    EXPECT_EQ(player.part("goods")["material"]["2"].toInt(), 20 + 45);
}

/// In New York the day begins five hours later.
TEST(Ledger, PresentsAndTasksFollowThePlayersOwnDay) {
    Player player;
    Dynamic result = Dynamic::object();
    constexpr int64_t MIDNIGHT = 20000LL * 86400 * 1000, HOUR = 3600 * 1000;
    auto act = [&](const std::string& action, const std::map<std::string, std::string>& fields) {
        ServerFeature::apply(player, {action, fields}, result);
    };
    // The clock stays at the hour asked for, so the actions that follow happen then too.
    auto ask = [&player](double hour) {
        Clock::useSteps(MIDNIGHT + int64_t(hour * HOUR));
        Dynamic profile = Dynamic::object();
        ServerFeature::completeProfile(player, profile);
        return profile;
    };
    // Two hours before midnight UTC it is 17:00 for this player. Hour 4 is 23:00 of the same day,
    // and 5.1 is six minutes into the next, when the tasks start afresh.
    ask(-2);
    act("desk_goods", {{"goods", "material:1:5,"}, {"time_zone", "-18000"}});
    act("confirm_daily_reward", {{"dr_id", "3"}});
    act("desk_daily_tasks", {{"state", R"({"def_id":1,"tokens":150})"}});
    act("desk_daily_tasks", {{"state", R"({"def_id":0,"tokens":150})"}});
    EXPECT_EQ(ask(4)["dr_tz_offset"].toInt(), -18000);
    EXPECT_EQ(ask(4)["daily_task"]["def_id"].toInt(), 0) << "he has done all of today's";
    EXPECT_EQ(ask(5.1)["daily_task"].toJson(), R"({"def_id":1,"tokens":0,"claimed_rewards":"","tasks":[]})");
    // At each hour it is midnight somewhere: who flies on takes his calendar along, once in a week.
    for (auto [hour, zone] : {std::pair(6, 39600), {7, 36000}, {8 * 24, 36000}, {8 * 24 + 1, 32400}}) {
        // The first two zones come within a week of the first one and change nothing. After eight
        // days 36000 is accepted, which makes 32400 an hour later too early again.
        Clock::useSteps(MIDNIGHT + hour * HOUR);
        act("desk_goods", {{"goods", "material:1:5,"}, {"time_zone", std::to_string(zone)}});
        EXPECT_EQ(ask(hour)["dr_tz_offset"].toInt(), hour < 24 ? -18000 : 36000) << hour;
    }
    // The clock is shared by the process, so later tests would otherwise stay at the hour set
    // last.
    Clock::useSystem();
}
