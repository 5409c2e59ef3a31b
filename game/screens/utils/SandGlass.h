#pragma once
#include "base/Object.h"
#include "engine/tween/RunningTween.h"

class GUIElement;

/// The hourglass that turns while a film plays.
class SandGlass : public Object {
public:
    explicit SandGlass(GUIElement* element) : _element(element) {}
    void setTurning(bool value);

protected:
    void onDispose() override;

private:
    void rotate();
    WeakRef<GUIElement> _element;
    RunningTween _tween;
    bool _turning = false;
};
