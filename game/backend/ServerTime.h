#pragma once
#include "base/Callback.h"

/// The game server's clock, in seconds. Replies set it, the device's clock advances it with each frame. Whatever must
/// agree with the server reads it.
class ServerTime {
public:
    static double getTimestamp();                  // ahead for testers who moved the game's time
    static void setTimestamp(double ts);
    /// Once a frame, first of all. However long the game stood still, it moves 6 seconds at most.
    static void update();
    static double getMiliseconds();                // the device's clock at the last frame, whole seconds

    // Called with each update, in the order of adding; the same one may stand there twice
    static void addTimerTicker(const Callback<bool>& fn);
    static void removeTimerTicker(const CallbackBase& fn);
    static bool hasTimerTicker(const CallbackBase& fn);

    static void reset();                           // for tests
};
