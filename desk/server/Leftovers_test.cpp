#include "base/Text.h"
#include "desk/server/Cashier.h"
#include "desk/server/Leftovers.h"
#include "desk/server/Seasons.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "desk/server/features/Passes.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <set>
#include <sstream>
#include <unistd.h>

namespace {

constexpr int DAY = 86400, FIRST = 19989 * DAY; // a round of events begins

struct Leavings : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("murro-ends-" + std::to_string(getpid()));
    Player player{.id = "41"};

    void SetUp() override {
        beginRound(0);
        goTo(0);
        Seasons::begin(player);
    }
    void TearDown() override {
        std::filesystem::remove_all(folder);
        Clock::useSystem();
    }
    /// Tables with the dates of that round.
    void beginRound(int round) {
        std::filesystem::create_directories(folder / "quarn");
        for (const char* table : {"events.quarn", "main_story_passs.quarn", "special_weeks.quarn"}) {
            std::stringstream text;
            text << std::ifstream("desk/cdn/quarn/" + std::string(table)).rdbuf();
            std::string dated = text.str();
            for (int day = 0; day <= 28; ++day)
                dated = replaceAll(dated, "{day " + std::to_string(day) + "}",
                                   std::to_string(FIRST + (round * 28 + day) * DAY));
            std::ofstream(folder / "quarn" / table) << dated;
        }
        Tables::setFolders({folder, "desk/cdn"});
    }
    void goTo(double day) { Clock::useSteps(int64_t((FIRST + day * DAY) * 1000)); }

    /// What has come by mail since, as "21 usable 3 3, material 2 5;"
    std::string fetch() {
        Leftovers::gather(player);
        Seasons::begin(player);
        std::string all;
        for (const Dynamic& mail : player.part(Leftovers::MAILS, true).items()) {
            all += mail["def_id"].toText();
            std::set<std::string> rewards; // features pay in any order
            for (const Dynamic& reward : mail["rewards"].items())
                rewards.insert(" " + reward["type"].toText() + ":" + reward["object_id"].toText() + "x" +
                               reward["amount"].toText());
            for (const std::string& reward : rewards) all += reward;
            all += ";";
        }
        player.state.set(Leftovers::MAILS, Dynamic::array());
        return all;
    }
};

} // namespace

TEST_F(Leavings, OfTheCookOffAndTheFairComeOnce) {
    goTo(24);
    player.state.set("cooking", Dynamic::object({{"score", 240},
                                                 {"claimed_rewards", "1"},
                                                 {"game", Dynamic::object({{"score", 60}, {"dead", 1}})}}));
    player.state.set("crafting", Dynamic::object({{"progress", 11}, {"claimed", 1}}));
    player.state.set("production", Dynamic::object({{"places", "caravan:1:5:0,crafting:49:9:0,crafting:0:0:0,"}}));
    EXPECT_EQ(fetch(), "");
    goTo(25.1); // the fair's shop is still open
    EXPECT_EQ(fetch(), "22 material:64x1 material:65x1;");
    goTo(27.1);
    EXPECT_EQ(fetch(), "21 material:2x5 usable:3x3;");
    EXPECT_EQ(player.part("production")["places"].toText(), "caravan:1:5:0,crafting:0:0:0,crafting:0:0:0,");
    EXPECT_EQ(fetch(), "");
}

TEST_F(Leavings, OfPassesComeAlsoFourWeeksLater) {
    auto report = [this](int event, int story) {
        Dynamic state = Dynamic::object();
        if (event)
            state.set("event_pass",
                      Dynamic::fromJson(
                          R"([{"eventpass_id":1,"eventpass_xp":130,"eventpass_premium":0,"eventpass_rewards":[1]}])"));
        if (story)
            state.set("game_pass",
                      Dynamic::object({{"id", story}, {"region_id", 1}, {"progress", 90}, {"rows", Dynamic::array()}}));
        Passes::change(player, state);
        player.state.set("events", state);
    };
    goTo(12);
    report(1, 1);
    EXPECT_EQ(fetch(), "");
    goTo(14.1);
    report(1, 2); // he plays on: the next one has begun
    EXPECT_EQ(fetch(), "23 material:1x200 usable:1x3;") << "the story's pass";
    beginRound(1);
    goTo(28 + 15);
    EXPECT_EQ(fetch(), "23 material:1x200 usable:1x3;23 material:51x5 usable:2x2;")
        << "both run again, but these are the old ones";
    EXPECT_TRUE(player.state["pass_leftovers"].toBool());
}

