#include "engine/tween/GTweenSequence.h"
#include "base/Register.h"
#include "engine/GDebug.h"
#include "engine/tween/GTweenStep.h"
#include <algorithm>

static const Register<GTweenSequence, Object> registered("GTweenSequence", [](auto&) {});

// Frame times are sums of fractions: a step of 0.1 s must end in the sixth frame of 1/60 s, not in the seventh.
static constexpr double ROUNDING = 1e-9;

void GTweenSequence::addStep(Ref<GTweenStep> step) {
    step->_sequence = this;
    _steps.push_back(step);
}

GTweenStep* GTweenSequence::getCurrentStep() const { return isComplete() ? nullptr : _steps[_current].get(); }

bool GTweenSequence::isComplete() const { return _aborted || _current >= _steps.size(); }

void GTweenSequence::abort() { _aborted = true; }

void GTweenSequence::update(double seconds) {
    if (isComplete()) return;
    Ref<GTweenStep> step = _steps[_current];
    step->begin();
    step->_elapsed += seconds;
    if (step->_elapsed < step->_duration - ROUNDING) {
        step->write(step->_elapsed / step->_duration);
        Callback<> updated = step->_onUpdate;
        updated();
        return;
    }
    double rest = std::max(0.0, step->_elapsed - step->_duration);
    finishCurrent(true);
    // What this frame had left over belongs to the following step, so that long sequences keep their time.
    if (GTweenStep* following = getCurrentStep(); following && !following->_started) following->_elapsed = rest;
}

void GTweenSequence::skipTo(const GTweenStep& last) {
    auto found = std::ranges::find_if(_steps, [&](auto& step) { return step.get() == &last; });
    size_t end = size_t(found - _steps.begin());
    while (!isComplete() && _current <= end) {
        _steps[_current]->begin();
        finishCurrent(false);
    }
}

void GTweenSequence::finishCurrent(bool jumpsAllowed) {
    // The sequence moves on before anybody is called: a callback may skip, abort, add steps or throw.
    Ref<GTweenStep> step = _steps[_current];
    step->_elapsed = step->_duration;
    step->write(1);
    if (!jumpsAllowed || !takeJump(*step)) ++_current;
    Ref<GTweenSequence> alive(this);
    Callback<> updated = step->_onUpdate;
    updated();
    if (_aborted) return;
    Callback<> completed = step->_onComplete;
    completed();
}

bool GTweenSequence::takeJump(GTweenStep& step) {
    if (step._jumpTo.empty() || step._jumpsLeft <= 0) return false;
    auto found = std::ranges::find_if(_steps, [&](auto& other) { return other->_name == step._jumpTo; });
    size_t goal = size_t(found - _steps.begin());
    if (goal > _current) {
        GDebug::warning("GTween: no earlier step is named " + step._jumpTo);
        return false;
    }
    // Steps on something that is gone would run for ever without anybody to see it.
    for (size_t i = goal; i <= _current; ++i)
        if (_steps[i]->isTargetGone()) return false;
    int left = step._jumpsLeft - 1;
    for (size_t i = goal; i <= _current; ++i) _steps[i]->rewind();
    step._jumpsLeft = left;
    _current = goal;
    return true;
}
