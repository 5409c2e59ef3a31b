#pragma once
#include <string>

/// What the way to a screen costs: this time, and all in all.
class LoadTally {
public:
    void begin() { _began = getAmounts(); }
    std::string end(); // "time:[120 / 460] cache:[0.5 / 3.1] dwnld:[0 / 1.2] ", milliseconds and megabytes

private:
    struct Amounts {
        double time = 0, cached = 0, downloaded = 0;
    };
    static Amounts getAmounts();
    Amounts _began, _total;
};