/// Bought in its last hours: whether his game has heard of it, plays on or comes back later, all of it was paid for.
TEST_F(Leavings, OfABoughtPassHoldWhatWasPaidFor) {
    std::string whole;
    for (const char* game : {"knows", "plays on", "comes back"}) {
        player = {.id = "41"};
        goTo(21.9);
        Seasons::begin(player);
        bool isKnown = game == std::string("knows");
        Dynamic pass = Dynamic::object({{"eventpass_id", 1}, {"eventpass_xp", 130}, {"eventpass_premium", isKnown}});
        Dynamic state = Dynamic::object({{"event_pass", Dynamic::array()}});
        state["event_pass"].push(pass);
        player.part("purchases").set("receipt", Dynamic::object({{"reference", "E1"}}));
        ASSERT_EQ(Cashier::confirm(player, 0), "E1");
        Passes::change(player, state);
        player.state.set("events", state);
        goTo(22.1);
        if (game == std::string("plays on")) Passes::change(player, Dynamic::object());
        Cashier::deliver(player);
        std::string left = fetch();
        if (isKnown) whole = left;
        EXPECT_EQ(left, whole) << game;
        EXPECT_NE(left.find("material:2x"), std::string::npos) << "the premium row has gems: " << left;
    }
}

TEST_F(Leavings, APassThatIsOverCannotBeBought) {
    goTo(12);
    EXPECT_EQ(Passes::getEnd("E1"), FIRST + 22 * DAY);
    EXPECT_EQ(Passes::getEnd("H2"), FIRST + 13 * DAY);
    EXPECT_EQ(Passes::getEnd("H4"), 0) << "not yet";
    goTo(22);
    player.part("purchases").set("late", Dynamic::object({{"reference", "E1"}}));
    Cashier::deliver(player);
    EXPECT_EQ(fetch(), "25 material:2x300;") << "who has paid for it all the same reads why he gets gems";
    EXPECT_EQ(Passes::getEnd("E1"), 0);
    EXPECT_EQ(Passes::getEnd("H4"), FIRST + 27 * DAY);
}

TEST_F(Leavings, OfWhatTheMuseumThePairsAndTheTowerOweComeBeforeTheyBeginAnew) {
    std::string error;
    player.state = Dynamic::fromJson(R"({
        "goods":{"artifact":{"41":1,"42":1,"43":1,"44":1},"material":{"55":3,"56":1}}, "treasures_taken":{}, "achievements":"41:1:70:0:0,",
        "pairs":{"unclaimed":[3],"region":1,"turned":[]},
        "tower":{"state":{"tower_id":1,"activated_at":1727996400,"ends_at":1728000000,
                          "unlocked_tower_floors":[{"exit_point_flag_acquired_at":1}]}}})",
                                     &error);
    Seasons::begin(player);
    goTo(7);
    EXPECT_EQ(fetch(), "");
    goTo(21);
    EXPECT_EQ(fetch(), "24 material:1x400;") << "the week of cards is over";
    goTo(23);
    EXPECT_EQ(fetch(), "24 material:2x20 usable:7x2;")
        << "the tower's shop has closed; its last hour makes nobody the first";
    beginRound(1);
    goTo(28.5);
    EXPECT_EQ(fetch(), "24 material:1x2200 material:2x10;24 building:23x1;");
    EXPECT_EQ(player.part("goods")["material"].toJson(), R"({"55":3})") << "the golden ticket has bought its house";
    EXPECT_EQ(fetch(), "");
}

/// Events 1 (winter), 3 (tower) and 5 (cook-off) begin anew; the garden that he has bought runs in his own time.
TEST_F(Leavings, AreNeverWhatWasDugFoundOrBought) {
    std::filesystem::create_directories(folder / "quarn/locations");
    std::ofstream(folder / "quarn/locations/locations_1.quarn") << "id|tower_id\n9|0\n201|1\n";
    std::string error;
    player.state = Dynamic::fromJson(R"({
        "mines":{"9":1,"101":1,"111":1,"201":1,"301":1}, "quests_active":[{"def_id":12},{"def_id":103}],
        "quests_finished":[34,101,111], "treasures_taken":{"1":1,"41":1}, "achievements":"2:1:3:1:0,41:2:25:1:0,",
        "goods":{"material":{"51":7,"384":30,"385":16},"token":{"2":1,"14":1,"907":3},"artifact":{"1":1,"41":1,"45":1}},
        "bought":{"standard":{"5":1,"203":2,"231":1},"special":{"4":5}}, "cooking":{"claimed_tickets":6},
        "events":{"events_region":{"item":[{"event_id":1,"region_id":1},{"event_id":2,"region_id":2}]}}})",
                                     &error);
    ASSERT_EQ(error, "");
    Seasons::begin(player);
    goTo(13);
    EXPECT_EQ(fetch(), "");
    player.profile.set("loc_id", 101);
    beginRound(1);
    goTo(28.5);
    EXPECT_EQ(fetch(), "");
    EXPECT_EQ(player.profile["loc_id"].toInt(), 0) << "\"Mine\" would lead into one that he hasn't reached again";
    const std::map<std::string, std::string> left = {
        {"mines", R"({"9":1,"111":1})"},
        {"quests_active", R"([{"def_id":12}])"},
        {"quests_finished", "[34,111]"},
        {"treasures_taken", R"({"1":1})"},
        {"achievements", R"("2:1:3:1:0,")"},
        {"goods", R"({"material":{"51":7,"384":30},"token":{"2":1},"artifact":{"1":1,"45":1}})"},
        {"bought", R"({"standard":{"5":1,"231":1}})"},
        {"cooking", "null"},
        {"events", R"({"events_region":{"item":[{"event_id":2,"region_id":2}]}})"}};
    for (const auto& [part, json] : left) EXPECT_EQ(player.state[part].toJson(), json);
}

