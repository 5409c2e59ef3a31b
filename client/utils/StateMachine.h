#pragma once
#include "engine/GCallback.h"
#include <string>
#include <vector>

/// Named states, and transitions between them that take some time or wait for a trigger.
class StateMachine : public Object {
public:
    GCallback0 OnStateChanged;
    /// Without a trigger it starts by itself; with 0 seconds it is done at once.
    void AddTransition(const std::string& p_fromState, const std::string& p_toState, double p_time,
                       const std::string& p_trigger = "");
    void Reset(const std::string& p_state);
    void Trigger(const std::string& p_trigger); // kept until a state can use it
    const std::string& GetState() const { return _currentState; } // the old one while a transition runs
    void update(double p_delta); // milliseconds

private:
    struct StateTransition {
        std::string fromState, toState, trigger;
        double time;
    };
    void enter(const std::string& state);
    void tryNextTransition();
    std::vector<StateTransition> _transitions;
    std::vector<std::string> _triggers;
    std::string _currentState;
    int _currentTransition = -1;
    double _currentTransitionRemainigTime = 0;
};
