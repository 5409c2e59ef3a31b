#include "host/wrapper/RectTransform.h"
#include "base/Register.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/LayoutElement.h"
#include <algorithm>
#include <cmath>

static const Register<RectTransform, Transform> registered("RectTransform", [](auto& c) {
    using T = RectTransform;
    c.property("anchorMinX", &T::getAnchorMinX, &T::setAnchorMinX);
    c.property("anchorMaxX", &T::getAnchorMaxX, &T::setAnchorMaxX);
    c.property("anchorMinY", &T::getAnchorMinY, &T::setAnchorMinY);
    c.property("anchorMaxY", &T::getAnchorMaxY, &T::setAnchorMaxY);
    c.property("offsetMinX", &T::getOffsetMinX, &T::setOffsetMinX);
    c.property("offsetMaxX", &T::getOffsetMaxX, &T::setOffsetMaxX);
    c.property("offsetMinY", &T::getOffsetMinY, &T::setOffsetMinY);
    c.property("offsetMaxY", &T::getOffsetMaxY, &T::setOffsetMaxY);
    c.property("anchoredPositionX", &T::getAnchoredPositionX, &T::setAnchoredPositionX);
    c.property("anchoredPositionY", &T::getAnchoredPositionY, &T::setAnchoredPositionY);
    c.property("sizeDeltaX", &T::getSizeDeltaX, &T::setSizeDeltaX);
    c.property("sizeDeltaY", &T::getSizeDeltaY, &T::setSizeDeltaY);
    c.property("pivotX", &T::getPivotX, &T::setPivotX);
    c.property("pivotY", &T::getPivotY, &T::setPivotY);
    c.property("rectW", &T::getRectW);
    c.property("rectH", &T::getRectH);
    c.property("flushBatch", &T::isFlushBatch, &T::setFlushBatch);
    c.property("mask", &T::isMask, &T::setMask);
});

namespace {

/// Draws nothing: it hears from the layout that the rectangle got another size.
class SizeWatcher : public GUISkin {
public:
    explicit SizeWatcher(const Callback<>& resized) : _resized(resized) {}
    Ref<GUISkin> clone() override { return make<SizeWatcher>(_resized); }
    bool render(IGContext&, double, double, double, double, double, double, double, double) override { return false; }

protected:
    void elementPlaced(double width, double height) override {
        if (width == _width && height == _height) return;
        _width = width, _height = height;
        _resized();
    }

private:
    Callback<> _resized;
    double _width = 0, _height = 0;
};

} // namespace

std::vector<const char*> RectTransform::prototypeValues() const {
    return {"enabled",    "pivotX",     "pivotY",     "anchorMaxX", "anchorMaxY", "anchorMinX", "anchorMinY",
            "flushBatch", "offsetMaxX", "offsetMaxY", "offsetMinX", "offsetMinY", "mask"};
}

void RectTransform::Init() {
    _guiElement = make<GUIElement>();
    _guiElement->setName(getUiObject()->getName());
    _guiElement->setMouseEnabled(false);
    // At the parent's lower left corner, of no size.
    _guiElement->setAnchorBottom(1);
    _guiElement->setAnchorTop(1);
    _guiElement->setPivotX(0.5);
    _guiElement->setPivotY(0.5);
    _guiElement->setSkin(make<SizeWatcher>(bind(this, &RectTransform::resized)));
}

void RectTransform::OnDestroy() {
    if (_guiElement) _guiElement->dispose();
    Transform::OnDestroy();
}

void RectTransform::InvalidateEnabledStatus() { _guiElement->setVisible(isEnabledAndActive()); }

void RectTransform::ReceiveMessage(UiObjectMessages message, HostObject* data) {
    auto* child = dynamic_cast<RectTransform*>(data);
    switch (message) {
    case UiObjectMessages::ChildAdded:
        if (child) _guiElement->addChild(child->_guiElement);
        break;
    case UiObjectMessages::ChildRemoved:
        if (child && child->_guiElement->getParent() == _guiElement) _guiElement->removeChild(child->_guiElement);
        break;
    case UiObjectMessages::ComponentAdded:
    case UiObjectMessages::ComponentRemoved:
        _renderable = GetComponent<IRenderable>();
        _layoutElement = GetComponent<LayoutElement>();
        break;
    default: break;
    }
}

void RectTransform::SetGUIElementParent(GUIElement* guiElement) {
    if (!guiElement || !getUiObject()) return;
    if (GUIElement* before = _guiElement->getParent()) before->removeChild(_guiElement);
    guiElement->addChild(_guiElement);
    HostEngineWrapper::AddToUpdateList(getUiObject());
}

