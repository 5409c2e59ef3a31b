#include "game/people/teams/screens/TeamList.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/media/assets/BaseAssetsWrapper.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <algorithm>

static constexpr double REST = 1; // seconds before pictures load

TeamList::TeamList(GUIElement* area, GUIElement* list, IMurroCameraController* camera, BaseAssetsWrapper* pictures)
    : _area(area), _list(list), _camera(camera), _pictures(pictures) {
    _area->onMouseDown().add(bind(this, &TeamList::scrollMouseDown_handler));
}

double TeamList::getContentHeight() const { return std::max(_list->getMinHeight(), _list->getPreferredHeight()); }
double TeamList::getWindowHeight() const { return _list->getParent()->getFinalHeight(); }

void TeamList::scrollToStart() {
    if (_list) _list->setAnchorY(0);
    onScrolled.dispatch();
}

void TeamList::scrollToEnd() {
    if (_list) _list->setAnchorY(std::min(0.0, getWindowHeight() - getContentHeight()));
    refresh();
}

/// A shorter list doesn't stay beyond its end.
void TeamList::refresh() {
    if (!_list) return;
    _list->setAnchorY(DragController::keepInside(_list->getAnchorY(), 0, getContentHeight(), getWindowHeight()));
    if (_pictures) _pictures->loadAssets();
    onScrolled.dispatch();
}

void TeamList::arrangeCards(double gap) {
    double x = 0, y = 0, height = 0, width = _list->getFinalWidth();
    for (int i = 0; i < _list->getChildCount(); ++i) {
        GUIElement* card = _list->getChildAt(i);
        if (x > 0 && x + card->getPreferredWidth() > width) {
            x = 0;
            y += height + gap;
        }
        card->setAnchorX(x);
        card->setAnchorY(y);
        x += card->getPreferredWidth() + gap;
        height = card->getPreferredHeight();
    }
    _list->setPreferredHeight(y + height);
    refresh();
}

bool TeamList::isInView(const GUIElement* item) const {
    double middle = (item->getWorldTop() + item->getWorldBottom()) / 2;
    return middle > _list->getParent()->getWorldTop() && middle < _list->getParent()->getWorldBottom();
}

void TeamList::scrollMouseDown_handler(const GMouseInput& input) {
    _loadTimer.stop();
    if (!_list || getContentHeight() <= getWindowHeight()) return;
    Ref<DragController> drag =
        DragController::initializeDrag(_list, 0, int(getContentHeight()), 0, int(getWindowHeight()),
                                       _camera->getViewport().zoom, int(input.contextY), DragController::DRAG_VERTICAL);
    drag->onDragging.add(bind(this, [this] { onScrolled.dispatch(); }));
    drag->onUpdating.add(bind(this, [this] { onScrolled.dispatch(); }));
    drag->onUpdateFinished.add(bind(this, &TeamList::dragControlleronUpdateFinished));
}

void TeamList::dragControlleronUpdateFinished() {
    _loadTimer = GTween::delay(REST, bind(this, [this] {
                                   if (_pictures) _pictures->loadAssets();
                               }));
}

void TeamList::dispose_protected() {
    _loadTimer.stop();
    AbstractGameObject::dispose_protected();
}
