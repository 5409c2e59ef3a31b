#pragma once
#include "desk/server/Player.h"

/// All that players own.
class Goods {
public:
    static constexpr const char* BOOTS = "speedup"; // quick ones, for so many seconds

    /// What a player gets while his game can't tell: it is there with his next profile. A new level
    /// waits there for whatever he gets next.
    static void add(Player& player, const std::string& type, int id, int amount);
};
