#pragma once
#include "desk/server/Player.h"

/// What a player had reached in an event and not taken when it was over comes by mail, once: rewards of the cook-off, the
/// fair, the tower and the passes, what the fair's workshop was still making, and what waited in the museum. Then the
/// event begins anew for him (see `Seasons`).
class Leftovers {
public:
    static void gather(Player& player); // before he gets his profile
    /// His game tells of his passes as they are now. One that isn't among them any more is over.
    static void passesChanged(Player& player, const Dynamic& now);
    /// "E" and an event pass, "H" and a row of a story pass. 0: it doesn't run.
    static double getPassEnd(const std::string& reference);
    static constexpr const char* MAILS =
        "leftovers"; // a list in the player's state, with "num_id", "def_id", "rewards"
};
