#include "gui/scroll/SlideController2.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/input/GPointer.h"
#include "engine/tween/GTween.h"
#include "gui/scroll/DragController.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr int KEEP_BEFORE = 100; // an item leaves when it is this far before the window
constexpr int BAR_WIDTH = 22, SHORTEST_HANDLE = 17, SHORT_HANDLE = 27;
constexpr int SNAP_SPEED = 5000, SLOW = 100;
constexpr double FADE = 0.4;

} // namespace

SlideController2::SlideController2(GUIElement* parentContainer, int mode, int offset, int slidebarPosition)
    : _parentContainer(parentContainer), _mode(mode) {
    (isVertical() ? _paddingTop : _paddingLeft) = offset;
    for (ListenerList* list :
         std::initializer_list<ListenerList*>{&invalidateCallback, &indexChangedCallback, &snapIndexChangedCallback,
                                              &controllerFinishedCallback, &dragFinishedCallback, &dragStartedCallback})
        addCallback(*list);
    if (slidebarPosition >= 0) initSlider(slidebarPosition);
}

// Measures

double SlideController2::position() const {
    if (!_parentContainer) return 0;
    return isVertical() ? _parentContainer->getAnchorY() : _parentContainer->getAnchorX();
}

void SlideController2::moveTo(double anchor) {
    if (!_parentContainer) return;
    if (isVertical()) _parentContainer->setAnchorY(anchor);
    else _parentContainer->setAnchorX(anchor);
    _fitted.reset();
    invalidate(false);
}

void SlideController2::setViewport(int start, int size) {
    _viewportStart = start;
    _viewportSize = size;
}

void SlideController2::resizeViewport(int size) {
    if (position() != _fitted) {
        _chosen = position();
        _chosenSize = _viewportSize;
    }
    double kept = _align / double(ALIGN_TO_VIEPORT_END); // 0: what is at its start, 1: at its end
    if (int hidden = getContentSize() - _chosenSize; hidden > 0)
        kept = _chosen >= 0 ? 0 : _chosen <= 1 - hidden ? 1 : kept;
    _viewportSize = size;
    moveTo(std::clamp(_chosen + kept * (size - _chosenSize), -double(maxElementAnchor()), 0.0));
    _fitted = position();
}

void SlideController2::setElementsSizes(const std::vector<int>& sizes) {
    _elementsSizes = sizes;
    _hasSizes = true;
}

void SlideController2::removeElement(const GUIElement* element) {
    int size = roundHalfUp(isVertical() ? element->getPreferredHeight() : element->getPreferredWidth());
    auto found = std::find(_elementsSizes.begin(), _elementsSizes.end(), size);
    if (found != _elementsSizes.end()) _elementsSizes.erase(found);
}

void SlideController2::clear() {
    if (_parentContainer) {
        if (isVertical()) _parentContainer->setAnchorY(0);
        else _parentContainer->setAnchorX(0);
    }
    _fitted.reset();
    _startIndex = _endIndex = 0;
    setElementsSizes({});
}

void SlideController2::removeItems() {
    clear();
    while (_parentContainer && _parentContainer->getChildCount())
        _parentContainer->removeChild(_parentContainer->getChildAt(0));
}

int SlideController2::getElementSize(int index) const {
    if (index < 0 || index >= int(_elementsSizes.size())) return 0;
    return _elementsSizes[index] + (index + 1 < int(_elementsSizes.size()) ? _spacing : 0);
}

int SlideController2::getSizeForIndex(int index) const {
    int sum = 0;
    for (int i = 0; i < std::min(index, int(_elementsSizes.size())); ++i) sum += getElementSize(i);
    return sum;
}

int SlideController2::getMaxElementsSize() const { return getSizeForIndex(int(_elementsSizes.size())); }

int SlideController2::getContentSize() const {
    if (_hasSizes) return getMaxElementsSize() + getStartPadding() + _viewportStart + getEndPadding();
    if (!_parentContainer) return 0;
    return roundHalfUp(isVertical() ? _parentContainer->getPreferredHeight() : _parentContainer->getPreferredWidth());
}

