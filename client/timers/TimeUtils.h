#pragma once
#include "client/timers/IdTimer.h"
#include <string>

/// Delayed calls and the wall clock, as features use them.
class TimeUtils {
public:
    static int setTimeout(const Callback<>& callback, int delay) { return IdTimer::setTimeout(callback, delay); }
    static int setInterval(const Callback<>& callback, int delay) { return IdTimer::setInterval(callback, delay); }
    static int setTimeoutArguments(const Dynamic& callback, int delay, const std::vector<Dynamic>& params);
    static void clearTimeout(int id) { IdTimer::clearTimeout(id); }
    static void clearInterval(int id) { IdTimer::clearTimeout(id); }
    /// All queued before a frame run in it, the youngest first.
    static void onNextFrame(const Callback<>& callback);
    static double getNowTime(); // milliseconds since 1970
    static std::string getLocalTimeText();

private:
    static void onNextFrameTicker();
};

class AppTimer {
public:
    static double getStamp(); // milliseconds since the app's start
};

/// Whole seconds that the game was away, and since when it is here.
class GetTimer {
public:
    static void pause();
    static void unpause();
    static int getLastInactiveDuration();
    static int getTimeFromLastActivate();
    static int getActiveTime();
    static int getTotalTime(); // since 1970
};
