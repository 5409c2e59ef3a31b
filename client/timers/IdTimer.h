#pragma once
#include "base/Callback.h"
#include "base/Dynamic.h"
#include <vector>

/// Timeouts and intervals known by a number. They advance once a frame; an interval runs at most once in each.
class IdTimer {
public:
    static int setTimeout(const Callback<>& callback, int delayMilliseconds);
    static int setInterval(const Callback<>& callback, int delayMilliseconds);
    static void clearTimeout(int id); // either kind; an unknown number: nothing
    static void clearInterval(int id) { clearTimeout(id); }
    static void processTick(double deltaMilliseconds);
    static int getCount();
    static void clearAll();

private:
    static int add(const Callback<>& callback, int delay, bool repeat);
};
