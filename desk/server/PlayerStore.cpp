#include "desk/server/PlayerStore.h"
#include "base/Text.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

static constexpr int FIRST_ID = 100001;
static constexpr const char* FORMER = ".former";

static Dynamic read(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    std::stringstream text;
    text << in.rdbuf();
    std::string error;
    return Dynamic::fromJson(text.str(), &error);
}

/// The file, or the one that it took the place of when it can't be read.
static Dynamic readKept(const fs::path& file) {
    Dynamic content = read(file);
    return content.isObject() ? content : read(file.string() + FORMER);
}

PlayerStore::PlayerStore(std::string folder) : _folder(std::move(folder)) {
    if (!_folder.empty()) {
        fs::create_directories(_folder);
        _accounts = readKept(fs::path(_folder) / "accounts.json");
        for (const fs::directory_entry& entry : fs::directory_iterator(_folder)) {
            std::string name = entry.path().stem().string();
            if (!name.starts_with("player_") || entry.path().extension() != ".json") continue;
            _lastId = std::max(_lastId, Dynamic(name.substr(7)).toInt());
            Dynamic content = readKept(entry.path());
            if (!content.isObject()) continue; // a broken file costs one player, not the server
            Player player{name.substr(7), content["profile"], content["state"]};
            _players.emplace(player.id, player);
        }
    }
    if (!_accounts.isObject())
        _accounts = Dynamic::object({{"players", Dynamic::object()}, {"passwords", Dynamic::object()}});
}

std::string PlayerStore::getKeyFile(const std::string& folder) { return fs::absolute(folder) / "keys.json"; }

Player& PlayerStore::get(const std::string& id) {
    Player& player = _players.at(id);
    player.everybody = &_players;
    return player;
}

Player& PlayerStore::create() {
    std::string id = std::to_string(_lastId = std::max(_lastId + 1, FIRST_ID));
    Player& player = _players[id];
    player.id = id;
    player.everybody = &_players;
    save(player);
    return player;
}

/// A file is replaced whole, and the one before stays beside it: neither a machine that stops in the middle nor a damaged
/// disk costs a player his game.
static bool replace(const fs::path& path, const std::string& content) {
    std::string fresh = path.string() + ".new";
    std::ofstream out(fresh, std::ios::binary);
    out << content;
    out.close();
    if (!out) return false;
    std::error_code isNew, failed;
    fs::copy_file(path, path.string() + FORMER, fs::copy_options::overwrite_existing, isNew);
    fs::rename(fresh, path, failed);
    return !failed;
}

void PlayerStore::write(const std::string& file, const Dynamic& content) const {
    if (_folder.empty()) return;
    if (std::string text = content.toJson(); replace(fs::path(_folder) / file, text)) _refused.erase(file);
    else _refused[file] = text;
}

bool PlayerStore::keepsAll() const {
    std::erase_if(_refused, [&](const auto& one) { return replace(fs::path(_folder) / one.first, one.second); });
    return _refused.empty();
}

void PlayerStore::save(const Player& player) const {
    write("player_" + player.id + ".json", Dynamic::object({{"profile", player.profile}, {"state", player.state}}));
}

void PlayerStore::forget(const std::string& id) {
    for (const std::string& account : _accounts["players"].keys()) {
        if (findAccount(account) != id) continue;
        _accounts["players"].remove(account);
        if (account.starts_with("email:")) _accounts["passwords"].remove(account.substr(6));
    }
    write("accounts.json", _accounts);
    Player nobody;
    nobody.id = id;
    _players[id] = nobody;
    save(_players[id]);
    save(_players[id]); // the one before, too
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
