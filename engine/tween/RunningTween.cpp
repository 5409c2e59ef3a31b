#include "engine/tween/RunningTween.h"
#include "engine/tween/GTweenStep.h"

RunningTween& RunningTween::operator=(GTweenStep* step) {
    Ref<GTweenStep> earlier = _step.get();
    _step = step;
    bool goesOn = step && earlier && earlier->getSequence() == step->getSequence(); // a later step of the same one
    if (earlier && !goesOn) earlier->abort();
    return *this;
}

void RunningTween::stop() { *this = nullptr; }

void RunningTween::finish() {
    if (Ref<GTweenStep> step = _step.get()) step->skip();
}

bool RunningTween::isRunning() const { return _step && _step->getSequence(); }
