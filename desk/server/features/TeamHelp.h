#pragma once
#include "desk/server/Player.h"

/// What the members of a team give each other.
class TeamHelp {
public:
    /// All that the player was given until now waits for him: his team won't be there any more.
    static void settle(Player& player);
};
