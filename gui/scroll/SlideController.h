#pragma once
#include "client/AbstractGameObject.h"
#include "engine/tween/RunningTween.h"
#include <vector>

class DragController;
class GUIElement;

/// Scrolls a row of cards of one size with just enough elements to fill the window: each takes the place and the data of
/// the card that comes into view. The owner puts the elements into the container, calls `invalidate(false)` to fill
/// them, and calls it again when the data changed.
class SlideController : public AbstractGameObject {
public:
    static constexpr int MODE_HORIZONTAL = 0, MODE_VERTICAL = 1;
    using FillCard = Callback<int, GUIElement*>; // the number of its data

    /// The first card lies at `offset`. A drag may go `max_offset` cards beyond the last one. `scrollChanged` hears false
    /// when cards change their data and true when a drag ends; `indexesChanged` the first and last data in view, or -1.
    SlideController(GUIElement* parentContainer, std::vector<GUIElement*> scrollingElements,
                    const FillCard& invalidateCallback, int cardSize, int dataLength, int mode = MODE_HORIZONTAL,
                    int offset = 0, int max_offset = 0, const Callback<bool>& scrollChanged = {},
                    const Callback<int, int>& indexesChanged = {});

    void setDataLength(int value) { _dataLength = value; }
    void invalidate(bool dragging = true);
    /// Puts the row there, or to its end in a window of that size.
    void setPlace(double anchor, int viewportSize);
    /// Moves to a card, to the middle of the window if that has a size. Half a card further is `index` + 0.5.
    void setStartIndex(double index, const Callback<>& onComplete = {}, int viewportSize = 0, bool immediatly = false);
    /// A press on the window begins a drag: its place and length, the camera's zoom and the press on the screen.
    DragController* onMouseDown_handler(int wrapperMin, int wrapperMax, double zoom, int inputContext,
                                        int maxDistanceFromStart = 500);

    bool isAutoScrolling() const { return _isAutoScrolling; }
    bool wasAutoScroll() const { return _wasAutoScroll; }
    const std::vector<WeakRef<GUIElement>>& getScrollingElements() const { return _scrollingElements; }

protected:
    void dispose_protected() override;

private:
    int getLength() const { return _offset + _cardSize * (_dataLength + _max_offset); }
    void onScrollingCompleted(const Callback<>& onComplete);
    WeakRef<GUIElement> _parentContainer;
    std::vector<WeakRef<GUIElement>> _scrollingElements;
    FillCard _invalidateCallback;
    Callback<bool> _scrollChangedCallback;
    Callback<int, int> _indexesChangedCallback;
    int _cardSize, _dataLength, _mode, _offset, _max_offset, _scrollIndex = 0;
    bool _isAutoScrolling = false, _wasAutoScroll = false;
    RunningTween _move;
};
