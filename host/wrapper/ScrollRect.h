#pragma once
#include "gui/scroll/PressedLayer.h"
#include "host/wrapper/Component.h"

/// Lets the player drag one rectangle behind a window, in both directions; it moves on after the release and springs
/// back from beyond its bounds. Lists use `ScrollView`.
class ScrollRect : public UIBehaviour {
public:
    static constexpr int MovementType_Unrestricted = 0, MovementType_Elastic = 1, MovementType_Clamped = 2;
    WeakRef<RectTransform> content, viewport; // the content lies in the viewport
    bool horizontal = true, vertical = true;
    int movementType = MovementType_Elastic;
    bool inertia = true;
    double decelerationRate = 0.135; // the part of the speed left after a second
    double elasticity = 0.1; // seconds
    double scrollSensitivity = 1; // templates carry it

    void stopMovement();
    std::vector<const char*> prototypeValues() const override;

protected:
    void Start() override;

private:
    /// One direction. The bounds are the content's least and greatest allowed place.
    struct Axis {
        double position = 0, least = 0, greatest = 0, velocity = 0, window = 0;
        double start = 0; // where content lies that is smaller than its window: left, and at the top
        double offset(double at) const; // how far it has to go back
    };
    void read();
    void write(double x, double y);
    void onMouseDown(const GMouseInput& input);
    void onCanvasMouseEvent(const GMouseInput& input);
    void drag(const GPoint& to);
    void afterDragUpdate();

    Axis _x, _y;
    GPoint _pressed, _last; // on the screen; in units of the layer
    GPoint _placed; // where it left its content
    PressedLayer _layer;
    bool _isDragging = false;
};