void RectTransform::RebuildCanvas() {
    if (GUI* gui = _guiElement->getGui()) gui->invalidate();
}

void RectTransform::resized() {
    for (const Ref<Component>& component : getUiObject()->GetComponents())
        if (auto* renderable = dynamic_cast<IRenderable*>(component.get())) renderable->renderableChanged();
}

// Writing what the element has already costs nothing and tells nobody.

void RectTransform::changed(GCallback0& listeners) {
    listeners.dispatch();
    if (getUiObject()) resized();
}

void RectTransform::TrySetAnchorX(double value) {
    if (value == _guiElement->getAnchorX()) return;
    _guiElement->setAnchorX(value);
    changed(onChangedX);
}

void RectTransform::TrySetAnchorY(double value) {
    if (value == _guiElement->getAnchorY()) return;
    _guiElement->setAnchorY(value);
    changed(onChangedY);
}

void RectTransform::TrySetPreferredWidth(double value) {
    if (value == _guiElement->getPreferredWidth()) return;
    _guiElement->setPreferredWidth(value);
    changed(onChangedWidth);
}

void RectTransform::TrySetPreferredHeight(double value) {
    if (value == _guiElement->getPreferredHeight()) return;
    _guiElement->setPreferredHeight(value);
    changed(onChangedHeight);
}

// Anchors

double RectTransform::getAnchorMinX() const { return _guiElement->getAnchorLeft(); }
double RectTransform::getAnchorMaxX() const { return _guiElement->getAnchorRight(); }
double RectTransform::getAnchorMinY() const { return 1 - _guiElement->getAnchorBottom(); }
double RectTransform::getAnchorMaxY() const { return 1 - _guiElement->getAnchorTop(); }

void RectTransform::setAnchorMinX(double value) {
    if (value != getAnchorMinX()) _guiElement->setAnchorLeft(value);
}

void RectTransform::setAnchorMaxX(double value) {
    if (value != getAnchorMaxX()) _guiElement->setAnchorRight(value);
}

void RectTransform::setAnchorMinY(double value) {
    if (value != getAnchorMinY()) _guiElement->setAnchorBottom(1 - value);
}

void RectTransform::setAnchorMaxY(double value) {
    if (value != getAnchorMaxY()) _guiElement->setAnchorTop(1 - value);
}

void RectTransform::setAnchorAlignment(TextAnchor value) {
    double x = columnOf(value) / 2.0, y = rowOf(value) / 2.0;
    GUIElement& e = *_guiElement;
    if (e.getAnchorLeft() == x && e.getAnchorRight() == x && e.getAnchorTop() == y && e.getAnchorBottom() == y) return;
    e.setAnchorRight(x);
    e.setAnchorLeft(x);
    e.setAnchorBottom(y);
    e.setAnchorTop(y);
}

// Offsets

double RectTransform::getOffsetMinX() const {
    return isPointX() ? _guiElement->getAnchorX() - _guiElement->getPreferredWidth() * _guiElement->getPivotX()
                      : _guiElement->getLeft();
}

double RectTransform::getOffsetMaxX() const {
    return isPointX() ? _guiElement->getAnchorX() + _guiElement->getPreferredWidth() * (1 - _guiElement->getPivotX())
                      : -_guiElement->getRight();
}

double RectTransform::getOffsetMinY() const {
    return isPointY()
               ? -(_guiElement->getAnchorY() + _guiElement->getPreferredHeight() * (1 - _guiElement->getPivotY()))
               : _guiElement->getBottom();
}

double RectTransform::getOffsetMaxY() const {
    return isPointY() ? -(_guiElement->getAnchorY() - _guiElement->getPreferredHeight() * _guiElement->getPivotY())
                      : -_guiElement->getTop();
}

void RectTransform::setOffsetMinX(double value) {
    if (isPointX()) {
        double width = std::abs(getOffsetMaxX() - value);
        TrySetPreferredWidth(width);
        TrySetAnchorX(width * _guiElement->getPivotX() + value);
    } else {
        _guiElement->setLeft(value);
    }
}

void RectTransform::setOffsetMaxX(double value) {
    if (isPointX()) {
        double width = std::abs(value - getOffsetMinX());
        TrySetPreferredWidth(width);
        TrySetAnchorX(value - width * (1 - _guiElement->getPivotX()));
    } else {
        _guiElement->setRight(-value);
    }
}

