#pragma once
#include "base/Object.h"
#include "engine/GCallback.h"

class GMouseInput;
class GUIElement;

/// Lets a list follow the finger along one axis, from a press until it has come to rest; then it ends itself.
class DragController : public Object {
public:
    static constexpr int DRAG_VERTICAL = 0, DRAG_HORIZONTAL = 1;

    /// Starts at a press. One that still moves the same element ends before. `min` and `max` are the list's extent,
    /// `wrapperMax` the length of the window on it, `dragStart` the press on the screen.
    static Ref<DragController> initializeDrag(GUIElement* element, int min, int max, int wrapperMin, int wrapperMax,
                                              double zoom, int dragStart, int type = DRAG_HORIZONTAL,
                                              int maxDistanceFromStart = 500);
    /// Where a list belongs that has got shorter, or a window of another size: no farther than a finger could pull it. It
    /// begins at `start`; `length` and `room` are where it would end at 0, and where its window does.
    static double keepInside(double anchor, double start, double length, double room);
    static bool isActive(); // any list is pressed or moves
    /// Plays the sound of a quick swipe; the game sets it.
    static Callback<> quickSwipeSound;

    bool clampedMovement = false; // stops at the ends instead of stretching
    bool inertia = true; // moves on after the release
    GCallback0 onDragging, onDragFinished, onUpdating, onUpdateFinished;

    void setSoundEnabled(bool value) { _sounds = value; }
    void stopMovement();
    double getVelocity() const { return _type == DRAG_HORIZONTAL ? _velocityX : _velocityY; } // a second
    double getStep() const; // of a list that glides, in pixels of the screen a frame
    bool isOverAnchor() const { return _isOver; } // is it springing back from beyond an end?
    bool isOver(double anchor) const { return anchor < endBound() || anchor > startBound(); }
    double getMax() const { return _viewportMax - endBound(); }
    void disposeWithoutDispatch(); // nobody hears of its end

protected:
    void onDispose() override;

private:
    DragController(GUIElement* element, double min, double max, double viewportMax, double zoom, double start, int type,
                   double maxDistance);
    template<class T, class... A> friend Ref<T> make(A&&...);
    double startBound() const { return -_listMin; }
    double endBound() const;
    double anchor() const;
    void setAnchor(double value);
    void dragMouse_handler(const GMouseInput& input);
    void move(const GMouseInput& input);
    void release();
    void afterDrag_handler();

    WeakRef<GUIElement> _element;
    int _type;
    double _listMin, _listMax, _viewportMax, _zoom, _om, _maxDistanceFromStart;
    double _dragMove = 0, _mouseSpeed = 0, _velocityX = 0, _velocityY = 0;
    double _placed = 0; // where it left the list
    bool _dragging = false, _isOver = false, _sounds = false;
};