int SlideController2::maxElementAnchor() const { return std::max(0, getContentSize() - _viewportSize); }

int SlideController2::getCurrentIndex() const {
    double offset = -truncToInt(position());
    int end = 0;
    for (int i = 0; i < int(_elementsSizes.size()); ++i) {
        end += getElementSize(i);
        if (offset < end - 0.75 * _elementsSizes[i]) return i;
    }
    return 0;
}

// What is in view

void SlideController2::invalidate(bool dragging) {
    if (isDisposed() || !_hasSizes) return;
    int p = truncToInt(position()), last = int(_elementsSizes.size()) - 1;
    if (dragging && _viewportStart < p) return;
    int oldStart = _startIndex, oldEnd = _endIndex;
    _floatIndex = 0;

    int start = 0;
    for (; start < last && p + _elementsSizes[start] + getStartPadding() + KEEP_BEFORE < _viewportStart; ++start)
        p += _elementsSizes[start] + _spacing;
    int end = start, edge = p;
    for (; end < last && edge + _elementsSizes[end] < _viewportSize; ++end) edge += _elementsSizes[end] + _spacing;
    _startIndex = start;
    _endIndex = end;

    if (snapEnabled && last >= 0) {
        // 0: the next one begins right here
        int size = _elementsSizes[start], left = std::max(0, p + size - _viewportStart);
        _floatIndex = size > 0 ? start + 1 - double(left) / size : start;
        if (_floatIndex != _prevFloatIndex) {
            indexChangedCallback.dispatch(_floatIndex);
            OnFloatIndexChanged(_floatIndex);
        }
    }
    for (int i = oldStart; i < std::min(start, oldEnd + 1); ++i) invalidateCallback.dispatch(i, true, 0);
    for (int i = oldEnd; i > std::max(end, oldStart - 1); --i) invalidateCallback.dispatch(i, true, 0);
    if (start != oldStart || end != oldEnd || !dragging) {
        int anchor = getStartPadding() + getSizeForIndex(start);
        for (int i = start; i <= end && !isDisposed(); anchor += getElementSize(i++))
            invalidateCallback.dispatch(i, false, anchor);
    }
    invalidateSlider();
}

void SlideController2::OnFloatIndexChanged(double index) {
    int before = _snapIndex, whole = truncToInt(index);
    double part = index - whole;
    // A tenth of an item in the direction of movement is enough to choose the next one there.
    if (index > _prevFloatIndex) _snapIndex = part >= 0.1 ? whole + 1 : whole;
    else if (index < _prevFloatIndex) _snapIndex = part > 0.9 ? whole + 1 : whole;
    _snapIndex = std::min(_snapIndex, int(_elementsSizes.size()) - 1);
    _prevFloatIndex = index;
    if (_snapIndex != before) snapIndexChangedCallback.dispatch(_snapIndex);
}

void SlideController2::showSliderAndInvalidate() {
    setVisibleSlider(true);
    invalidate();
}

// Drags

void SlideController2::setClampedMovement(bool value) {
    _clampedMovement = value;
    if (_dragController) _dragController->clampedMovement = value;
}

void SlideController2::setInertia(bool value) {
    _inertia = value;
    if (_dragController) _dragController->inertia = value;
}

