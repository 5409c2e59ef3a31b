#include "desk/server/LocalServer.h"
#include "base/Text.h"
#include "client/Config.h"
#include "game/backend/Session.h"
#include <random>

/// Both sides of a run learn the same fresh keys, so none needs to be written down.
static GameServer::Options makeOptions(const std::string& players) {
    std::random_device random;
    std::string bytes;
    for (int i = 0; i < 32; ++i) bytes += char(random());
    Session::CHECKSUM_KEY = toHex(bytes).substr(0, 20);
    Session::DEV_PASS = toHex(bytes).substr(20, 16);
    return {.players = players, .checksumKey = Session::CHECKSUM_KEY, .devPass = Session::DEV_PASS, .version = Config::VERSION_NUMBER};
}

LocalServer::LocalServer(const std::string& players, const std::string& cdn) : _server(makeOptions(players)), _listener(_server, {{"/miner/cdn", cdn}}) {
    _listener.start();
    std::string address = _listener.getAddress();
    Config::GATEWAY_URL = Config::GATEWAY_URL_INTERNAL = address;
    Config::LOG_HOST = address.substr(0, address.size() - 1);
}
