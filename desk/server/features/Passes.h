#pragma once
#include "desk/server/Player.h"

/// The passes of events and of the story.
class Passes {
public:
    /// His game tells of them as they are now. One that isn't among them any more is over.
    static void change(Player& player, const Dynamic& now);
    /// "E" and an event pass, "H" and a row of a story pass. 0: it doesn't run.
    static double getEnd(const std::string& reference);
};