DragController* SlideController2::onMouseDown_handler(int wrapperMin, int wrapperMax, double zoom, int inputContext,
                                                      int maxDistanceFromStart) {
    if (!_parentContainer) return nullptr;
    if (_isAutoScrolling) {
        if (!snapEnabled && !stopAutoScrollOnDrag) return nullptr;
        stopAutoScroll();
    }
    if (_dragController && _dragController->isOverAnchor()) {
        GPointer::catchGlide(_dragController->getStep()); // it goes on, but its buttons aren't meant
        return nullptr;
    }
    Ref<DragController> drag = DragController::initializeDrag(
        _parentContainer, -_viewportStart - 10, getContentSize(), wrapperMin, wrapperMax, zoom, inputContext,
        isVertical() ? DragController::DRAG_VERTICAL : DragController::DRAG_HORIZONTAL, maxDistanceFromStart);
    _dragController = drag;
    _dragging = true;
    dragStartedCallback.dispatch();
    drag->onDragging.add(bind(this, &SlideController2::showSliderAndInvalidate));
    drag->onUpdating.add(bind(this, &SlideController2::afterDragUpdate));
    drag->onUpdateFinished.add(bind(this, &SlideController2::dragControlleronUpdateFinished));
    drag->onDragFinished.add(bind(this, &SlideController2::dragFinished));
    drag->clampedMovement = _clampedMovement;
    drag->inertia = _inertia;
    return drag;
}

void SlideController2::dragFinished() {
    _dragging = false;
    dragFinishedCallback.dispatch();
    if (snapEnabled && snapImmediatlyAfterDrag) scrollToIndex(_snapIndex, {}, ALIGN_TO_VIEPORT_START, SNAP_SPEED);
}

void SlideController2::afterDragUpdate() {
    showSliderAndInvalidate();
    if (!snapEnabled || snapImmediatlyAfterDrag || !_dragController) return;
    double velocity = std::abs(_dragController->getVelocity());
    if (velocity <= SLOW) scrollToIndex(_snapIndex, {}, ALIGN_TO_VIEPORT_START, truncToInt(2 * velocity));
}

void SlideController2::dragControlleronUpdateFinished() {
    _dragging = false;
    setVisibleSlider(false);
    if (snapEnabled) scrollToIndex(_snapIndex, {}, ALIGN_TO_VIEPORT_START, SNAP_SPEED);
    else controllerFinishedCallback.dispatch();
}

void SlideController2::stopMovement() {
    Ref<DragController> drag = _dragController.get();
    _dragController = nullptr;
    if (drag) drag->disposeWithoutDispatch();
}

// Going somewhere

double SlideController2::alignedAnchor(int index, int align) const {
    double anchor = getAnchorOnIndex(index);
    int size = index >= 0 && index < int(_elementsSizes.size()) ? _elementsSizes[index] : 0;
    if (align == ALIGN_TO_VIEPORT_END) anchor += size - _viewportSize;
    if (align == ALIGN_TO_VIEPORT_CENTER) anchor -= std::floor(_viewportSize / 2.0 - size / 2.0);
    return anchor;
}

void SlideController2::scrollToIndex(int index, const Callback<>& onComplete, int align, int speed) {
    index = std::max(0, index);
    if (_isAutoScrolling || index >= int(_elementsSizes.size())) return;
    double anchor = alignedAnchor(index, align);
    if (align == ALIGN_TO_VIEPORT_START) anchor -= getStartPadding();
    anchor = std::clamp(anchor, 0.0, double(maxElementAnchor()));
    int size = _elementsSizes[index];
    if (speed <= 0) speed = SNAP_SPEED; // a list that hardly moves any more
    bool there = position() == -anchor || size == 0;
    scrollToAnchor(-anchor, onComplete, there ? 0 : double(size + _spacing) / speed);
}

void SlideController2::scrollToEnd(const Callback<>& onComplete, double seconds) {
    scrollToAnchor(-maxElementAnchor(), onComplete, seconds);
}

void SlideController2::scrollToAnchor(double elementAnchor, const Callback<>& onComplete, double seconds) {
    if (!_parentContainer) return;
    stopMovement();
    _autoscrollTween.stop();
    _isAutoScrolling = _wasAutoScroll = true;
    _autoscrollTween = GTween::create(_parentContainer, seconds)
                           ->to(isVertical() ? "anchorY" : "anchorX", elementAnchor, GQuart::easeOut)
                           ->onUpdate(bind(this, [this] { invalidate(); }))
                           ->onComplete(bind(this, [this, onComplete] { onScrollingCompleted(onComplete); }));
}

