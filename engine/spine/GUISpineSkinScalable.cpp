/*
 * A spine skin that ignores its element's tint and whose clones leave advancing to others.
 */
#include "engine/spine/GUISpineSkinScalable.h"
#include "base/Register.h"

static const Register<GUISpineSkinScalable, GUISpineSkin> registered("GUISpineSkinScalable");

GUISpineSkinScalable::GUISpineSkinScalable(const std::string& id, GSpine* spine, GUISpineSkinScalable* origin,
                                           bool updatable)
    : GUISpineSkin(id, spine, origin) {
    updates = updatable && !origin;
}

Ref<GUISkin> GUISpineSkinScalable::clone() {
    // `updates` is not copied, unlike in the base class: a clone stays passive and moves only when
    // something else advances the shared spine.
    Ref<GUISpineSkinScalable> made = make<GUISpineSkinScalable>("", getSpine(), this, false);
    copyTo(*made);
    made->scaleX = scaleX;
    made->scaleY = scaleY;
    return made;
}

bool GUISpineSkinScalable::render(IGContext& context, double left, double top, double right, double bottom, double,
                                  double, double, double alpha) {
    // White replaces the tint, but alpha passes through, so fading the element still fades the
    // figure.
    return GUISpineSkin::render(context, left, top, right, bottom, 1, 1, 1, alpha);
}
