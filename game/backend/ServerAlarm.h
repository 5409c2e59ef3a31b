#pragma once
#include "base/Callback.h"

/// Waits for a time of the server's clock. A delay of the tweens rests while the phone is put away, and knows nothing of
/// a clock that has been put right: this comes all the same. There is one time that it waits for, a new one replaces it.
///
///     ServerAlarm _nextTask;
///
///     _nextTask.set(claimedAt + cooldown, bind(this, &DailyTasksTaskManager::evaluate));
class ServerAlarm {
public:
    ServerAlarm() = default;
    ~ServerAlarm() { stop(); }
    ServerAlarm(const ServerAlarm&) = delete;
    ServerAlarm& operator=(const ServerAlarm&) = delete;

    void set(double time, const Callback<>& callback); // in seconds; one that has passed comes with the next frame
    void stop();

private:
    void look();

    double _time = 0;
    Callback<> _callback;
    Callback<bool> _ticker; // stands with the server's clock while this waits
};
