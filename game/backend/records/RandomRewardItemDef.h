#pragma once
#include "game/backend/records/ItemDef.h"

/// One of several possible rewards, with its weight among them.
struct RandomRewardItemDef : ItemDef {
    int chance = 0;
    int def_id = 0; // its row in the table
    RandomRewardItemDef clone() const { return *this; }
};
