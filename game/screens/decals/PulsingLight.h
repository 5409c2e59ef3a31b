#pragma once
#include "base/Object.h"
#include "engine/tween/RunningTween.h"

class GUIElement;

/// A light that comes and goes for as long as something new waits behind it. Its owner keeps it.
class PulsingLight : public Object {
public:
    explicit PulsingLight(GUIElement* light);
    void setOn(bool value);

protected:
    void onDispose() override;

private:
    WeakRef<GUIElement> _light;
    RunningTween _pulse;
    bool _isOn = false;
};
