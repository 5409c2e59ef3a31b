/*
 * Lets a text rise inside a holder while it fades, on an element built from its prototype at the
 * first call and kept for later ones. animate starts two tweens of equal length, one for the
 * skin's alpha, one for the anchor. The end of the second hides the element and, if asked,
 * disposes this object. A new start, hiding and disposal stop both tweens first, so a cut-off run
 * never reaches its completion.
 */
#include "game/screens/decals/FloatingTextElement.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/tween/GTween.h"
#include "game/media/assets/PrototypesCache.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/text/GUITextLabel.h"

static constexpr double SECONDS = 1.5, RISE = 300;

FloatingTextElement::FloatingTextElement(PrototypesCache* prototypesCache) : _prototypesCache(prototypesCache) {}

void FloatingTextElement::setSize(int width, int height) {
    // Zero or less leaves the value alone; a new size reaches the element at the next animate, not
    // during a running one.
    if (width > 0) _width = width;
    if (height > 0) _height = height;
}

void FloatingTextElement::animate(GUIElement* holder, const std::string& text, bool disposeAfterAnimate) {
    disposeTween();
    if (!_element && _prototypesCache)
        _element =
            GPrototypeFactory::create<GUIElement>(*_prototypesCache->get("assets/popups/floating_text_component.xml"));
    if (!_element || !holder) return;
    _element->setPreferredWidth(_width);
    _element->setPreferredHeight(_height);
    // A former run has left the anchor up to 300 higher, and the tween below counts from the
    // present value, so each run has to start from 0.
    _element->setAnchorY(0);
    holder->addChild(_element);
    if (_element->getSkin()) _element->getSkin()->setAlpha(1);
    _element->setVisible(true);
    make<GUITextLabel>(_element, text);
    _floatingTextAlphaTween = GTween::create(_element->getSkin(), SECONDS)->to("alpha", 0, GCubic::easeIn);
    _floatingTextTween = GTween::create(_element, SECONDS)
                             ->by("anchorY", -RISE, GQuad::easeIn)
                             ->onComplete(bind(this, [this, disposeAfterAnimate] {
                                 hideFloatingText();
                                 if (disposeAfterAnimate) dispose();
                             }));
}

void FloatingTextElement::hideFloatingText() {
    disposeTween();
    if (_element) _element->setVisible(false);
}

void FloatingTextElement::disposeTween() {
    _floatingTextTween.stop();
    _floatingTextAlphaTween.stop();
}

void FloatingTextElement::onDispose() {
    disposeTween();
    if (_element) _element->dispose();
    _element = nullptr;
    Object::onDispose();
}
