#include "desk/server/LocalServer.h"
#include "base/Text.h"
#include "client/Config.h"
#include "desk/driver/Driver.h"
#include "desk/server/Cashier.h"
#include "desk/server/PlayerStore.h"
#include "desk/server/ServerClock.h"
#include "desk/server/ServerLine.h"
#include "desk/server/TeamWorld.h"
#include "game/backend/Session.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <random>
#include <sstream>
#include <stdexcept>

namespace {

LocalServer* running = nullptr;

std::string randomText(size_t length) {
    std::random_device random;
    std::string bytes;
    for (size_t i = 0; i < length; i += 2) bytes += char(random());
    return toHex(bytes).substr(0, length);
}

/// The keys that game and server share.
bool readKeys(const std::string& file) {
    std::stringstream text;
    text << std::ifstream(file).rdbuf();
    std::string error;
    Dynamic keys = Dynamic::fromJson(text.str(), &error);
    Session::CHECKSUM_KEY = keys["checksum"].toText();
    Session::DEV_PASS = keys["developer"].toText();
    return !Session::CHECKSUM_KEY.empty();
}

/// Once for each folder of players, readable by its owner only.
void makeKeys(const std::string& players) {
    Session::CHECKSUM_KEY = randomText(20);
    Session::DEV_PASS = randomText(16);
    if (players.empty()) return;
    std::filesystem::create_directories(players);
    std::string file = PlayerStore::getKeyFile(players);
    std::ofstream out(file);
    std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    out << Dynamic::object({{"checksum", Session::CHECKSUM_KEY}, {"developer", Session::DEV_PASS}}).toJson();
}

GameServer::Options makeOptions(const std::string& players, CdnFolder& content) {
    if (players.empty() || !readKeys(PlayerStore::getKeyFile(players))) makeKeys(players);
    return {.players = players,
            .checksumKey = Session::CHECKSUM_KEY,
            .devPass = Session::DEV_PASS,
            .version = Config::VERSION_NUMBER,
            .content = &content};
}

void pointTo(const std::string& address) {
    Config::GATEWAY_URL = Config::GATEWAY_URL_INTERNAL = address;
    Config::LOG_HOST = address.substr(0, address.size() - 1);
}

} // namespace

LocalServer::LocalServer(const std::string& players, const std::string& cdn, int port)
    : _content(cdn, players + "/cdn"), _server(makeOptions(players, _content)),
      _listener(_server, {{"/miner/cdn", players + "/cdn"}, {"/miner/cdn", cdn}}) {
    _listener.start(port);
    pointTo(_listener.getAddress());
    running = this;
}

LocalServer::~LocalServer() { running = nullptr; }
LocalServer* LocalServer::instance() { return running; }

/// It tells where its keys lie. That helps only who may read them: the account that has started it.
void LocalServer::join(const std::string& address) {
    std::string root = address.ends_with("/") ? address : address + "/";
    std::optional<std::string> keys = ServerLine::ask(root, "keys");
    if (!keys) throw std::runtime_error("Nobody answers at " + root + ". `murro --serve PORT` starts a server");
    if (!readKeys(*keys)) throw std::runtime_error("The server's keys lie in " + *keys + ", and you may not read them");
    pointTo(root);
}

// Words for play-throughs

static void drive(Driver&, const Driver::Words& words) {
    if (!running) throw std::runtime_error("The game's server runs elsewhere");
    GameServer& server = running->getServer();
    auto word = [&](size_t i) { return i < words.size() ? words[i] : ""; };
    auto number = [&](size_t i, int otherwise) { return Dynamic(word(i)).toInt(otherwise); };
    static const std::map<std::string, Fault> faults = {{"lost", Fault::LOST_REPLY},     {"late", Fault::LATE_REPLY},
                                                        {"cut", Fault::CUT_REPLY},       {"empty", Fault::EMPTY_REPLY},
                                                        {"broken", Fault::SERVER_ERROR}, {"refuse", Fault::ERROR_CODE},
                                                        {"deny", Fault::TASK_ERROR}};
    if (word(1) == "down") running->getListener().stop();
    else if (word(1) == "up") running->getListener().start();
    else if (word(1) == "offers") {
        server.offerSkins(word(2) == "skins", word(3) == "old");
        Cashier::offersPacks = word(2) == "packs";
    } else if (word(1) == "asks")
        server.ask(word(2) == "privacy" || word(3) == "privacy", word(2) == "download" || word(3) == "download");
    else if (word(1) == "profile") server.setProfile(word(2), word(3));
    else if (word(1) == "table") server.changeTable(word(2), word(3), word(4), word(5));
    else if (word(1) == "odd") TeamWorld::writesOddly = true;
    else if (word(1) == "kicks") server.act("desk_kick");
    else if (word(1) == "leaves") server.act("desk_leave");
    else if (word(1) == "forgets") server.forget(number(2, 1));
    else if (word(1) == "account") server.addAccount(word(2), word(3), number(4, 1));
    else if (word(1) == "actions") {
        for (const ServerTask& task : server.getActions()) std::cout << task.action << "\n";
    } else if (word(1) == "got") {
        int count = 0;
        for (const ServerTask& task : server.getActions()) count += task.action == word(2);
        if (words.size() > 3 ? count != number(3, 0) : count == 0)
            throw std::runtime_error("The server got " + word(2) + " " + std::to_string(count) + " times");
    } else if (word(1) == "logged") {
        std::string text = replaceAll(word(2), "\"", "");
        auto count =
            std::ranges::count_if(server.getLogs(), [&](const std::string& line) { return contains(line, text); });
        if (words.size() > 3 ? count != number(3, 0) : count == 0)
            throw std::runtime_error("That was logged " + std::to_string(count) + " times: " + text);
    } else if (auto fault = faults.find(word(1)); fault != faults.end()) {
        server.fail(word(2), fault->second, number(3, 1), number(4, 0));
    } else throw std::runtime_error("What shall the server do? " + word(1));
}

/// `clock 10800`: the device's clock goes forward by so many seconds; the server's doesn't.
static void putClock(Driver& driver, const Driver::Words& words) {
    double milliseconds = Dynamic(words.size() > 1 ? words[1] : "").toDouble() * 1000;
    ServerClock::deviceIsAhead += int64_t(milliseconds);
    Clock::correct(milliseconds);
    driver.frame();
}

static const bool worded = (Driver::addWord("server", drive), Driver::addWord("clock", putClock), true);
