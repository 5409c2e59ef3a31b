#include "gui/scroll/DragController.h"
#include "base/Numbers.h"
#include "engine/Engine.h"
#include "engine/context/IGContext.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/input/GPointer.h"
#include "gui/scroll/Mathf.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr double STEP = 0.016; // movement after a drag is counted in steps of this length
constexpr double SHAKES = 24; // pixels from the press that a thumb may roll while it taps, however slowly
constexpr double FAR_STRETCH = 500; // at the far end, whatever holds at the start
std::vector<Ref<DragController>> controllers; // one for each element at most

double getEnd(double start, double length, double room) { return std::min(start, room - length); }

} // namespace

Callback<> DragController::quickSwipeSound;

Ref<DragController> DragController::initializeDrag(GUIElement* element, int min, int max, int, int wrapperMax,
                                                   double zoom, int dragStart, int type, int maxDistanceFromStart) {
    double step = 0; // of a list that still glides
    bool isOver = false;
    for (const Ref<DragController>& controller : std::vector(controllers)) {
        if (controller->_element.get() != element) continue;
        step = controller->getStep();
        isOver = controller->isOver(controller->anchor());
        controller->dispose();
    }
    Ref<DragController> made =
        make<DragController>(element, min, max, wrapperMax, zoom, dragStart, type, maxDistanceFromStart);
    made->_isOver = isOver;
    controllers.push_back(made);
    GPointer::catchGlide(step);
    return made;
}

DragController::DragController(GUIElement* element, double min, double max, double viewportMax, double zoom,
                               double start, int type, double maxDistance)
    : _element(element), _type(type), _listMin(min), _listMax(max), _viewportMax(viewportMax),
      _zoom(zoom > 0 ? zoom : 1), _om(start), _maxDistanceFromStart(std::max(1.0, maxDistance)) {
    if (IGContext* context = Engine::instance().getContext())
        context->onMouseInput.add(bind(this, &DragController::dragMouse_handler));
}

double DragController::keepInside(double anchor, double start, double length, double room) {
    return std::clamp(anchor, getEnd(start, length, room), start);
}

bool DragController::isActive() { return !controllers.empty(); }

double DragController::getStep() const { return getVelocity() * STEP * _zoom; }

double DragController::endBound() const { return getEnd(startBound(), _listMax, _viewportMax); }

double DragController::anchor() const {
    return _type == DRAG_HORIZONTAL ? _element->getAnchorX() : _element->getAnchorY();
}

void DragController::setAnchor(double value) {
    if (_type == DRAG_HORIZONTAL) _element->setAnchorX(value);
    else _element->setAnchorY(value);
}

void DragController::dragMouse_handler(const GMouseInput& input) {
    if (!_element) return dispose();
    if (input.type == GMouseInput::MOVE) move(input);
    else if (input.type == GMouseInput::UP) release();
}

void DragController::move(const GMouseInput& input) {
    double beforeX = _element->getAnchorX(), beforeY = _element->getAnchorY();
    double p = _type == DRAG_HORIZONTAL ? input.contextX : input.contextY, d = (_om - p) / _zoom;
    _dragMove += d;
    if (_dragging || (std::abs(_dragMove) > GPointer::SHAKES && std::abs(_om - p) > SHAKES)) {
        _dragging = true;
        GPointer::startDrag();
        if (!_element) return;
        double a = anchor(), to = a - d;
        if (d < 0 && to > startBound())
            to = clampedMovement ? startBound() : a - d * std::max(0.0, 1 - (a - startBound()) / _maxDistanceFromStart);
        else if (d > 0 && to < endBound())
            to = clampedMovement ? endBound() : a - d * std::max(0.0, 1 - std::abs(endBound() - a) / FAR_STRETCH);
        setAnchor(to);
        _mouseSpeed = roundHalfUp(_om - p);
        _om = p;
        onDragging.dispatch();
    }
    if (!inertia || !_element) return;
    _velocityX = Mathf::Lerp(_velocityX, (_element->getAnchorX() - beforeX) / STEP, 0.16);
    _velocityY = Mathf::Lerp(_velocityY, (_element->getAnchorY() - beforeY) / STEP, 0.16);
}

void DragController::release() {
    if (!_dragging && !_isOver) return dispose(); // caught on its way back it goes on
    Engine& engine = Engine::instance();
    if (IGContext* context = engine.getContext())
        context->onMouseInput.remove(bind(this, &DragController::dragMouse_handler));
    _dragging = false;
    double speed = std::abs(_mouseSpeed / _zoom);
    if (speed > 30 && _sounds) quickSwipeSound();
    if (speed < 5) _velocityX = _velocityY = 0;
    // also one that rests at once lives to the next frame
    engine.onUpdate.add(bind(this, &DragController::afterDrag_handler));
    onDragFinished.dispatch();
    if (_element) _placed = anchor();
}

void DragController::afterDrag_handler() {
    if (!_element || (clampedMovement && !inertia)) return dispose();
    if (anchor() != _placed) return dispose(); // somebody has put it elsewhere: it shows something else now
    _isOver = false;
    double a = anchor();
    double& v = _type == DRAG_HORIZONTAL ? _velocityX : _velocityY;
    if ((_type == DRAG_HORIZONTAL ? std::abs(v) <= 1 : v == 0) && !isOver(a)) return dispose();
    if (isOver(a)) {
        _isOver = true;
        double target = a > startBound() ? startBound() : endBound();
        Mathf::Damped next = Mathf::SmoothDamp(a, target, v, 0.1, 99999999, STEP);
        v = next.velocity;
        setAnchor(std::abs(a - next.position) < 0.01 ? target : next.position);
        if (!isOver(next.position)) v = 0;
    } else if (inertia) {
        v *= std::pow(0.135, STEP);
        if (std::abs(v) < 1) v = 0;
        double to = a + v * STEP, inside = Mathf::Clamp(to, endBound(), startBound());
        if (inside != to) v = 0;
        setAnchor(inside);
    } else {
        v = 0;
    }
    onUpdating.dispatch();
    if (_element) _placed = anchor();
}

void DragController::stopMovement() {
    _velocityX = _velocityY = 0;
    Engine::instance().onUpdate.remove(bind(this, &DragController::afterDrag_handler));
}

void DragController::disposeWithoutDispatch() {
    onUpdateFinished.removeAll();
    dispose();
}

void DragController::onDispose() {
    std::erase_if(controllers, [&](const Ref<DragController>& c) { return c.get() == this; });
    onUpdateFinished.dispatch();
    for (GCallback0* list : {&onDragging, &onDragFinished, &onUpdating, &onUpdateFinished}) list->removeAll();
    Object::onDispose();
}
