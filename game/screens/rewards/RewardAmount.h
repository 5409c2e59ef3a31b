#pragma once
#include "base/Dynamic.h"
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"
#include <string>

/// The amount on a reward's tile. When a bonus multiplies the reward it counts up to the new one.
class RewardAmount : public Object {
public:
    explicit RewardAmount(int amount = 0);
    std::string postfix;
    double coefficient = 2; // of the bonus
    int multiply(); // starts to count and tells where to
    std::string getText() const; // whole units: "1,250" and the postfix
    GCallback0 onStep; // the text has changed

protected:
    void onDispose() override;

private:
    int _amount;
    Dynamic _shown;
    RunningTween _counting;
};
