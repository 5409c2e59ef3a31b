#pragma once
#include "desk/server/Player.h"

/// What News.cpp asks the team chest.
class TeamChest {
public:
    /// A mail for each chest that the player's team has filled until now: "num_id", "def_id".
    static Dynamic getMails(Player& player);
};
