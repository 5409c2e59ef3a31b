/*
 * Puts a clickable badge on a GUI layer of its own and slides it along the screen's border towards
 * a point given as an offset from the middle. The constructor builds the layer, the pictures and
 * the button once and leaves them hidden. After that show() places and turns the badge, while
 * hide() merely switches off the root, so the two can alternate in any order. Disposing ends this:
 * the button goes first, then the node that carries the layer.
 */
#include "game/world/mine/OffScreenIndicator.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/screens/utils/ButtonBase.h"
#include "gui/cameras/IMurroCameraController.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr int WIDTH = 154, HEIGHT = 168; // with room for the finger
// free of buttons, which stand at the right edge, too
constexpr double LEFT = 200, RIGHT = 262, TOP = 200, BOTTOM = 215, CORNER_BOTTOM = 250, CORNER = 280;
// below what is counted on the left, and the gifts on the right
constexpr double COUNTER = 340, COUNTER_BOTTOM = 410, GIFTS = 520, GIFTS_BOTTOM = 260;

Ref<GUIElement> picture(const char* skin, GUIElement& parent, double x, double y) {
    Ref<GUIElement> element = make<GUIElement>(GUISkinManager::getSkin(skin));
    element->setAnchorAlign(GUIAlignType::MIDDLE_CENTER);
    element->setPivotAlign(GUIAlignType::MIDDLE_CENTER);
    element->setAnchorX(x);
    element->setAnchorY(y);
    parent.addChild(element);
    return element;
}

} // namespace

OffScreenIndicator::OffScreenIndicator(Core* core, const Callback<>& onClick) {
    const GViewport& view = core->getUiCameraNew()->getViewport();
    _gui = GNode::createWithComponent<GUI>("hero's place");
    _gui->getNode()->setCameraGroup(core->getUiCameraNew()->getContextCamera().mask);
    _gui->getNode()->setMouseEnabled(true);
    _gui->setBounds({0, 0, view.width, view.height});
    core->getCointainer()->addChild(_gui->getNode());
    _indicator = make<GUIElement>(GUISkinManager::getSkin("invisible"));
    _indicator->setName("hero_indicator");
    _indicator->setPivotAlign(GUIAlignType::MIDDLE_CENTER);
    _indicator->setAnchorAlign(GUIAlignType::TOP_LEFT);
    _indicator->setPreferredWidth(WIDTH);
    _indicator->setPreferredHeight(HEIGHT);
    _indicator->setMouseChildren(false);
    _background = picture("murro_image_bg", *_indicator, 0, 0);
    picture("murro_image", *_indicator, -3, -12);
    _gui->getRoot()->addChild(_indicator);
    _button = Button::create(_indicator, onClick, core);
    hide();
}

void OffScreenIndicator::show(double x, double y) {
    // An offset of exactly zero has no direction, so the badge stays as it was, shown or hidden.
    if (!_gui || (!x && !y)) return;
    const GRectangle& bounds = _gui->getBoundsRectangle();
    // Shortens the offset until it ends on the border, keeping its direction; the cap of 1 leaves
    // a nearer point where it is. On 1000 x 600 an offset of (1000, 150) gives min(1, 0.5, 2) =
    // 0.5, thus (500, 75). An axis of zero is left out, as it would divide by zero.
    double scale = std::min({1.0, x ? bounds.width / 2 / std::abs(x) : 1, y ? bounds.height / 2 / std::abs(y) : 1});
    // std::clamp needs its upper limit not to lie below the lower one, hence the inner max for
    // narrow screens. On a width of 1000 the badge stays between 200 and 738.
    double atX = std::clamp(std::round(bounds.width / 2 + x * scale), LEFT, std::max(LEFT, bounds.width - RIGHT));
    // Both vertical limits depend on the clamped atX, so the horizontal place has to be settled
    // first.
    double bottom = bounds.height - (atX < CORNER || atX > bounds.width - CORNER ? CORNER_BOTTOM : BOTTOM);
    double top = atX < COUNTER ? COUNTER_BOTTOM : atX > bounds.width - GIFTS ? GIFTS_BOTTOM : TOP;
    double atY = std::clamp(std::round(bounds.height / 2 + y * scale), top, std::max(top, bottom));
    // The angle set below is measured from this clamped place, not from the middle, so it still
    // fits when the margins have pushed the badge aside. A target straight below gives pi / 2 - pi
    // / 2 = 0, the picture as drawn.
    _indicator->setAnchorX(atX);
    _indicator->setAnchorY(atY);
    // The picture points downwards.
    if (GUISkin* skin = _background->getSkin())
        skin->setRotation(std::atan2(bounds.height / 2 + y - atY, bounds.width / 2 + x - atX) - std::numbers::pi / 2);
    _gui->getRoot()->setVisible(true);
}

void OffScreenIndicator::hide() {
    if (_gui) _gui->getRoot()->setVisible(false);
}

void OffScreenIndicator::setMouseEnabled(bool value) {
    if (_button) _button->setEnabled(value);
}

void OffScreenIndicator::onDispose() {
    if (_button) _button->dispose();
    _button = nullptr;
    if (_gui) _gui->getNode()->dispose();
    Object::onDispose();
}
