#include "host/wrapper/ScrollRect.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/context/IGContext.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/input/GPointer.h"
#include "gui/scroll/DragController.h"
#include "gui/scroll/Mathf.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/RectTransform.h"
#include <algorithm>
#include <cmath>

static const Register<ScrollRect, UIBehaviour> registered("ScrollRect", [](auto& c) {
    c.template members<&ScrollRect::content, &ScrollRect::viewport, &ScrollRect::horizontal, &ScrollRect::vertical,
                       &ScrollRect::movementType, &ScrollRect::inertia, &ScrollRect::decelerationRate,
                       &ScrollRect::elasticity, &ScrollRect::scrollSensitivity>();
});

constexpr double RESISTANCE = 0.55; // beyond the bounds

std::vector<const char*> ScrollRect::prototypeValues() const {
    return {"enabled",  "horizontal",       "content",           "viewport",     "elasticity",
            "vertical", "decelerationRate", "scrollSensitivity", "movementType", "inertia"};
}

void ScrollRect::Start() {
    if (!content || !viewport) return;
    if (horizontal && content->getAnchorMinX() != content->getAnchorMaxX()) {
        content->setAnchorMaxX(0.5);
        content->setAnchorMinX(0.5);
    }
    if (vertical && content->getAnchorMinY() != content->getAnchorMaxY()) {
        content->setAnchorMaxY(0.5);
        content->setAnchorMinY(0.5);
    }
    GUIElement& element = *GetGUIElement();
    element.onMouseDown().add(bind(this, &ScrollRect::onMouseDown));
    element.setMouseEnabled(true);
    element.setMouseChildren(true);
    if (IGContext* context = Engine::instance().getContext())
        context->onMouseInput.add(bind(this, &ScrollRect::onCanvasMouseEvent));
}

double ScrollRect::Axis::offset(double at) const {
    double back = least > greatest ? start - at // smaller than its window
                  : at > greatest  ? greatest - at
                  : at < least     ? least - at
                                   : 0;
    return std::abs(back) <= 1 ? 0 : back;
}

void ScrollRect::read() {
    double width = content->getRectW(), height = content->getRectH();
    _x.position = content->getAnchoredPositionX(), _y.position = content->getAnchoredPositionY();
    _x.window = viewport->getRectW(), _y.window = viewport->getRectH();
    _x.greatest = width * content->getPivotX() - _x.window * content->getAnchorMinX();
    _x.least = _x.greatest - (width - _x.window);
    _y.greatest = height * content->getPivotY() - _y.window * content->getAnchorMinY();
    _y.least = _y.greatest - (height - _y.window);
    _x.start = _x.greatest, _y.start = _y.least;
}

void ScrollRect::write(double x, double y) {
    auto allowed = [this](const Axis& axis, double to) {
        if (movementType != MovementType_Clamped) return to;
        return axis.least > axis.greatest ? axis.start : Mathf::Clamp(to, axis.least, axis.greatest);
    };
    if (horizontal) content->setAnchoredPositionX(allowed(_x, x));
    if (vertical) content->setAnchoredPositionY(allowed(_y, y));
    _placed = {content->getAnchoredPositionX(), content->getAnchoredPositionY()};
}

void ScrollRect::onMouseDown(const GMouseInput& input) {
    if (!isEnabledAndActive() || !content || !viewport) return;
    stopMovement();
    _isDragging = true;
    _layer = PressedLayer(input);
    _pressed = {input.contextX, input.contextY};
    _last = {input.worldX, input.worldY};
}

void ScrollRect::onCanvasMouseEvent(const GMouseInput& input) {
    if (!_isDragging || !isEnabled()) return;
    bool isTap = std::abs(input.contextX - _pressed.x) <= GPointer::SHAKES &&
                 std::abs(input.contextY - _pressed.y) <= GPointer::SHAKES;
    if (!isTap) GPointer::startDrag();
    if (input.type == GMouseInput::MOVE) drag(_layer.toWorld(input));
    if (input.type != GMouseInput::UP) return;
    _isDragging = false;
    if (content) _placed = {content->getAnchoredPositionX(), content->getAnchoredPositionY()};
    if (movementType == MovementType_Elastic || inertia)
        Engine::instance().onUpdate.add(bind(this, &ScrollRect::afterDragUpdate));
}

void ScrollRect::drag(const GPoint& to) {
    if (!content || !viewport) return;
    read();
    double dx = to.x - _last.x, dy = _last.y - to.y; // the content's y points up
    _last = to;
    auto resisted = [&](const Axis& axis, double by) {
        double offset = axis.offset(axis.position + by);
        if (movementType != MovementType_Elastic || !offset || axis.window <= 0) return by;
        return by * std::max(0.0, 1 - std::abs(offset) / axis.window) * RESISTANCE;
    };
    write(_x.position + resisted(_x, dx), _y.position + resisted(_y, dy));
    double t = Time::deltaTime();
    if (!inertia || t <= 0) return;
    _x.velocity = Mathf::Lerp(_x.velocity, (content->getAnchoredPositionX() - _x.position) / t, std::min(1.0, t * 10));
    _y.velocity = Mathf::Lerp(_y.velocity, (content->getAnchoredPositionY() - _y.position) / t, std::min(1.0, t * 10));
}

void ScrollRect::afterDragUpdate() {
    if (!isEnabled()) return; // it goes on when it is enabled again
    if (!content || !viewport) return stopMovement();
    read();
    // Somebody has put it elsewhere: it shows something else now.
    if (_x.position != _placed.x || _y.position != _placed.y) return stopMovement();
    double t = Time::deltaTime();
    double backX = horizontal ? _x.offset(_x.position) : 0, backY = vertical ? _y.offset(_y.position) : 0;
    if (movementType == MovementType_Elastic && (backX || backY)) {
        auto pulled = [&](Axis& axis, double back) {
            if (!back) return axis.position;
            Mathf::Damped next =
                Mathf::SmoothDamp(axis.position, axis.position + back, axis.velocity, elasticity, 99999999, t);
            axis.velocity = next.velocity;
            return next.position;
        };
        double x = pulled(_x, backX), y = pulled(_y, backY);
        return write(x, y);
    }
    for (Axis* axis : {&_x, &_y}) {
        axis->velocity *= std::pow(decelerationRate, t);
        if (std::abs(axis->velocity) < 1) axis->velocity = 0;
    }
    if (!inertia || (!_x.velocity && !_y.velocity)) return stopMovement();
    write(_x.position + _x.velocity * t, _y.position + _y.velocity * t);
}

void ScrollRect::stopMovement() {
    _x.velocity = _y.velocity = 0;
    Engine::instance().onUpdate.remove(bind(this, &ScrollRect::afterDragUpdate));
}
