#pragma once
#include "desk/server/Player.h"
#include <map>

/// The players and their accounts, one file a player, so that progress is there tomorrow.
class PlayerStore {
public:
    explicit PlayerStore(std::string folder); // "": only in memory
    static std::string getKeyFile(const std::string& folder); // what game and server share
    Player& get(const std::string& id); // throws std::out_of_range for an unknown one
    bool has(const std::string& id) const { return _players.contains(id); }
    Player& create();
    void save(const Player& player) const;
    bool keepsAll() const; // tries again what a full disk has refused; false as long as it does
    void forget(const std::string& id); // with all ways to log in; the number is nobody else's

    /// An account is a way to log in: "device:..", "email:..", "apple:..". "" when nobody has it.
    std::string findAccount(const std::string& account) const;
    void setAccount(const std::string& account, const std::string& playerId);
    std::string getPasswordDigest(const std::string& email) const { return _accounts["passwords"][email].toText(); }
    void setPassword(const std::string& email, const std::string& password);
    static std::string digest(const std::string& email, const std::string& password);

private:
    void write(const std::string& file, const Dynamic& content) const;
    std::string _folder;
    mutable std::map<std::string, std::string> _refused; // by file
    std::map<std::string, Player> _players;
    int _lastId = 0; // of those whose files are broken, too
    Dynamic _accounts; // "players": by account, "passwords": by address
};
