#include "host/wrapper/ScrollView.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include "host/wrapper/LayoutGroup.h"
#include <cmath>
#include <numeric>

static const Register<ScrollBar, Component> bar("ScrollBar", [](auto& c) {
    c.property("Handle", &ScrollBar::Handle);
    c.property("AutoHide", &ScrollBar::AutoHide);
});
static const Register<ScrollView, UIBehaviour> registered("ScrollView", [](auto& c) {
    c.template members<&ScrollView::controller, &ScrollView::horizontal, &ScrollView::vertical, &ScrollView::content,
                       &ScrollView::viewport>();
    c.property("clampedMovement", &ScrollView::isClampedMovement, &ScrollView::setClampedMovement);
    c.property("inertia", &ScrollView::isInertia, &ScrollView::setInertia);
    c.property("VerticalScrollbar", &ScrollView::VerticalScrollbar);
    c.property("HorizontalScrollbar", &ScrollView::HorizontalScrollbar);
});

std::vector<const char*> ScrollView::prototypeValues() const {
    return {"enabled",         "controller",          "horizontal", "content", "viewport",
            "clampedMovement", "HorizontalScrollbar", "vertical",   "inertia", "VerticalScrollbar"};
}

double ScrollView::windowLength() const {
    return !viewport ? 0 : vertical ? viewport->getRectH() : viewport->getRectW();
}

std::vector<LinearLayoutGroup*> ScrollView::groups() const {
    std::vector<LinearLayoutGroup*> found;
    if (!content) return found;
    if (auto* group = content->GetComponent<VerticalLayoutGroup>()) found.push_back(group);
    if (auto* group = content->GetComponent<HorizontalLayoutGroup>()) found.push_back(group);
    return found;
}

void ScrollView::Awake() {
    if (!content || !viewport) return;
    _list = content->GetGUIElement();
    viewport->setMask(true);
    content->setAnchorMinY(0.5);
    content->setAnchorMaxY(0.5);
    // The aligned element keeps these anchors, whatever is written to it later.
    _list->setAnchorAlign(vertical ? GUIAlignType::TOP_CENTER : GUIAlignType::MIDDLE_LEFT);
    _list->setPivotAlign(vertical ? GUIAlignType::TOP_CENTER : GUIAlignType::MIDDLE_LEFT);
    content->setSizeDeltaY(viewport->getRectH());
    content->setSizeDeltaX(viewport->getRectW());
    if (vertical) content->setAnchoredPositionY(0);
    else content->setAnchoredPositionX(0);

    _scrollController = make<SlideController2>(
        _list, vertical ? SlideController2::MODE_VERTICAL : SlideController2::MODE_HORIZONTAL, 0);
    _scrollController->setViewport(0, roundHalfUp(windowLength()));
    _scrollController->setDontHideSliderIfIsNeeded(true);
    if (ScrollBar* bar = vertical ? VerticalScrollbar : HorizontalScrollbar) {
        _scrollController->setSliderElement(bar->GetGUIElement(), bar->Handle ? bar->Handle->GetGUIElement() : nullptr);
        _scrollController->setAutoHideScrollBar(bar->AutoHide);
    }
    for (LinearLayoutGroup* group : groups()) {
        _scrollController->setPaddingTop(int(std::ceil(group->getPaddingTop())));
        _scrollController->setPaddingBottom(int(std::ceil(group->getPaddingBottom())));
        _scrollController->setPaddingLeft(int(std::ceil(group->getPaddingLeft())));
        _scrollController->setPaddingRight(int(std::ceil(group->getPaddingRight())));
        _scrollController->setSpacing(int(std::ceil(group->getSpacing())));
    }
    Invalidate();
}

void ScrollView::Start() {
    GUIElement& element = *GetGUIElement();
    element.onMouseDown().add(bind(this, &ScrollView::OnScrollMouseDown));
    element.setMouseEnabled(true);
    element.setMouseChildren(true);
}

void ScrollView::OnDestroy() {
    if (_scrollController) _scrollController->dispose();
    if (_list) _list->disposeChildren();
    UIBehaviour::OnDestroy();
}

void ScrollView::Invalidate() {
    UIBehaviour::Invalidate();
    if (!_scrollController) return;
    _scrollController->setClampedMovement(_clampedMovement);
    _scrollController->setInertia(_inertia);
}

void ScrollView::Update(double) {
    int length = roundHalfUp(windowLength()), before = std::exchange(_window, length);
    if (!before || before == length || !_scrollController || !content) return;
    if (vertical) content->setSizeDeltaX(viewport->getRectW());
    else content->setSizeDeltaY(viewport->getRectH());
    _scrollController->resizeViewport(length);
}

void ScrollView::setClampedMovement(bool value) {
    _clampedMovement = value;
    SetDirty();
}

void ScrollView::setInertia(bool value) {
    _inertia = value;
    SetDirty();
}

// Input

