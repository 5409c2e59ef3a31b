/*
 * Turns named loading steps into a number that creeps towards the target of the present step and
 * is sent out through onProgress. Steps are registered with addProgress, setStep chooses one, and
 * update moves the value with each frame. finish runs the value up to 100 by a tween and then
 * calls those who wait; after that, steps and values are ignored.
 */
#include "game/screens/loading/LoadingProgressCounterManager.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/tween/GTween.h"

static const Register<LoadingProgressCounterManager> registered("LoadingProgressCounterManager", [](auto& c) {
    c.property("progressCurrentValue", &LoadingProgressCounterManager::getProgressCurrentValue,
               &LoadingProgressCounterManager::setProgressCurrentValue);
});

static constexpr double SPEED = 0.0005; // part of the rest that a millisecond takes

void LoadingProgressCounterManager::addProgress(const std::string& id, int targetPercentage) {
    if (!_wasFinished) _progressObjects.push_back({id, targetPercentage});
}

const LoadingProgressCounterManager::LoadingProgressStruct*
LoadingProgressCounterManager::getProgressObject(const std::string& id) const {
    for (const LoadingProgressStruct& step : _progressObjects)
        if (step.id == id) return &step;
    return nullptr;
}

void LoadingProgressCounterManager::setStep(const std::string& id) {
    if (_wasFinished) return;
    _isActive = true;
    if (_currentStep == id && !id.empty()) return;
    // Jumps to the target of the old step before the new one begins. It has to happen while the
    // old step is still set, because the setter checks against its target and sends its name.
    if (!_currentStep.empty() && _progressCurrentValue < _currentTarget) setProgressCurrentValue(_currentTarget);
    const LoadingProgressStruct* next = getProgressObject(id);
    _currentStep = next ? id : "";
    _currentTarget = next ? next->percentage : 0;
}

void LoadingProgressCounterManager::setProgressCurrentValue(double value) {
    // Outside of finishing, a value beyond the target is refused, not cut down to it.
    if (_wasFinished || (!_finishing && (_currentStep.empty() || value > _currentTarget))) return;
    int hundredths = roundHalfUp(value * 100);
    // Listeners hear only changes of at least a hundredth as rounded: 12.341 after 12.34 sends
    // nothing.
    if (roundHalfUp(_prevPercentage * 100) != hundredths) {
        _prevPercentage = hundredths / 100.0;
        onProgress.dispatch(_prevPercentage, _currentStep);
    }
    _progressCurrentValue = value;
}

void LoadingProgressCounterManager::update(double delta) {
    if (_finishing || !_isActive || _currentStep.empty()) return;
    // Slows down as it comes near: from 20 towards 60, 100 milliseconds add 40 * 0.0005 * 100 = 2.
    setProgressCurrentValue(_progressCurrentValue + (_currentTarget - _progressCurrentValue) * SPEED * delta);
}

void LoadingProgressCounterManager::finish(const Callback<>& callback) {
    if (_wasFinished) {
        GTween::delay(0.1, callback);
        return;
    }
    setStep(PROGRESS_END);
    onProgressFinished.addOnce(callback);
    if (_progressCurrentValue >= 100) return stop_finish();
    // A further call during the tween only adds its callback and shares the running end.
    if (_finishing) return;
    _finishing = true;
    GTween::create(this, 0.5)
        ->to("progressCurrentValue", 100)
        ->onComplete(bind(this, &LoadingProgressCounterManager::stop_finish));
}

void LoadingProgressCounterManager::stop_finish() {
    // Set before the dispatch, so a listener that calls finish again gets the short delay and
    // doesn't start a second end.
    _wasFinished = true;
    _finishing = false;
    onProgressFinished.dispatch();
    _progressObjects.clear();
    _isActive = false;
    _progressCurrentValue = 0;
    _currentStep.clear();
}

void LoadingProgressCounterManager::dispose_protected() {
    _progressObjects.clear();
    _isActive = false;
    _progressCurrentValue = 0;
    _currentStep.clear();
    AbstractGameObject::dispose_protected();
}
