/*
 * Shows an element and lets its alpha swing between 0 and 1, a second each way, until it is
 * switched off or disposed.
 */
#include "game/screens/decals/PulsingLight.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/screens/utils/GameHelper.h"

static constexpr double HALF = 1; // seconds

PulsingLight::PulsingLight(GUIElement* light) : _light(light) { light->setVisible(false); }

void PulsingLight::setOn(bool value) {
    // Asking for the present state changes nothing, so a running pulse doesn't jump back to dark.
    if (value == _isOn || !_light) return;
    _isOn = value;
    _pulse.stop();
    _light->setVisible(value);
    if (!value) return;
    _light->setAlpha(0);
    _pulse = GTween::create(_light, HALF)->name("start")->to("alpha", 1)->next(HALF)->to("alpha", 0)->repeat("start");
}

void PulsingLight::onDispose() {
    _pulse.stop();
    Object::onDispose();
}
