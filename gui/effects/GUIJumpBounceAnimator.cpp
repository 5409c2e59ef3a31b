#include "gui/effects/GUIJumpBounceAnimator.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/tween/GTween.h"
#include "engine/tween/GTweenSequence.h"

namespace {

constexpr double DELAY = 2;

/// The five steps of a hop: how long each takes, and the size at its end.
struct Step {
    double seconds, skinX, skinY, x, y, font;
};
constexpr Step STEPS[] = {{0.1, 1.3, 0.8, 1.15, 0.9, 1.15},
                          {0.26, 1, 1.2, 1, 1.1, 1},
                          {0.13, 1, 1, 1, 1, 1},
                          {0.1, 1.2, 0.87, 1.1, 0.93, 1.15},
                          {0.1, 1, 1, 1, 1, 1}};

/// Lets `change` fill in each step of a chain that repeats itself after a rest.
template<class F> GTweenStep* hop(Object* target, const F& change) {
    GTweenStep* step = nullptr;
    for (int i = 0; i < 5; ++i) {
        step = step ? step->next(STEPS[i].seconds) : GTween::create(target, STEPS[i].seconds)->name("start");
        change(*step, i);
        step->ease(GQuad::easeIn);
    }
    return step->wait(DELAY)->repeat("start");
}

} // namespace

GUIJumpBounceAnimator::GUIJumpBounceAnimator(const std::vector<GUITextureSkin*>& skins,
                                             const std::vector<GUIElement*>& elements,
                                             const std::vector<GUIFontSkin*>& fontSkins,
                                             const std::vector<GUIElement*>& fontHolders) {
    for (GUITextureSkin* skin : skins) _skins.push_back({skin});
    for (GUIFontSkin* skin : fontSkins) _fontSkins.push_back({skin});
    for (GUIElement* element : elements) _elements.push_back({element});
    for (GUIElement* holder : fontHolders) _elements.push_back({holder, true});
}

void GUIJumpBounceAnimator::start() {
    if (_running) return;
    _running = true;
    for (FontTarget& target : _fontSkins)
        if (target.skin) animateFontSkin(target);
    for (SkinTarget& target : _skins)
        if (target.skin) animateGuiSkin(target);
    for (ElementTarget& target : _elements)
        if (target.element) animateGUIElement(target);
}

void GUIJumpBounceAnimator::animateGuiSkin(SkinTarget& target) {
    GUITextureSkin& skin = *target.skin;
    double x = target.scale = skin.getScaleX(), y = skin.getScaleY();
    skin.usePivot = true;
    _tweens.push_back(hop(&skin, [=](GTweenStep& step, int i) {
        step.to("scaleX", x * STEPS[i].skinX)->to("scaleY", y * STEPS[i].skinY);
    }));
}

void GUIJumpBounceAnimator::animateFontSkin(FontTarget& target) {
    double scale = target.fontScale = target.skin->getFontScale();
    _tweens.push_back(hop(target.skin, [=](GTweenStep& step, int i) { step.to("fontScale", scale * STEPS[i].font); }));
}

void GUIJumpBounceAnimator::animateGUIElement(ElementTarget& target) {
    GUIElement& element = *target.element;
    double width = element.getPreferredWidth(), height = element.getPreferredHeight(), x = element.getAnchorX(),
           y = element.getAnchorY();
    target.width = roundHalfUp(width);
    target.height = roundHalfUp(height);
    target.anchorX = roundHalfUp(x);
    target.anchorY = roundHalfUp(y);
    double aside = target.holdsText ? 0 : 0.075 * width, part = target.holdsText ? 0.5 : 1;
    double down = 0.12 * height * part, up = 0.2 * height * part;
    _tweens.push_back(hop(&element, [=](GTweenStep& step, int i) {
        bool squashed = i == 0 || i == 3;
        step.to("preferredWidth", width * STEPS[i].x)->to("preferredHeight", height * STEPS[i].y);
        step.to("anchorX", squashed ? x - aside : x)->to("anchorY", squashed ? y + down : i == 1 ? y - up : y);
    }));
}

void GUIJumpBounceAnimator::stop() {
    if (!_running) return;
    for (const WeakRef<GTweenStep>& tween : std::exchange(_tweens, {}))
        if (tween) tween->abort();
    for (const SkinTarget& target : std::exchange(_skins, {}))
        if (target.skin) target.skin->setScaleX(target.scale), target.skin->setScaleY(target.scale);
    for (const FontTarget& target : std::exchange(_fontSkins, {}))
        if (target.skin) target.skin->setFontScale(target.fontScale);
    for (const ElementTarget& target : std::exchange(_elements, {}))
        if (GUIElement* element = target.element) {
            element->setPreferredWidth(target.width);
            element->setPreferredHeight(target.height);
            element->setAnchorX(target.anchorX);
            element->setAnchorY(target.anchorY);
        }
    _running = false;
}

void GUIJumpBounceAnimator::onDispose() {
    stop();
    Object::onDispose();
}
