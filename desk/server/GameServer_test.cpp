#include "desk/server/GameServer.h"
#include "desk/server/KeptFiles.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace {

/// A device that asks the server, without a game around it.
struct Device {
    GameServer& server;
    std::string id;

    Dynamic ask(const std::string& path, std::map<std::string, std::string> form, const std::string& key = "") {
        form["device_id"] = id;
        form["client_version"] = "1.6.2";
        form["verification_key"] = key;
        std::string error;
        return Dynamic::fromJson(server
                                     .answer({.method = "POST",
                                              .path = path,
                                              .query = {},
                                              .form = form,
                                              .headers = {{"bc-platform", "mobile"}, {"x-ver-key", key}},
                                              .body = ""})
                                     .body,
                                 &error);
    }
    Dynamic play() { return ask("mobile_index.php", {{"action", "mobile_guest"}}); }
    bool isHeard(const std::string& key) { return ask("generator.php", {}, key)["result"].toText() == "OK"; }
};

} // namespace

/// Otherwise a login whose answer got lost says "You are playing on another device" to who goes on as before.
TEST(GameServer, aLoginEndsTheSessionBeforeOnceItsGameHasHeardOfIt) {
    GameServer server({});
    Device phone{server, "phone"};
    std::string before = phone.play()["verification_key"].toText();
    EXPECT_TRUE(phone.isHeard(before));
    std::string lost = phone.play()["verification_key"].toText();
    EXPECT_TRUE(phone.isHeard(before));
    std::string next = phone.play()["verification_key"].toText();
    EXPECT_TRUE(phone.isHeard(next));
    EXPECT_FALSE(phone.isHeard(before));
    EXPECT_FALSE(phone.isHeard(lost));
}

/// Not every call names its player.
TEST(GameServer, knowsWhoPlaysAfterItHasBegunAnew) {
    std::string players = testing::TempDir() + "begun_anew";
    std::filesystem::remove_all(players);
    std::string key;
    {
        GameServer server({.players = players});
        key = Device{server, "phone"}.play()["verification_key"].toText();
    }
    GameServer server({.players = players});
    Device phone{server, "phone"};
    EXPECT_EQ(phone.ask("server-api/price-level/100001", {}, key)["status"].toText(), "success");
    EXPECT_EQ(phone.ask("server-api/price-level/100001", {}, "guessed")["status"].toText(), "error");
    std::filesystem::remove_all(players);
}

/// On the family's tablet the father's account is deleted while the child's game waits behind it.
TEST(GameServer, whoMadeRoomForADeletedPlayerGoesOn) {
    std::string players = testing::TempDir() + "made_room";
    std::filesystem::remove_all(players);
    std::string child, father;
    {
        GameServer server({.players = players});
        Device tablet{server, "tablet"};
        child = tablet.play()["player_id"].toText();
        server.addAccount("father@murro.dev", "secret12", 5);
        std::map<std::string, std::string> login = {
            {"action", "mobile_portal_login"}, {"email", "father@murro.dev"}, {"password", "secret12"}};
        father = tablet.ask("mobile_index.php", login)["second"]["player_id"].toText();
        login["prefered_player_id"] = father;
        EXPECT_EQ(tablet.ask("mobile_index.php", login)["player_id"].toText(), father);
    }
    KeptFiles files(players);
    Dynamic deleted = files.read("player_" + father + ".json");
    deleted["profile"].set("deletion", Dynamic::object({{"delete_at", 1}}));
    files.write("player_" + father + ".json", deleted);
    GameServer server({.players = players});
    Device tablet{server, "tablet"};
    EXPECT_EQ(tablet.play()["error_code"].toInt(), 4); // once
    EXPECT_EQ(tablet.play()["player_id"].toText(), child);
    std::filesystem::remove_all(players);
}
