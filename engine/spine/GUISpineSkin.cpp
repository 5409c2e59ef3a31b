/*
 * Draws a spine in the middle of a GUI element and advances it with the engine's frames while
 * attached. Clones share the one spine, and `updateInFrame` keeps several of them from speeding it
 * up.
 */
#include "engine/spine/GUISpineSkin.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/gui/GUIElement.h"

static const Register<GUISpineSkin, GUISkin> registered("GUISpineSkin", [](auto& c) {
    c.property("scaleX", &GUISpineSkin::scaleX);
    c.property("scaleY", &GUISpineSkin::scaleY);
    c.property("updates", &GUISpineSkin::updates);
});

GUISpineSkin::GUISpineSkin(const std::string& id, GSpine* spine, GUISpineSkin* origin)
    : GUISkin(id, origin), _spine(spine) {}

Ref<GUISkin> GUISpineSkin::clone() {
    Ref<GUISpineSkin> made = make<GUISpineSkin>("", _spine, this);
    copyTo(*made);
    // `copyTo` comes from the base class, which doesn't know these fields; a new field needs its
    // own line here.
    made->scaleX = scaleX;
    made->scaleY = scaleY;
    made->updates = updates;
    return made;
}

void GUISpineSkin::attach(GUIElement* element) {
    GUISkin::attach(element);
    Callback<double> step = bind(this, &GUISpineSkin::update);
    if (element) Engine::instance().onUpdate.add(step);
    else Engine::instance().onUpdate.remove(step);
}

void GUISpineSkin::update(double deltaMilliseconds) {
    // `updates` is read in each frame, so it can be switched while the skin is attached.
    if (_spine && updates) _spine->updateInFrame(deltaMilliseconds);
}

bool GUISpineSkin::render(IGContext& context, double left, double top, double right, double bottom, double red,
                          double green, double blue, double alpha) {
    if (!_spine) return false;
    double unit = getElement() ? getElement()->getUnit() : 1;
    // The box gives only the place, not the size: from 100 to 300 the centre is 200, and a scale
    // of 0.5 with a unit of 2 draws at 1.
    _spine->render(context, (left + right) / 2, (top + bottom) / 2, scaleX * unit, scaleY * unit, getRotation(),
                   {red, green, blue, alpha});
    return true;
}

void GUISpineSkin::onDispose() {
    Engine::instance().onUpdate.remove(bind(this, &GUISpineSkin::update));
    _spine = nullptr;
    GUISkin::onDispose();
}
