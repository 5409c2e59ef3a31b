#pragma once
#include "desk/server/Player.h"

/// What `Leftovers` asks the tower.
class Tower {
public:
    /// Among the best, from 1. 0: he has no crown, or has taken his prize.
    static int getUnpaidPlace(Player& player);
};
