#include "base/Text.h"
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
    /// "conflict", or who plays then. `chosen` is whom he taps where two games meet.
    std::string logIn(const std::string& name, const std::string& chosen = "") {
        Dynamic answer = ask("mobile_index.php", {{"action", "mobile_portal_login"},
                                                  {"email", name + "@murro.dev"},
                                                  {"password", "secret12"},
                                                  {"prefered_player_id", chosen}});
        return answer["error_code"].toInt() == 8 ? "conflict" : answer["player_id"].toText();
    }
    /// Who plays after "Log out" and "PLAY".
    std::string logOut() {
        Dynamic session = play();
        std::string xml = "<xml><task><action>logout_device</action><device_id>" + id + "</device_id></task></xml>";
        ask("synchronize.php",
            {{"tasks_id", "1"}, {"xml", xml}, {"checksum", md5Hex(session["xml_hash"].toText() + xml)}},
            session["verification_key"].toText());
        return play()["player_id"].toText();
    }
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
    std::string next = phone.play()["verification_key"].toText(); // it still asks what he agrees to
    EXPECT_EQ(phone.ask("server-api/price-level/100001", {}, key)["status"].toText(), "success");
    EXPECT_EQ(phone.ask("server-api/price-level/100001", {}, "guessed")["status"].toText(), "error");
    EXPECT_TRUE(phone.isHeard(next));
    std::filesystem::remove_all(players);
}

/// Ann visits Ben, logs in on his phone and taps the wrong game. At home she chooses her own again.
TEST(GameServer, nobodyOpensTheGameOfOthersWithoutAPassword) {
    GameServer server({});
    Device his{server, "his phone"}, hers{server, "her phone"}, tablet{server, "a tablet"}, laptop{server, "a laptop"};
    std::string ann = hers.logIn("ann"), ben = his.play()["player_id"].toText();
    EXPECT_EQ(his.logIn("ann"), "conflict");
    EXPECT_EQ(his.logIn("ann", ben), ben);
    EXPECT_EQ(hers.logIn("ann"), "conflict");
    EXPECT_EQ(hers.logIn("ann", ann), ann);
    for (int start = 0; start < 2; ++start) { // each has answered on his device, and isn't asked again
        EXPECT_EQ(his.logIn("ann"), ben);
        EXPECT_EQ(hers.logIn("ann"), ann);
    }
    EXPECT_EQ((Device{server, "her new phone"}.logIn("ann")), ann);
    std::string next = hers.logOut();
    EXPECT_TRUE(next != ben && next != ann);

    // Both have a password, and play on the same tablet
    std::string carl = laptop.logIn("carl");
    EXPECT_EQ(tablet.logIn("ann"), ann);
    EXPECT_EQ(tablet.logIn("carl"), "conflict");
    EXPECT_EQ(tablet.logIn("carl", carl), carl);
    EXPECT_NE(tablet.logOut(), ann);
}

/// She sees Ben's game, logs out on his phone, and takes her address back at home: his is still there.
TEST(GameServer, aVisitorsWrongTapCostsNobodyHisGame) {
    GameServer server({});
    Device his{server, "his phone"}, hers{server, "her phone"};
    std::string ann = hers.logIn("ann"), ben = his.play()["player_id"].toText();
    EXPECT_EQ(his.logIn("ann", ben), ben);
    EXPECT_EQ(his.logOut(), ben);
    EXPECT_EQ(hers.logIn("ann", ann), ann);
    EXPECT_EQ(his.play()["player_id"].toText(), ben);
    EXPECT_NE(hers.logOut(), ben);
}

/// On a new phone he has tapped the wrong game, and the old phone is sold.
TEST(GameServer, whoGaveHisAddressToAnotherGameCanTakeItBack) {
    GameServer server({});
    Device sold{server, "old phone"}, phone{server, "new phone"};
    std::string old = sold.logIn("ann"), fresh = phone.play()["player_id"].toText();
    EXPECT_EQ(phone.logIn("ann", fresh), fresh);
    EXPECT_EQ(phone.logIn("ann"), fresh);
    EXPECT_EQ(phone.logOut(), fresh); // a visitor may have given it the address
    EXPECT_EQ(phone.logIn("ann"), "conflict");
    EXPECT_EQ(phone.logIn("ann", old), old);
    EXPECT_EQ(phone.logOut(), fresh); // nobody has a password for that one
    EXPECT_EQ(sold.logIn("ann"), old);
}

/// He deletes the game that he had chosen by mistake: the address leads to the other one again.
TEST(GameServer, anAddressGoesBackFromADeletedGame) {
    KeptFiles nowhere("");
    Accounts accounts(nowhere);
    accounts.setPassword("ann@murro.dev", "secret12");
    for (const char* player : {"old", "fresh"}) accounts.setLogin("email:ann@murro.dev", player);
    accounts.forget("fresh");
    EXPECT_EQ(accounts.ofLogin("email:ann@murro.dev"), "old");
    EXPECT_TRUE(accounts.isRightPassword("ann@murro.dev", "secret12"));
    accounts.forget("old");
    EXPECT_EQ(accounts.ofLogin("email:ann@murro.dev"), "");
    EXPECT_FALSE(accounts.hasPassword("ann@murro.dev"));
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
