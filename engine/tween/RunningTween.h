#pragma once
#include "base/Object.h"

class GTweenStep;

/// A member for the tween or the delay that an object may have to stop. There is never more than one: a new one ends the
/// earlier one, so that two quick taps don't move a list twice, and the last one ends with its owner.
///
///     RunningTween _timer;
///
///     _timer = GTween::delay(1, bind(this, &Card::refresh));
///     _timer.stop();
class RunningTween {
public:
    RunningTween() = default;
    ~RunningTween() { stop(); }
    RunningTween(const RunningTween&) = delete;
    RunningTween& operator=(const RunningTween&) = delete;
    RunningTween& operator=(GTweenStep* step);

    void stop(); // values stay, nothing is called
    void finish(); // values jump to the end, whoever waits is called now
    bool isRunning() const;

private:
    WeakRef<GTweenStep> _step;
};
