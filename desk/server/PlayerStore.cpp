#include "desk/server/PlayerStore.h"
#include "base/Text.h"
#include <filesystem>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

static Dynamic read(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    std::stringstream text;
    text << in.rdbuf();
    std::string error;
    return Dynamic::fromJson(text.str(), &error);
}

PlayerStore::PlayerStore(std::string folder) : _folder(std::move(folder)) {
    if (!_folder.empty()) {
        fs::create_directories(_folder);
        _accounts = read(fs::path(_folder) / "accounts.json");
        for (const fs::directory_entry& entry : fs::directory_iterator(_folder)) {
            std::string name = entry.path().stem().string();
            if (!name.starts_with("player_") || entry.path().extension() != ".json") continue;
            Dynamic content = read(entry.path());
            if (!content.isObject()) continue;         // a broken file costs one player, not the server
            Player player{name.substr(7), content["profile"], content["state"]};
            _players.emplace(player.id, player);
        }
    }
    if (!_accounts.isObject())
        _accounts = Dynamic::object({{"players", Dynamic::object()}, {"passwords", Dynamic::object()}});
}

Player& PlayerStore::get(const std::string& id) { return _players.at(id); }

Player& PlayerStore::create() {
    std::string id = std::to_string(100001 + _players.size());
    Player& player = _players[id];
    player.id = id;
    save(player);
    return player;
}

/// A file is replaced whole: a machine that stops in the middle leaves the old one.
void PlayerStore::write(const std::string& file, const Dynamic& content) const {
    if (_folder.empty()) return;
    fs::path path = fs::path(_folder) / file, fresh = path.string() + ".new";
    std::ofstream(fresh, std::ios::binary) << content.toJson();
    fs::rename(fresh, path);
}

void PlayerStore::save(const Player& player) const {
    write("player_" + player.id + ".json", Dynamic::object({{"profile", player.profile}, {"state", player.state}}));
}

std::string PlayerStore::findAccount(const std::string& account) const {
    return _accounts["players"][account].toText();
}

void PlayerStore::setAccount(const std::string& account, const std::string& playerId) {
    _accounts["players"].set(account, playerId);
    write("accounts.json", _accounts);
}

std::string PlayerStore::digest(const std::string& email, const std::string& password) {
    return sha256Hex("murro:" + email + ":" + password);
}

void PlayerStore::setPassword(const std::string& email, const std::string& password) {
    _accounts["passwords"].set(email, digest(email, password));
    write("accounts.json", _accounts);
}
