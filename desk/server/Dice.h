#pragma once
#include "desk/server/Player.h"
#include <random>

/// Chance, as the server has it for this player: the same again for the same number. Neighbouring numbers have nothing in
/// common, which a `minstd_rand` that is seeded with the number itself doesn't give.
inline std::minstd_rand makeDice(const Player& player, int number) {
    std::seed_seq seeds{Dynamic(player.id).toInt(), number};
    return std::minstd_rand(seeds);
}
