#include "desk/server/PlayerStore.h"
#include "desk/server/ServerFeature.h"
#include <algorithm>
#include <gtest/gtest.h>

TEST(TeamWorld, whoReallyPlaysIsAMemberForAllOthers) {
    PlayerStore players("");
    for (const char* name : {"Robin", "Sirius"}) {
        Player& player = players.create();
        player.profile.set("level", 50);
        Dynamic result = Dynamic::object();
        ServerFeature::apply(player, {"team_create_member", {{"name", name}, {"logo_id", "21"}}}, result);
        ServerFeature::apply(player, {"team_join", {{"team_id", "102"}}}, result);
    }
    ServerCall call;
    Dynamic reply = Dynamic::object({{"records", Dynamic::array()}});
    ASSERT_TRUE(ServerFeature::answer(players.get("100002"), "teams/my", call, reply));
    std::vector<Dynamic> members = reply["records"][0]["team"]["members"].items();
    auto count = [&](const char* name) {
        return std::ranges::count_if(members, [&](const Dynamic& member) { return member["name"].toText() == name; });
    };
    EXPECT_EQ(count("Robin"), 1);
    EXPECT_EQ(count("Sirius"), 1);
}

/// The game asks before; other programs don't.
TEST(TeamWorld, nobodyTakesANameThatSomebodyHas) {
    PlayerStore players("");
    Player &robin = players.create(), &other = players.create();
    Dynamic result = Dynamic::object();
    auto name = [&](Player& player, const char* action, const std::string& text) {
        ServerFeature::apply(player, {action, {{"name", text}, {"logo_id", "21"}}}, result);
    };
    name(robin, "team_create_member", "Robin");
    for (const std::string& text :
         {std::string("robin"), std::string("Anna"), std::string("Anna "), std::string("An\u200Bna"), std::string(" "),
          std::string("\u200B"), std::string(5000, 'a')})
        for (const char* action : {"team_create_member", "team_change_member_name", "team_change_member_name_free"})
            EXPECT_ANY_THROW(name(other, action, text)) << action << " " << text.substr(0, 20);
    name(robin, "team_create", "Robins Nest");
    for (const std::string& text : {std::string("Robins nest"), std::string("Deep Diggers"), std::string(21, 'a')}) {
        EXPECT_ANY_THROW(name(other, "team_create", text)) << text;
        other.state.remove("team"); // a packet that is refused counts for nothing
    }
    name(robin, "team_edit", "Robins Nest");
    name(robin, "team_change_member_name_free", "ROBIN");
}
