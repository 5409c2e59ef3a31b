#include "base/Text.h"
#include "desk/server/Leftovers.h"
#include "desk/server/ServerClock.h"
#include "desk/server/Tables.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>
#include <unistd.h>

namespace {

constexpr int DAY = 86400, FIRST = 20000 * DAY; // of the events' round of four weeks

struct Leavings : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("murro-ends-" + std::to_string(getpid()));
    Player player{.id = "41"};

    void SetUp() override { beginRound(0); }
    void TearDown() override {
        std::filesystem::remove_all(folder);
        Clock::useSystem();
    }
    /// Tables with the dates of that round.
    void beginRound(int round) {
        std::filesystem::create_directories(folder / "quarn");
        for (const char* table : {"events.quarn", "main_story_passs.quarn"}) {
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
        std::string all;
        for (const Dynamic& mail : player.part(Leftovers::MAILS, true).items()) {
            all += mail["def_id"].toText();
            for (const Dynamic& reward : mail["rewards"].items())
                all += " " + reward["type"].toText() + ":" + reward["object_id"].toText() + "x" +
                       reward["amount"].toText();
            all += ";";
        }
        player.state.set(Leftovers::MAILS, Dynamic::array());
        return all;
    }
};

} // namespace

TEST_F(Leavings, OfTheCookOffAndTheFairComeOnce) {
    goTo(26);
    player.state.set("cooking", Dynamic::object({{"score", 240},
                                                 {"claimed_rewards", "1"},
                                                 {"game", Dynamic::object({{"score", 60}, {"dead", 1}})}}));
    player.state.set("crafting", Dynamic::object({{"progress", 11}, {"claimed", 1}}));
    player.state.set("production", Dynamic::object({{"places", "caravan:1:5:0,crafting:49:9:0,crafting:0:0:0,"}}));
    EXPECT_EQ(fetch(), "");
    goTo(27.1);
    EXPECT_EQ(fetch(), "21 usable:3x3 material:2x5;22 material:65x1 material:64x1;");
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
        Leftovers::passesChanged(player, state);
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
    EXPECT_EQ(fetch(), "23 usable:2x2 material:51x5;23 material:1x200 usable:1x3;")
        << "both run again, but these are the old ones";
    EXPECT_TRUE(player.state["pass_leftovers"].toBool());
}

TEST_F(Leavings, APassThatIsOverCannotBeBought) {
    goTo(12);
    EXPECT_EQ(Leftovers::getPassEnd("E1"), FIRST + 22 * DAY);
    EXPECT_EQ(Leftovers::getPassEnd("H2"), FIRST + 13 * DAY);
    EXPECT_EQ(Leftovers::getPassEnd("H4"), 0) << "not yet";
    goTo(22);
    EXPECT_EQ(Leftovers::getPassEnd("E1"), 0);
    EXPECT_EQ(Leftovers::getPassEnd("H4"), FIRST + 27 * DAY);
}
