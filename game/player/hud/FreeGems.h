#pragma once
#include <string>

class Core;

/// Gems that can be had without paying. The gem counter tells of them; who gives them names himself as the source.
struct FreeGems {
    bool isNew = false; // the player hasn't seen it yet
    std::string promotion; // what to say while they are more than usual
    static inline FreeGems (*source)(Core&) = nullptr;
};
