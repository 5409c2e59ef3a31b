#include "gui/scroll/SlideController.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "gui/scroll/DragController.h"
#include <algorithm>
#include <cstdlib>

SlideController::SlideController(GUIElement* parentContainer, std::vector<GUIElement*> scrollingElements,
                                 const FillCard& invalidateCallback, int cardSize, int dataLength, int mode, int offset,
                                 int max_offset, const Callback<bool>& scrollChanged,
                                 const Callback<int, int>& indexesChanged)
    : _parentContainer(parentContainer), _scrollingElements(scrollingElements.begin(), scrollingElements.end()),
      _invalidateCallback(invalidateCallback), _scrollChangedCallback(scrollChanged),
      _indexesChangedCallback(indexesChanged), _cardSize(std::max(1, cardSize)), _dataLength(dataLength), _mode(mode),
      _offset(offset), _max_offset(max_offset) {}

void SlideController::invalidate(bool dragging) {
    if (!_parentContainer) return;
    int position = truncToInt(_mode == MODE_VERTICAL ? _parentContainer->getAnchorY() : _parentContainer->getAnchorX());
    if (dragging && position > 0) return; // pulled beyond the start
    bool hasAll = _dataLength <= int(_scrollingElements.size()); // each has a card of its own
    int index = hasAll ? 0 : std::abs(position) / _cardSize;
    if (dragging && (index == _scrollIndex || hasAll)) return;
    _scrollIndex = index;

    _scrollChangedCallback(false);
    int first = -1, last = -1;
    const std::vector<WeakRef<GUIElement>> elements = _scrollingElements;
    for (size_t i = 0; i < elements.size(); ++i) {
        int data = index++;
        const WeakRef<GUIElement>& element = elements[size_t(data) % elements.size()]; // who keeps his card can tap it
        if (!element) continue;
        element->setVisible(data < _dataLength);
        if (data >= _dataLength) continue;
        _invalidateCallback(data, element);
        if (_mode == MODE_VERTICAL) element->setAnchorY(_offset + data * _cardSize);
        else element->setAnchorX(_offset + data * _cardSize);
        if (first < 0) first = data;
        last = data;
    }
    _indexesChangedCallback(first, last);
}

void SlideController::setPlace(double anchor, int viewportSize) {
    if (!_parentContainer) return;
    double place = DragController::keepInside(anchor, 0, getLength(), viewportSize);
    if (_mode == MODE_VERTICAL) _parentContainer->setAnchorY(place);
    else _parentContainer->setAnchorX(place);
    invalidate(false);
}

void SlideController::setStartIndex(double index, const Callback<>& onComplete, int viewportSize, bool immediatly) {
    index = std::max(0.0, index);
    if (!_parentContainer || index >= _dataLength) return;
    int target = truncToInt(-index * _cardSize), end = viewportSize - _dataLength * _cardSize;
    if (viewportSize) target = std::min(0, std::max(target + (viewportSize - _cardSize) / 2, end));

    const char* axis = _mode == MODE_VERTICAL ? "anchorY" : "anchorX";
    double position = _mode == MODE_VERTICAL ? _parentContainer->getAnchorY() : _parentContainer->getAnchorX();
    _move.stop();
    _isAutoScrolling = _wasAutoScroll = true;
    if (immediatly) {
        if (_mode == MODE_VERTICAL) _parentContainer->setAnchorY(target);
        else _parentContainer->setAnchorX(target);
        invalidate();
        return onScrollingCompleted(onComplete);
    }
    _move = GTween::create(_parentContainer, position == target ? 0 : _cardSize / 500.0)
                ->to(axis, target, GQuart::easeOut)
                ->onUpdate(bind(this, [this] { invalidate(); }))
                ->onComplete(bind(this, [this, onComplete] { onScrollingCompleted(onComplete); }));
}

void SlideController::onScrollingCompleted(const Callback<>& onComplete) {
    _isAutoScrolling = false;
    onComplete();
}

DragController* SlideController::onMouseDown_handler(int wrapperMin, int wrapperMax, double zoom, int inputContext,
                                                     int maxDistanceFromStart) {
    if (!_parentContainer) return nullptr;
    _move.stop(); // his finger decides
    _isAutoScrolling = false;
    Ref<DragController> drag = DragController::initializeDrag(
        _parentContainer, -10, getLength(), wrapperMin, wrapperMax, zoom, inputContext,
        _mode == MODE_VERTICAL ? DragController::DRAG_VERTICAL : DragController::DRAG_HORIZONTAL, maxDistanceFromStart);
    drag->onDragging.add(bind(this, [this] { invalidate(); }));
    drag->onUpdating.add(bind(this, [this] { invalidate(); }));
    drag->onDragFinished.add(bind(this, [this] { _scrollChangedCallback(true); }));
    return drag;
}

void SlideController::dispose_protected() {
    _move.stop();
    _scrollingElements.clear();
    _parentContainer = nullptr;
    _invalidateCallback = {};
    AbstractGameObject::dispose_protected();
}
