#pragma once
#include "desk/server/KeptFiles.h"
#include "desk/server/Player.h"
#include <map>

/// The players, one file each, so that progress is there tomorrow.
class PlayerStore {
public:
    explicit PlayerStore(const std::string& folder); // "": only in memory
    static std::string getKeyFile(const std::string& folder); // what game and server share
    Player& get(const std::string& id); // throws std::out_of_range for an unknown one
    bool has(const std::string& id) const { return _players.contains(id); }
    Player& create();
    void save(const Player& player) const;
    const KeptFiles& getFiles() const { return _files; }
    void forget(const std::string& id); // the number is nobody else's
    const std::map<std::string, Player>& getAll() const { return _players; }

private:
    KeptFiles _files;
    std::map<std::string, Player> _players;
    int _lastId = 0; // of those whose files are broken, too
};
