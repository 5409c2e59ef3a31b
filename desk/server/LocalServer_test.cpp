#include "client/Config.h"
#include "desk/server/LocalServer.h"
#include "game/backend/Session.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <httplib.h>
#include <stdexcept>

/// Two games on one server need nothing but its address, if one account has started all three.
TEST(LocalServer, tellsWhoJoinsWhereItsKeysLie) {
    std::string players = testing::TempDir() + "shared_server";
    std::filesystem::create_directories(players);
    std::ofstream(players + "/keys.json") << R"({"checksum":"of all who play here","developer":"secret"})";
    GameServer server({.players = players});
    HttpListener listener(server);
    listener.start();
    std::string address = listener.getAddress();
    LocalServer::join(address.substr(0, address.size() - 1));
    EXPECT_EQ(Session::CHECKSUM_KEY, "of all who play here");
    EXPECT_EQ(Config::GATEWAY_URL, address);
    std::filesystem::remove(players + "/keys.json"); // as for somebody who may not read it
    EXPECT_THROW(LocalServer::join(address), std::runtime_error);
    listener.stop();
    EXPECT_THROW(LocalServer::join(address), std::runtime_error);
    Config::GATEWAY_URL = Config::GATEWAY_URL_INTERNAL = Config::LOG_HOST = "";
    Session::CHECKSUM_KEY = Session::DEV_PASS = "";
}

/// Play-throughs ask for it, as they do for scripts.
TEST(LocalServer, filesMayComeInHalfOrEmpty) {
    std::string folder = testing::TempDir() + "files";
    std::filesystem::create_directories(folder);
    std::ofstream(folder + "/a.txt") << "all of it";
    GameServer server({});
    HttpListener listener(server, {{"/miner/cdn", folder}});
    listener.start();
    std::string address = listener.getAddress();
    httplib::Client client(address.substr(0, address.size() - std::string("/miner/").size()));
    server.fail(GameServer::FILES, Fault::CUT_REPLY);
    EXPECT_FALSE(client.Get("/miner/cdn/a.txt"));
    server.fail("file/a.txt", Fault::EMPTY_REPLY);
    EXPECT_EQ(client.Get("/miner/cdn/a.txt")->body, "");
    EXPECT_EQ(client.Get("/miner/cdn/a.txt")->body, "all of it");
}