void ScrollView::SetUiCamera(IMurroCameraController* camera) { _uiCamera = camera; }

void ScrollView::SetStopAutoScrollOnDrag(bool value) {
    if (_scrollController) _scrollController->stopAutoScrollOnDrag = value;
}

void ScrollView::SetSnapMode(bool value, bool snapImmediatlyAfterDrag) {
    if (!_scrollController) return;
    _scrollController->snapEnabled = value;
    _scrollController->snapImmediatlyAfterDrag = snapImmediatlyAfterDrag;
}

void ScrollView::OnScrollMouseDown(const GMouseInput& input) {
    if (!_interactable || !isEnabled() || !_uiCamera || !_scrollController || !_list ||
        !_scrollController->isSliderNeeded())
        return;
    GUIElement* window = _list->getParent();
    int start = window ? roundHalfUp(vertical ? window->getAnchorY() : window->getAnchorX()) : 0;
    _scrollController->onMouseDown_handler(start, truncToInt(windowLength()), _uiCamera->getViewport().zoom,
                                           roundHalfUp(vertical ? input.contextY : input.contextX));
}

// Items

void ScrollView::SetPoolMode() {
    _poolMode = true;
    for (LinearLayoutGroup* group : groups()) {
        group->PositioningDisabled = true;
        group->SetEnabledContentSizeFitter(false);
    }
}

event::Signal3<int, bool, int>* ScrollView::InvalidateCallback() const {
    return _scrollController ? &_scrollController->invalidateCallback : nullptr;
}

void ScrollView::SetItemSizes(const std::vector<int>& sizes) {
    if (!_scrollController) return;
    _scrollController->setElementsSizes(sizes);
    _scrollController->invalidate(false);
    if (!_poolMode || !content) return;
    if (vertical) content->setSizeDeltaY(_scrollController->getContentSize());
    if (horizontal) content->setSizeDeltaX(_scrollController->getContentSize());
}

int ScrollView::MeasureItems() {
    if (!content) return 0;
    InvalidateLayouts();
    std::vector<int> sizes;
    for (const Ref<UiObject>& child : content->getUiObject()->getChildren()) {
        if (LayoutGroup::IsLayoutIgnored(*child)) continue;
        const RectTransform& item = *child->getRectTransform();
        sizes.push_back(roundHalfUp(vertical ? item.getMinHeight() : item.getMinWidth()));
    }
    SetItemSizes(sizes);
    return std::accumulate(sizes.begin(), sizes.end(), 0);
}

void ScrollView::AddItem(GUIElement* element) {
    if (_list && element) _list->addChild(element);
}

void ScrollView::RemoveItem(GUIElement* element) {
    if (_list && element && element->getParent() == _list) _list->removeChild(element);
}

void ScrollView::SetElementPosition(Component* element, int anchor) {
    if (!_poolMode) return;
    for (LinearLayoutGroup* group : groups()) group->SetElementPosition(element, anchor);
}

void ScrollView::IvalidateScrollItems() {
    if (_scrollController) _scrollController->invalidate(false);
}

void ScrollView::InvalidateLayouts() {
    for (LinearLayoutGroup* group : groups()) group->Invalidate();
}

void ScrollView::InvalidateViewPort() {
    if (!_scrollController || !viewport || !content) return;
    _scrollController->setViewport(0, roundHalfUp(windowLength()));
    content->setSizeDeltaY(viewport->getRectH());
    content->setSizeDeltaX(viewport->getRectW());
    IvalidateScrollItems();
}

void ScrollView::WhenSized(const Callback<>& then) {
    GTween::delay(0.01, bind(this, [this, then] {
                      InvalidateViewPort();
                      then();
                  }));
}

// Where it stands

void ScrollView::SetToStart() {
    if (_scrollController) _scrollController->setToStart();
}

void ScrollView::SetToEnd() {
    if (_scrollController) _scrollController->setToEnd();
}

void ScrollView::SetToIndex(int index, int align) {
    if (_scrollController) _scrollController->setToIndex(index, align);
}

void ScrollView::ScrollToIndex(int index, int align, int speed) {
    if (!_scrollController) return;
    _scrollController->stopAutoScroll();
    _scrollController->scrollToIndex(index, {}, align, speed);
}

void ScrollView::ScrollToEnd(double seconds) {
    if (!_scrollController) return;
    _scrollController->stopAutoScroll();
    _scrollController->scrollToEnd({}, seconds);
}

void ScrollView::SetLeftPadding(int value) {
    if (_scrollController) _scrollController->setPaddingLeft(value);
}

void ScrollView::SetRightPadding(int value) {
    if (_scrollController) _scrollController->setPaddingRight(value);
}

int ScrollView::GetStartPadding() const { return _scrollController ? _scrollController->getStartPadding() : 0; }
int ScrollView::GetEndPadding() const { return _scrollController ? _scrollController->getEndPadding() : 0; }
