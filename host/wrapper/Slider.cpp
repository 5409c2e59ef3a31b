#include "host/wrapper/Slider.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/context/IGContext.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "host/wrapper/RectTransform.h"
#include <algorithm>

static const Register<Slider, UIBehaviour> registered("Slider", [](auto& c) {
    c.property("minValue", &Slider::getMinValue, &Slider::setMinValue);
    c.property("maxValue", &Slider::getMaxValue, &Slider::setMaxValue);
    c.property("wholeNumbers", &Slider::isWholeNumbers, &Slider::setWholeNumbers);
    c.property("value", &Slider::getValue, &Slider::setValue);
    c.property("fillRect", &Slider::getFillRect, &Slider::setFillRect);
    c.property("handleRect", &Slider::getHandleRect, &Slider::setHandleRect);
});

namespace {

RectTransform* above(const RectTransform* rectangle) {
    return rectangle ? dynamic_cast<RectTransform*>(rectangle->getParent()) : nullptr;
}

} // namespace

std::vector<const char*> Slider::prototypeValues() const {
    return {"enabled", "minValue", "maxValue", "wholeNumbers", "value", "handleRect", "fillRect"};
}

void Slider::Start() {
    if (IGContext* context = Engine::instance().getContext())
        context->onMouseInput.add(bind(this, &Slider::onMouseEvent));
    if (_handleRect) {
        GUIElement& handle = *_handleRect->GetGUIElement();
        handle.setMouseEnabled(true);
        handle.onMouseDown().add(bind(this, &Slider::onHandleDown));
    }
    if (RectTransform* track = above(_fillRect)) {
        GUIElement& element = *track->GetGUIElement();
        element.setMouseEnabled(true);
        element.setMouseChildren(true);
        element.onMouseDown().add(bind(this, &Slider::onTrackDown));
    }
}

void Slider::onHandleDown(const GMouseInput& input) {
    if (!isEnabledAndActive()) return;
    _layer = PressedLayer(input);
    _isHandleDown = true;
}

void Slider::onTrackDown(const GMouseInput& input) {
    if (isEnabledAndActive() && !_isHandleDown) moveTo(above(_fillRect), input.worldX);
}

void Slider::onMouseEvent(const GMouseInput& input) {
    if (input.type == GMouseInput::UP || !isEnabledAndActive()) _isHandleDown = false;
    else if (_isHandleDown && input.type == GMouseInput::MOVE) moveTo(above(_handleRect), _layer.toWorld(input).x);
}

void Slider::moveTo(const RectTransform* track, double worldX) {
    if (!track) return;
    double left = track->GetGUIElement()->getWorldLeft(), width = track->GetGUIElement()->getWorldRight() - left;
    if (width > 0) setValue(_minValue + (_maxValue - _minValue) * std::clamp((worldX - left) / width, 0.0, 1.0));
}

void Slider::ClampValue() {
    if (_wholeNumbers)
        for (double* number : {&_minValue, &_maxValue, &_value}) *number = roundHalfUp(*number);
    _value = std::min(std::max(_value, _minValue), _maxValue);
}

void Slider::setValue(double value) {
    double before = _value;
    if (value == before) return;
    _value = value;
    ClampValue();
    SetDirty();
    if (_value != before) onValueChanged.dispatch(_value);
}

void Slider::Invalidate() {
    UIBehaviour::Invalidate();
    ClampValue();
    double part = _maxValue > _minValue ? (_value - _minValue) / (_maxValue - _minValue) : 0;
    if (_fillRect) {
        _fillRect->setAnchorMinX(0);
        _fillRect->setAnchorMaxX(part);
        // A track that is set in from its own parent's edge is filled from that edge on.
        const RectTransform* track = above(_fillRect);
        if (track && track->getAnchorMinX() != track->getAnchorMaxX())
            _fillRect->setOffsetMinX(-track->getOffsetMinX());
        _fillRect->setAnchorMinY(0);
        _fillRect->setAnchorMaxY(1);
    }
    if (_handleRect) {
        _handleRect->setAnchorMinX(part);
        _handleRect->setAnchorMaxX(part);
        _handleRect->setAnchorMinY(0);
        _handleRect->setAnchorMaxY(1);
    }
}
