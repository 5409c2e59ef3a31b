#include "gui/effects/RotationElements.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/tween/GTween.h"
#include <numbers>

static constexpr double SECONDS = 4; // a turn

void RotationElements::createRotation(const std::string& key, GUIElement* element) {
    if (isDisposed() || !element || !element->getSkin() || _rotationElementsMap[key]) return;
    element->getSkin()->setRotation(0);
    _rotationElementsMap[key] = GTween::create(element->getSkin(), SECONDS)
                                    ->from("rotation", 0)
                                    ->to("rotation", 2 * std::numbers::pi)
                                    ->name("turn")
                                    ->repeat("turn");
}

void RotationElements::disposeRotation(const std::string& key) {
    auto turning = _rotationElementsMap.extract(key);
    if (!turning.empty() && turning.mapped()) turning.mapped()->abort();
}

void RotationElements::stopAllRotations() {
    for (const auto& [key, tween] : std::exchange(_rotationElementsMap, {}))
        if (tween) tween->abort();
}

void RotationElements::onDispose() {
    stopAllRotations();
    Object::onDispose();
}
