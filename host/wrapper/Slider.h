#pragma once
#include "engine/GCallback.h"
#include "gui/scroll/PressedLayer.h"
#include "host/wrapper/Component.h"

/// A value between two limits, with a fill that grows from the left and a handle. The player drags the handle or
/// presses the track, which is the fill's parent.
class Slider : public UIBehaviour {
public:
    GCallback1<double> onValueChanged;
    double getValue() const { return _value; }
    void setValue(double value);
    double getMinValue() const { return _minValue; }
    double getMaxValue() const { return _maxValue; }
    void setMinValue(double value) { set(_minValue, value); }
    void setMaxValue(double value) { set(_maxValue, value); }
    bool isWholeNumbers() const { return _wholeNumbers; }
    void setWholeNumbers(bool value) { set(_wholeNumbers, value); }
    RectTransform* getFillRect() const { return _fillRect; }
    RectTransform* getHandleRect() const { return _handleRect; }
    void setFillRect(RectTransform* value) { set(_fillRect, WeakRef<RectTransform>(value)); }
    void setHandleRect(RectTransform* value) { set(_handleRect, WeakRef<RectTransform>(value)); }

    void Invalidate() override;
    std::vector<const char*> prototypeValues() const override;

protected:
    void Start() override;

private:
    template<class T> void set(T& field, T value) {
        field = value;
        SetDirty();
    }
    void ClampValue();
    void onTrackDown(const GMouseInput& input);
    void onHandleDown(const GMouseInput& input);
    void onMouseEvent(const GMouseInput& input);
    void moveTo(const RectTransform* track, double worldX);

    WeakRef<RectTransform> _fillRect, _handleRect;
    double _minValue = 0, _maxValue = 0, _value = 0;
    bool _wholeNumbers = false, _isHandleDown = false;
    PressedLayer _layer;
};