void SlideController2::onScrollingCompleted(const Callback<>& onComplete) {
    _isAutoScrolling = false;
    _autoscrollTween = nullptr;
    autoscrollFinishedCallback.dispatch();
    controllerFinishedCallback.dispatch();
    onComplete();
}

void SlideController2::stopAutoScroll() {
    _autoscrollTween.stop();
    if (!std::exchange(_isAutoScrolling, false)) return;
    autoscrollFinishedCallback.dispatch();
}

void SlideController2::setToStart() { moveTo(0); }
void SlideController2::setToEnd() { moveTo(-maxElementAnchor()); }
void SlideController2::setToIndex(int index, int align) {
    _align = align;
    moveTo(-std::clamp(alignedAnchor(index, align), 0.0, double(maxElementAnchor())));
}

// The scroll bar

void SlideController2::initSlider(int position) {
    if (!_parentContainer || !_parentContainer->getParent()) return;
    Ref<GUIElement> track = make<GUIElement>(GUISkinManager::getSkin("black"));
    Ref<GUIElement> handle =
        make<GUIElement>(GUISkinManager::getSkin(isVertical() ? "slider_bar_vertical" : "slider_bar"));
    track->setAlpha(0);
    track->addChild(handle);
    if (isVertical()) {
        track->setAnchorBottom(1);
        track->setPivotAlign(GUIAlignType::TOP_RIGHT);
        track->setPreferredWidth(BAR_WIDTH);
        track->setAnchorX(position);
        handle->setPreferredWidth(BAR_WIDTH);
    } else {
        track->setAnchorRight(1);
        track->setPivotAlign(GUIAlignType::BOTTOM_LEFT);
        track->setPreferredHeight(BAR_WIDTH);
        track->setAnchorY(position);
        handle->setPreferredHeight(BAR_WIDTH);
    }
    _parentContainer->getParent()->addChild(track);
    _slider = track;
    _sliderHandle = handle;
}

void SlideController2::setSliderElement(GUIElement* track, GUIElement* handle) {
    _slider = track;
    _sliderHandle = handle;
}

void SlideController2::setAutoHideScrollBar(bool value) {
    _autoHideScrollBar = value;
    _isSliderVisible = !value;
    if (_slider) _slider->setAlpha(value ? 0 : 1);
}

void SlideController2::invalidateSlider() {
    if (!_slider || !_sliderHandle) return;
    double content = getMaxElementsSize(), window = _viewportSize;
    double share = content > 0 ? window / content : 1;
    if (window > 0 && window * share < SHORTEST_HANDLE) share = SHORT_HANDLE / window;
    double start = content > 0 ? std::max(0.0, std::min(1 - share, -position() / content)) : 0,
           end = std::min(start + share, 1.0);
    if (isVertical()) {
        _sliderHandle->setAnchorTop(start);
        _sliderHandle->setAnchorBottom(end);
    } else {
        _sliderHandle->setAnchorLeft(start);
        _sliderHandle->setAnchorRight(end);
    }
    _isSliderNeeded = start > 0 || end < 1;
    if (!_isSliderNeeded) {
        _slider->setAlpha(0);
        _isSliderVisible = false;
    } else if (_dontHideSliderIfIsNeeded) {
        _slider->setAlpha(1);
        _isSliderVisible = true;
    }
}

void SlideController2::setVisibleSlider(bool visible) {
    if (!_slider || visible == _isSliderVisible) return;
    if (visible ? !_isSliderNeeded : !_autoHideScrollBar || (_isSliderNeeded && _dontHideSliderIfIsNeeded)) return;
    _tween.stop();
    _isSliderVisible = visible;
    _tween = GTween::create(_slider, FADE)->to("alpha", visible ? 1 : 0, visible ? GQuad::easeOut : GQuad::easeIn);
}

void SlideController2::dispose_protected() {
    if (_slider) _slider->dispose();
    _tween.stop();
    _autoscrollTween.stop();
    AbstractGameObject::dispose_protected();
}
