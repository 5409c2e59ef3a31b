#pragma once
#include "client/AbstractGameObject.h"
#include "client/signals/BaseSignal.h"
#include "client/signals/EventSignal.h"
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"
#include <optional>
#include <vector>

class DragController;
class GUIElement;

/// Scrolls a list of items of different sizes behind a window, along one axis. It knows only the sizes: it moves the
/// element that holds the items and tells which of them come into view, where they belong, and which leave. So a list
/// of thousands needs no more items than fit into the window.
class SlideController2 : public AbstractGameObject {
public:
    static constexpr int MODE_HORIZONTAL = 0, MODE_VERTICAL = 1;
    static constexpr int ALIGN_TO_VIEPORT_START = 0, ALIGN_TO_VIEPORT_CENTER = 1, ALIGN_TO_VIEPORT_END = 2;

    /// `offset` is the padding at the start. With a `slidebarPosition` of 0 or more it makes a scroll bar of its own.
    SlideController2(GUIElement* parentContainer, int mode, int offset, int slidebarPosition = -1);

    // The window and the items
    void setViewport(int start, int size);
    /// The window of a list that is shown: back at its old size it shows what it did then.
    void resizeViewport(int size);
    void setElementsSizes(const std::vector<int>& sizes);
    const std::vector<int>& getElementsSizes() const { return _elementsSizes; }
    void removeElement(const GUIElement* element); // the first size that is this element's
    void clear();
    void removeItems(); // from their holder too
    void setPaddingTop(int value) { _paddingTop = value; }
    void setPaddingBottom(int value) { _paddingBottom = value; }
    void setPaddingLeft(int value) { _paddingLeft = value; }
    void setPaddingRight(int value) { _paddingRight = value; }
    void setSpacing(int value) { _spacing = value; }
    int getStartPadding() const { return isVertical() ? _paddingTop : _paddingLeft; }
    int getEndPadding() const { return isVertical() ? _paddingBottom : _paddingRight; }

    // How it moves
    void setClampedMovement(bool value); // stops at the ends instead of stretching
    void setInertia(bool value);
    bool snapEnabled = false; // comes to rest on an item
    bool snapImmediatlyAfterDrag = false; // at the release instead of when it has slowed down
    bool stopAutoScrollOnDrag = false; // a press takes over from a running scroll

    // What it tells
    event::Signal3<int, bool, int> invalidateCallback; // item, hide it, else: its place in the holder
    GCallback1<double> indexChangedCallback; // where the window begins, in items; only while it snaps
    GCallback1<int> snapIndexChangedCallback;
    Signal0 controllerFinishedCallback, dragFinishedCallback, dragStartedCallback, autoscrollFinishedCallback;

    /// Works out what is in view. With `dragging` off all visible items are placed anew, even when none came or went.
    void invalidate(bool dragging = true);
    void showSliderAndInvalidate();
    /// A press on the window begins a drag: its place and length, the camera's zoom and the press on the screen.
    DragController* onMouseDown_handler(int wrapperMin, int wrapperMax, double zoom, int inputContext,
                                        int maxDistanceFromStart = 500);

    // Going somewhere: with a speed in pixels a second, in seconds, or at once
    void scrollToIndex(int index, const Callback<>& onComplete = {}, int align = 0, int speed = 500);
    void scrollToEnd(const Callback<>& onComplete = {}, double seconds = 1);
    void scrollToAnchor(double elementAnchor, const Callback<>& onComplete, double seconds);
    void setToStart();
    void setToEnd();
    void setToIndex(int index, int align = 0);
    void stopAutoScroll();
    void stopMovement();
    bool isAutoScrolling() const { return _isAutoScrolling; }
    bool getWasAutoScroll() const { return _wasAutoScroll; }

    // Measures
    int getCurrentIndex() const;
    int getElementSize(int index) const; // with the gap behind it
    int getSizeForIndex(int index) const; // of all items before it
    int getAnchorOnIndex(int index) const { return getSizeForIndex(index); }
    int getMaxElementsSize() const;
    int getContentSize() const;
    int maxElementAnchor() const;

    // The scroll bar
    void setSliderElement(GUIElement* track, GUIElement* handle);
    void setAutoHideScrollBar(bool value); // it shows only while the list moves
    void setDontHideSliderIfIsNeeded(bool value) { _dontHideSliderIfIsNeeded = value; }
    bool isSliderNeeded() const { return _isSliderNeeded; }
    void setVisibleSlider(bool visible);

protected:
    void dispose_protected() override;

private:
    bool isVertical() const { return _mode == MODE_VERTICAL; }
    double position() const;
    void moveTo(double anchor);
    double alignedAnchor(int index, int align) const;
    void initSlider(int position);
    void invalidateSlider();
    void OnFloatIndexChanged(double index);
    void afterDragUpdate();
    void dragFinished();
    void dragControlleronUpdateFinished();
    void onScrollingCompleted(const Callback<>& onComplete);

    WeakRef<GUIElement> _parentContainer, _slider, _sliderHandle;
    int _mode, _startIndex = 0, _endIndex = 0, _snapIndex = 0, _spacing = 0;
    int _paddingTop = 0, _paddingBottom = 0, _paddingLeft = 0, _paddingRight = 0, _viewportStart = 0, _viewportSize = 0;
    double _floatIndex = 0, _prevFloatIndex = 0;
    double _chosen = 0; // where it was put, in a window of `_chosenSize`,
    std::optional<double> _fitted; // and where a window of another size has moved it since
    int _chosenSize = 0, _align = ALIGN_TO_VIEPORT_START; // it keeps that part of the window
    std::vector<int> _elementsSizes;
    bool _hasSizes = false, _clampedMovement = false, _inertia = true;
    bool _isSliderVisible = false, _isSliderNeeded = true, _dontHideSliderIfIsNeeded = false, _autoHideScrollBar = true;
    bool _dragging = false, _isAutoScrolling = false, _wasAutoScroll = false;
    RunningTween _autoscrollTween, _tween;
    WeakRef<DragController> _dragController;
};
