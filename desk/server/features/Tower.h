#pragma once
#include "desk/server/Player.h"

/// How far the player is in the tower.
class Tower {
public:
    static bool isOpen(Player& player, int floor); // he has reached it, and not all its crowns yet
};
