#pragma once
#include "base/Object.h"

class Core;

/// Asks contented players for a rating, when they have just got a reward: a week after the last time, twice at most.
class RatingTime : public Object {
public:
    explicit RatingTime(Core& core);
    void checkRateTime(); // once a session, when profile and tables are here
    void ask(); // if it is time; the survey then tells one of these two
    void setRated();
    void setRatingDate(); // he doesn't want to now

private:
    Core& _core;
    bool _isRateTime = false;
};
