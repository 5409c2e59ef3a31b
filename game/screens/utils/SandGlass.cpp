/*
 * Turns the skin of an element round and round: each finished turn starts the next through
 * `rotate`, until `setTurning(false)` or disposal stops the tween.
 */
#include "game/screens/utils/SandGlass.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/tween/GTween.h"
#include "game/screens/utils/GameHelper.h"
#include <numbers>

void SandGlass::setTurning(bool value) {
    if (std::exchange(_turning, value) == value) return;
    if (value) rotate();
    else _tween.stop();
}

void SandGlass::rotate() {
    GUISkin* glass = _element ? _element->getSkin() : nullptr;
    // Once the element or its skin is gone, the chain of turns ends here.
    if (!glass) return;
    // The last turn ended at a full circle; without this the next would have no way to go.
    glass->setRotation(0);
    _tween = GTween::create(glass, 0.8)
                 ->to("rotation", 2 * std::numbers::pi)
                 ->ease(GQuint::easeOut)
                 ->onComplete(bind(this, &SandGlass::rotate));
}

void SandGlass::onDispose() {
    setTurning(false);
    Object::onDispose();
}
