#pragma once
#include "base/Callback.h"

/// The game server's clock, in seconds, and the only one that the game's rules ask. Replies set it, the device's clock
/// advances it with each frame.
class ServerTime {
public:
    static double getTimestamp(); // ahead for testers who moved the game's time
    static int now(); // the same in whole seconds, as tables and the server count them
    static void setTimestamp(double ts);

    /// Seconds that have really passed, for what grows or waits: `getTimestamp` also moves when a clock is put right.
    static double getElapsed();

    /// Once a frame, first of all. It moves 6 seconds at most: what is more may be a device that slept, or one whose
    /// clock was corrected. The next reply knows.
    static void update();

    /// Seconds that have gone by without frames, or the hours by which a reply has moved the time. Told once.
    static double takeMissing();

    // Called with each update, in the order of adding; the same one may stand there twice
    static void addTimerTicker(const Callback<bool>& fn);
    static void removeTimerTicker(const CallbackBase& fn);
    static bool hasTimerTicker(const CallbackBase& fn);

    static void reset(); // for tests
};
