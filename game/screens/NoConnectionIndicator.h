#pragma once
#include "engine/components/GComponent.h"
#include "engine/tween/RunningTween.h"

class MurroSprite;

/// A small icon that pulses while the game server doesn't answer: ten times, then it rests.
class NoConnectionIndicator : public GComponent {
public:
    static constexpr int TOTAL_STEPS = 10;
    static constexpr double TIME_UP = 1, TIME_DOWN = 1.5, DELAY = 3; // seconds
    void init() override;
    void showAnimation(); // while it pulses: nothing
    void hideAnimation();

protected:
    void onDispose() override;

private:
    void animateAlphaUp();
    void animateAlphaDown();
    void waitBeforeNextAnimation();
    WeakRef<MurroSprite> _icon;
    RunningTween _tween;
    bool _animating = false;
    int _animateStep = 0;
};
