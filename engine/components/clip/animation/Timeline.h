#pragma once
#include "base/Object.h"
#include <vector>

class ClipStructure;
class Event;

/// Animates one property of one symbol: keys over time.
class Timeline : public Object {
public:
    virtual int getSymbolIndex() const = 0;
    /// Writes the value at `time` into the structure's symbol. `alpha` is the new value's weight, 0 to 1.
    virtual void apply(ClipStructure& structure, double lastTime, double time, std::vector<Ref<Event>>* firedEvents,
                       double alpha, double endTime) = 0;
};
