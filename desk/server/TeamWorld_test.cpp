#include "base/Clock.h"
#include "desk/server/PlayerStore.h"
#include "desk/server/ServerFeature.h"
#include "desk/server/Tables.h"
#include "desk/server/TeamWorld.h"
#include <algorithm>
#include <gtest/gtest.h>

static void act(Player& player, const std::string& action, const std::map<std::string, std::string>& fields) {
    Dynamic result = Dynamic::object();
    ServerFeature::apply(player, {action, fields}, result);
}

static Dynamic ask(Player& player, const std::string& question, const std::map<std::string, std::string>& query = {}) {
    ServerCall call;
    call.query = query;
    Dynamic reply = Dynamic::object({{"records", Dynamic::array()}});
    EXPECT_TRUE(ServerFeature::answer(player, question, call, reply)) << question;
    return reply["records"];
}

/// Two of them in one team.
struct TeamMates : testing::Test {
    PlayerStore players{""};
    Player &robin = players.create(), &sirius = players.create();
    TeamMates() {
        for (Player* player : {&robin, &sirius}) {
            player->profile.set("level", 900);
            act(*player, "team_create_member", {{"name", player == &robin ? "Robin" : "Sirius"}, {"logo_id", "21"}});
            act(*player, "team_join", {{"team_id", "102"}});
        }
    }
};

TEST_F(TeamMates, areThereOnceForEachOther) {
    Dynamic loner = TeamWorld::loners()[0];
    act(robin, "team_send_invitation", {{"member_id", loner["player_id"].toText()}});
    robin.state["team_invited"][0].set("at", 1); // he has thought it over
    ask(robin, "teams/my");
    for (const Dynamic& members : {ask(sirius, "teams/my")[0]["team"]["members"],
                                   ask(sirius, "teams/member-leaderboard", {{"country", "global"}})[0]["leaderboard"]})
        for (const std::string& name : {std::string("Robin"), std::string("Sirius"), loner["name"].toText()})
            EXPECT_EQ(std::ranges::count_if(members.items(),
                                            [&](const Dynamic& member) { return member["name"].toText() == name; }),
                      1)
                << name;
}

TEST_F(TeamMates, giveWhatTheOtherOneAsksFor) {
    act(robin, "team_send_request", {{"def_id", "1"}});
    auto find = [&](Player& player) {
        for (const Dynamic& request : ask(player, "teams/chat-info")["requests"].items())
            if (request["playerId"].toText() == robin.id) return request;
        return Dynamic();
    };
    EXPECT_EQ(find(robin)["donatedAmount"].toInt(), 0);
    Dynamic wanted = find(sirius);
    for (Player* player : {&sirius, &robin}) // his own gift would be none
        act(*player, "team_donate_request", {{"request_id", wanted["id"].toText()}});
    EXPECT_EQ(find(sirius)["donorIds"].toText(), sirius.id);
    int gift = Tables::getInt("team_requests_items", 1, "donate");
    EXPECT_EQ(find(robin)["donatedAmount"].toInt(), gift);
    EXPECT_EQ(robin.state["team_donations"][0]["amount"].toInt(), gift);
}

/// Whoever goes, or has to, loses nothing of it, also where a mate's gift is on its way. The next team isn't asked.
TEST_F(TeamMates, giveHimWhatTheyHaveThoughHeLeaves) {
    constexpr int GIFT = 10, OTHERS_GIVE_EVERY = 20; // in the first region; seconds
    Player& late = players.create();
    late.profile.set("level", 900);
    auto count = [&] {
        Dynamic profile = Dynamic::object();
        ServerFeature::completeProfile(robin, profile);
        int sum = 0;
        for (const Dynamic& gift : ask(robin, "teams/my")[0]["donations"].items()) sum += gift["amount"].toInt();
        return sum;
    };
    int64_t time = 1766000000000;
    Clock::useSteps(time);
    int expected = 0;
    for (auto [way, next] : {std::pair("desk_kick", "103"), {"team_leave", "107"}}) {
        SCOPED_TRACE(way);
        act(robin, "team_send_request", {{"def_id", "1"}});
        Dynamic requests = robin.state["team_requests"];
        std::string request = requests[requests.size() - 1]["id"].toText();
        Clock::useSteps(time += OTHERS_GIVE_EVERY * 1000);
        act(sirius, "team_donate_request", {{"request_id", request}});
        act(robin, way, {});
        EXPECT_EQ(count(), expected += 2 * GIFT) << "one of the others has given, too";
        act(late, "team_donate_request", {{"request_id", request}});
        EXPECT_EQ(count(), expected += GIFT);
        act(robin, "team_join", {{"team_id", next}});
        Clock::useSteps(time += 3600 * 1000);
        EXPECT_EQ(count(), expected);
        for (const Dynamic& wish : ask(robin, "teams/chat-info")["requests"].items())
            EXPECT_NE(wish["playerId"].toText(), robin.id);
    }
    Clock::useSystem();
}

