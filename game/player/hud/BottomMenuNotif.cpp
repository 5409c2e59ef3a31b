/*
 * Takes a note through rolling up, staying and fading, where the end of each tween starts the next
 * step. All steps share `_tween` and `_state`, and `render` may come during any of them.
 */
#include "game/player/hud/BottomMenuNotif.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/screens/utils/GameHelper.h"

static constexpr double ROLL = 0.3, STAY = 4;

BottomMenuNotif::BottomMenuNotif(GUIElement* element, double rollUp)
    : _element(element), _anchorY(element->getAnchorY()), _anchorY_offset(-rollUp) {
    element->setVisible(false);
}

void BottomMenuNotif::render() {
    if (!_element) return;
    render_protected();
    // It is still on its way, and its tween will call `hold` by itself; the new content is already
    // filled in.
    if (_state == ROLLS_UP) return;
    if (_state == SHOWN) return hold();
    _state = ROLLS_UP;
    _element->setVisible(true);
    _tween = GTween::create(_element, ROLL)
                 ->to("anchorY", _anchorY + _anchorY_offset)
                 ->ease(GQuad::easeOut)
                 ->onComplete(bind(this, &BottomMenuNotif::hold));
}

void BottomMenuNotif::hold() {
    _state = SHOWN;
    // During a fade the state is still `SHOWN`, so news can arrive here with a half transparent
    // note: the fade is stopped and the alpha restored before the wait starts anew.
    _tween.stop();
    _element->setAlpha(1);
    _tween = GTween::delay(STAY, bind(this, &BottomMenuNotif::fade));
}

void BottomMenuNotif::fade() {
    if (_element)
        _tween = GTween::create(_element, ROLL)
                     ->to("alpha", 0)
                     ->ease(GQuad::easeOut)
                     ->onComplete(bind(this, &BottomMenuNotif::finished));
}

void BottomMenuNotif::finished() {
    _state = HIDDEN;
    if (!_element) return;
    _element->setVisible(false);
    _element->setAnchorY(_anchorY);
    _element->setAlpha(1);
}

void BottomMenuNotif::dispose_protected() {
    _tween.stop();
    AbstractGameObject::dispose_protected();
}
