#pragma once
#include "base/Guests.h"
#include <string>

/// Gems that can be had without paying: the gem counter tells of them, as long as who gives them lives.
class FreeGems : public Guests<FreeGems> {
public:
    struct Offer {
        bool isNew = false; // the player hasn't seen it yet
        std::string promotion; // what to say while they are more than usual
        bool operator==(const Offer&) const = default;
    };
    virtual Offer getFreeGems() const = 0;
};
