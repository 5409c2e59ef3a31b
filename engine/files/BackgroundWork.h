#pragma once
#include "base/Callback.h"
#include <functional>

/// Runs what takes long on other threads: reading files, decoding pictures. What was worked out is taken over on the
/// main thread, a little in each frame.
class BackgroundWork {
public:
    /// `work` touches only memory of its own; `done` follows in a later frame, also when `work` has thrown: let its result
    /// say "failed" until it is there.
    static void run(std::function<void()> work, const Callback<>& done);
    /// Takes over what is ready, for at most so long; at least one result. In stepped time nothing is taken over here:
    /// how far the threads are would differ from run to run.
    static void deliver(double milliseconds = 8);
    static int getPendingCount();
    /// Waits until all is done and taken over, in the order in which it was begun. For tests and stepped time.
    static void finish();
};