static void foundTeam(Player& player, const std::string& name) {
    act(player, "team_create_member", {{"name", name}, {"logo_id", "21"}});
    act(player, "team_create", {{"name", name + "s Nest"}, {"logo_id", "1"}});
}

/// The game asks before; other programs don't. It can't know who has been faster since.
TEST(TeamWorld, nobodyTakesANameThatSomebodyHas) {
    PlayerStore players("");
    Player &robin = players.create(), &other = players.create();
    foundTeam(robin, "Robin");
    auto name = [&](const char* action, const std::string& text) {
        act(other, action, {{"name", text}, {"logo_id", "21"}});
    };
    for (const char* action : {"team_create_member", "team_change_member_name", "team_change_member_name_free"}) {
        for (const char* taken : {"robin", "Anna", "Anna ", "An\u200Bna"})
            EXPECT_THROW(name(action, taken), TooLate) << action << " " << taken;
        for (const std::string& odd : {std::string(" "), std::string("\u200B"), std::string(5000, 'a')})
            EXPECT_THROW(name(action, odd), Refusal) << action << " " << odd.substr(0, 20);
    }
    for (const char* taken : {"Robins nest", "Deep Diggers"})
        EXPECT_THROW(name("team_create", taken), TooLate) << taken;
    EXPECT_THROW(name("team_create", std::string(21, 'a')), Refusal);
    EXPECT_FALSE(other.state["team"].has("id") || other.state["team_member"].has("name")) << "nothing has changed";
    act(robin, "team_edit", {{"name", "Robins Nest"}});
    act(robin, "team_change_member_name_free", {{"name", "ROBIN"}});
}

/// 29 were there before.
TEST(TeamWorld, onlyOneCanHaveTheLastPlace) {
    PlayerStore players("");
    Player &robin = players.create(), &sirius = players.create();
    for (Player* player : {&robin, &sirius}) {
        act(*player, "team_create_member", {{"name", player == &robin ? "Robin" : "Sirius"}, {"logo_id", "21"}});
        player->profile.set("level", 50);
        player->part("team_applications", true).push(Dynamic::object({{"id", 105}, {"at", 1}}));
        ask(*player, "teams/my");
    }
    EXPECT_EQ(robin.state["team"]["id"].toInt(), 105);
    EXPECT_FALSE(sirius.state["team"].has("id"));
}

TEST(TeamWorld, whoIsTakenInElsewhereCanNotComeAnyMore) {
    PlayerStore players("");
    Player &robin = players.create(), &sirius = players.create();
    foundTeam(robin, "Robin");
    foundTeam(sirius, "Sirius");
    std::map<std::string, std::string> anna{{"member_id", TeamWorld::loners()[0]["player_id"].toText()}};
    act(robin, "team_accept_application", anna);
    EXPECT_THROW(act(sirius, "team_accept_application", anna), TooLate);
    act(robin, "team_kick", anna);
    act(sirius, "team_accept_application", anna);
    EXPECT_EQ(sirius.state["team"]["members"].size(), 1);
}

/// Who applies somewhere may be taken in there, until he has a team: then he has asked nobody any more.
TEST(TeamWorld, oneTeamIsEnough) {
    PlayerStore players("");
    Player& robin = players.create();
    robin.profile.set("level", 50);
    act(robin, "team_send_application", {{"team_id", "105"}});
    foundTeam(robin, "Robin");
    EXPECT_THROW(act(robin, "team_send_application", {{"team_id", "105"}}), TooLate);
    EXPECT_THROW(act(robin, "team_create", {{"name", "Another one"}, {"logo_id", "1"}}), TooLate);
    EXPECT_THROW(act(robin, "team_join", {{"team_id", "102"}}), TooLate);
    EXPECT_EQ(robin.part("team_applications", true).size(), 0);
    act(robin, "desk_kick", {});
    robin.part("team_member").set("team_left_at", 1000);
    act(robin, "team_leave", {});
    EXPECT_EQ(robin.state["team_member"]["team_left_at"].toInt(), 1000) << "the pause has begun long ago";
}