void RectTransform::setOffsetMinY(double value) {
    if (isPointY()) {
        double height = std::abs(value - getOffsetMaxY());
        TrySetPreferredHeight(height);
        TrySetAnchorY(-(height * (1 - _guiElement->getPivotY()) + value));
    } else {
        _guiElement->setBottom(value);
    }
}

void RectTransform::setOffsetMaxY(double value) {
    if (isPointY()) {
        double height = std::abs(getOffsetMinY() - value);
        TrySetPreferredHeight(height);
        TrySetAnchorY(-(value - height * _guiElement->getPivotY()));
    } else {
        _guiElement->setTop(-value);
    }
}

// Position, size, pivot

double RectTransform::getAnchoredPositionX() const {
    return isPointX() ? _guiElement->getAnchorX() : _guiElement->getLeft() + getRectW() * _guiElement->getPivotX();
}

double RectTransform::getAnchoredPositionY() const {
    return isPointY() ? -_guiElement->getAnchorY() : -(_guiElement->getTop() + getRectH() * _guiElement->getPivotY());
}

void RectTransform::setAnchoredPositionX(double value) {
    if (isPointX()) {
        TrySetAnchorX(value);
    } else {
        double by = value - getAnchoredPositionX(); // moves it without changing its width
        _guiElement->setLeft(_guiElement->getLeft() + by);
        _guiElement->setRight(_guiElement->getRight() - by);
    }
}

void RectTransform::setAnchoredPositionY(double value) {
    if (isPointY()) {
        TrySetAnchorY(-value);
    } else {
        double by = getAnchoredPositionY() - value;
        _guiElement->setTop(_guiElement->getTop() + by);
        _guiElement->setBottom(_guiElement->getBottom() - by);
    }
}

double RectTransform::getSizeDeltaX() const { return _guiElement->getPreferredWidth(); }
double RectTransform::getSizeDeltaY() const { return _guiElement->getPreferredHeight(); }

void RectTransform::setSizeDeltaX(double value) { TrySetPreferredWidth(value); }

void RectTransform::setSizeDeltaY(double value) { TrySetPreferredHeight(value); }

double RectTransform::getPivotX() const { return _guiElement->getPivotX(); }
double RectTransform::getPivotY() const { return 1 - _guiElement->getPivotY(); }

void RectTransform::setPivotX(double value) {
    double before = _guiElement->getPivotX();
    if (value == before) return;
    _guiElement->setPivotX(value);
    _guiElement->setAnchorX(_guiElement->getAnchorX() +
                            _guiElement->getPreferredWidth() * (_guiElement->getPivotX() - before));
}

void RectTransform::setPivotY(double value) {
    double before = _guiElement->getPivotY();
    if (1 - value == before) return;
    _guiElement->setPivotY(1 - value);
    _guiElement->setAnchorY(_guiElement->getAnchorY() +
                            _guiElement->getPreferredHeight() * (_guiElement->getPivotY() - before));
}

double RectTransform::getRectW() const {
    return isPointX() ? _guiElement->getPreferredWidth() : _guiElement->getFinalWidth() / _guiElement->getUnit();
}
double RectTransform::getRectH() const {
    return isPointY() ? _guiElement->getPreferredHeight() : _guiElement->getFinalHeight() / _guiElement->getUnit();
}

double RectTransform::getMinWidth() const {
    bool draws = _renderable && _renderable->isRendering(), laidOut = _layoutElement && _layoutElement->isEnabled();
    if (!draws && !laidOut) return getRectW();
    return std::max(draws ? _renderable->getMinWidth() : -1,
                    laidOut && _layoutElement->minWidth > 0 ? _layoutElement->minWidth : -1);
}

double RectTransform::getMinHeight() const {
    bool draws = _renderable && _renderable->isRendering(), laidOut = _layoutElement && _layoutElement->isEnabled();
    if (!draws && !laidOut) return getRectH();
    return std::max(draws ? _renderable->getMinHeight() : -1,
                    laidOut && _layoutElement->minHeight > 0 ? _layoutElement->minHeight : -1);
}

bool RectTransform::ignoreLayout() const {
    return _layoutElement && _layoutElement->isEnabled() && _layoutElement->ignoreLayout;
}

bool RectTransform::isMask() const { return _guiElement->isUseMask(); }
void RectTransform::setMask(bool value) { _guiElement->setUseMask(value); }
bool RectTransform::isFlushBatch() const { return _guiElement->isFlushBatch(); }
void RectTransform::setFlushBatch(bool value) { _guiElement->setFlushBatch(value); }
