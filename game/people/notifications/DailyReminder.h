#pragma once
#include "base/Guests.h"

/// Whoever has something new for the player each day joins with its life: he is reminded of it when he is away.
class DailyReminder : public Guests<DailyReminder> {
public:
    struct Next {
        double time = 0; // by the server's clock; 0: there is none
        bool isBeginner = false;
        bool operator==(const Next&) const = default;
    };
    virtual Next getNextReminder() const = 0;
};
