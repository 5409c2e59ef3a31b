#pragma once
#include "base/Dynamic.h"
#include <string>

/// What the player decides when a login fits two accounts.
enum class CONFLICT_RESOLUTION { RESOLVE, CANCEL };

/// One of the two accounts.
class ConflictAccountData {
public:
    /// Takes over what the record has.
    ConflictAccountData* parseFromData(const Dynamic& data);
    const std::string& getName() const { return _name; }
    const std::string& getSurname() const { return _surname; }
    int getLevel() const { return _level; }
    const std::string& getPlayerId() const { return _playerId; } // a text: ids may be longer than a number
    std::string getHeader() const; // name, and level in a second line

private:
    std::string _name, _surname, _playerId;
    int _level = 0;
};
