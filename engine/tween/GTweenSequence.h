#pragma once
#include "base/Object.h"
#include <cstdint>
#include <string>
#include <vector>

class GTweenStep;

/// Runs steps one after the other. At most one of them ends in an update, so nothing can loop for ever within one.
class GTweenSequence : public Object {
public:
    explicit GTweenSequence(uint32_t bornIn) : _bornIn(bornIn) {}
    void addStep(Ref<GTweenStep> step);
    GTweenStep* getCurrentStep() const; // null once complete
    bool isComplete() const; // also true once aborted
    void abort();
    void skipTo(const GTweenStep& last); // ends everything up to and with this step, now
    void update(double seconds);

private:
    friend class GTween;
    void finishCurrent(bool jumpsAllowed);
    bool takeJump(GTweenStep& step);

    std::vector<Ref<GTweenStep>> _steps;
    size_t _current = 0;
    uint32_t _bornIn; // the update in which it was made: it starts with a later one
    bool _aborted = false;
};
