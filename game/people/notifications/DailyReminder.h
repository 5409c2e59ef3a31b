#pragma once
#include "base/SoleAnswer.h"

/// Whoever has something new for the player each day joins with its life: he is reminded of it when he is away.
class DailyReminder : public SoleAnswer<DailyReminder> {
public:
    struct Next {
        double time = 0; // by the server's clock; 0: there is none
        bool isBeginner = false;
    };
    virtual Next getNextReminder() const = 0;
    static Next ask() { return answerer() ? answerer()->getNextReminder() : Next(); }
};
