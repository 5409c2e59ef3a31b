#include "client/utils/StateMachine.h"
#include <algorithm>

void StateMachine::AddTransition(const std::string& p_fromState, const std::string& p_toState, double p_time,
                                 const std::string& p_trigger) {
    _transitions.push_back({p_fromState, p_toState, p_trigger, p_time});
}

void StateMachine::Reset(const std::string& p_state) {
    _currentTransition = -1;
    _triggers.clear();
    enter(p_state);
}

void StateMachine::Trigger(const std::string& p_trigger) {
    _triggers.push_back(p_trigger);
    tryNextTransition();
}

void StateMachine::enter(const std::string& state) {
    _currentState = state;
    OnStateChanged.dispatch();
    tryNextTransition();
}

void StateMachine::tryNextTransition() {
    if (_currentTransition >= 0) return;
    for (size_t i = 0; i < _transitions.size(); ++i) {
        const StateTransition& t = _transitions[i];
        if (t.fromState != _currentState) continue;
        if (!t.trigger.empty()) {
            auto queued = std::find(_triggers.begin(), _triggers.end(), t.trigger);
            if (queued == _triggers.end()) continue;
            _triggers.erase(queued);
        }
        if (t.time <= 0) return enter(std::string(t.toState));
        _currentTransition = int(i);
        _currentTransitionRemainigTime = t.time;
        return;
    }
}

void StateMachine::update(double p_delta) {
    if (_currentTransition < 0) return;
    _currentTransitionRemainigTime -= p_delta / 1000;
    if (_currentTransitionRemainigTime > 1e-9) return;
    std::string next = _transitions[size_t(_currentTransition)].toState;
    _currentTransition = -1;
    enter(next);
}
