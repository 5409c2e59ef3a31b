#include "desk/server/PlayerStore.h"
#include <algorithm>
#include <filesystem>

namespace fs = std::filesystem;

static constexpr int FIRST_ID = 100001;

static std::string getFile(const std::string& id) { return "player_" + id + ".json"; }

PlayerStore::PlayerStore(const std::string& folder) : _files(folder) {
    if (folder.empty()) return;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        std::string name = entry.path().stem().string();
        if (!name.starts_with("player_") || entry.path().extension() != ".json") continue;
        std::string id = name.substr(7);
        _lastId = std::max(_lastId, Dynamic(id).toInt());
        Dynamic content = _files.read(getFile(id));
        if (!content.has("profile")) continue; // deleted; a broken file, too, costs one player, not the server
        _players.emplace(id, Player{id, content["profile"], content["state"]});
    }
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

void PlayerStore::save(const Player& player) const {
    _files.write(getFile(player.id), Dynamic::object({{"profile", player.profile}, {"state", player.state}}));
}

void PlayerStore::forget(const std::string& id) {
    _players.erase(id);
    for (int i = 0; i < 2; ++i) _files.write(getFile(id), Dynamic::object()); // the one before, too
}
