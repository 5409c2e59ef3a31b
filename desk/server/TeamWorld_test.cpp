#include "desk/server/PlayerStore.h"
#include "desk/server/ServerFeature.h"
#include <algorithm>
#include <gtest/gtest.h>

TEST(TeamWorld, whoReallyPlaysIsAMemberForAllOthers) {
    PlayerStore players("");
    for (const char* name : {"Anna", "Ben"}) {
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
    EXPECT_EQ(count("Anna"), 1);
    EXPECT_EQ(count("Ben"), 1);
}