/// "Mine" always leads somewhere.
TEST_F(Leavings, LeadBackToWhereHeDugBefore) {
    std::filesystem::create_directories(folder / "quarn/locations");
    std::ofstream(folder / "quarn/locations/locations_1.quarn")
        << "id|tower_id|tower_floor\n1\n2\n101\n111\n131\n201|1|1\n202|1|2\n203|1|3\n301\n311\n";
    std::ofstream(folder / "quarn/locations/locations_2.quarn") << "id\n21\n";
    struct Case {
        const char* name;
        int last;
        double day;
        int behind;
    };
    for (const Case& c :
         {Case{"the feast runs", 101, 21.9, 101}, Case{"it is over", 101, 22.1, 2},
          Case{"a bought garden", 111, 9, 111}, Case{"its time is over", 111, 10.1, 2},
          Case{"another one that he has", 131, 4.9, 131}, Case{"that has closed first", 131, 5.1, 2},
          Case{"the kitchen garden", 301, 25.9, 301}, Case{"it closes a day before the cook-off ends", 301, 26.1, 2},
          Case{"the fair's", 311, 22.9, 311}, Case{"two days before it ends", 311, 23.1, 2},
          Case{"a floor without all its crowns", 202, 12, 202}, Case{"with all of them", 201, 12, 2},
          Case{"one that he hasn't reached", 203, 12, 2}, Case{"the tower is over", 202, 19.1, 2},
          Case{"a mine beyond the mountains", 21, 12, 21}, Case{"one that has left the game", 77, 12, 2}})
        for (int before : {2, 0, 77}) {
            SCOPED_TRACE(c.name);
            Player digger{.id = "41"};
            std::string error;
            digger.state = Dynamic::fromJson(R"({"tower":{"state":{"tower_id":1,"unlocked_tower_floors":[
                {"floor_level":1,"exit_point_flag_acquired_at":1,"hidden_flag_acquired_at":1,"full_clear_flag_acquired_at":1},
                {"floor_level":2,"exit_point_flag_acquired_at":1}]}}})",
                                             &error);
            Dynamic bought = Dynamic::array(), profile = Dynamic::object();
            for (auto [event, end] : {std::pair(7, 5), {2, 10}})
                bought.push(Dynamic::object(
                    {{"event", Dynamic::object({{"def_id", event}, {"finished", FIRST + end * DAY}})}}));
            digger.part("events").set("events", bought);
            goTo(c.day);
            digger.profile.set("loc_id", c.last);
            if (before) digger.state.set("lasting_mine", before);
            ServerFeature::completeProfile(digger, profile);
            EXPECT_EQ(digger.profile["loc_id"].toInt(), c.behind != 2 || before == 2 ? c.behind : 1);
        }
}

TEST_F(Leavings, GiftsRaiseTheColossusOfHisOwnIsland) {
    goTo(11);
    std::string error;
    player.state = Dynamic::fromJson(
        R"({"contract":{"gifts":50},"events":{"events_region":{"item":[{"event_id":4,"region_id":2}]}}})", &error);
    auto ask = [this](int region) {
        ServerCall call;
        Dynamic reply = Dynamic::object();
        ServerFeature::answer(player, "global-contract-progress/1", call, reply);
        return reply["records"][region - 1]["progress"].toInt();
    };
    const int home = ask(1), north = ask(2);
    player.state.remove("contract");
    EXPECT_EQ(ask(1), home);
    EXPECT_EQ(ask(2), north - 50 * 400);
}
