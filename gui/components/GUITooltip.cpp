#include "gui/components/GUITooltip.h"
#include "client/log/MurroError.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "gui/text/GUITextLabel.h"
#include "gui/utils/GuiUtils.h"

namespace {

constexpr const char* TEXT = "gui_tooltip_text";
constexpr const char* BUBBLE = R"(
<element name="gui_tooltip_holder" preferredWidth="325" preferredHeight="277">
  <element skin="@tooltip_body" anchorRight="1" anchorBottom="1" flushBatch="true"/>
  <element name="gui_tooltip_text" skin="@oswald_40_black_center_middle" preferredWidth="300" preferredHeight="250" anchorAlign="MIDDLE_CENTER" pivotAlign="MIDDLE_CENTER" flushBatch="true"/>
  <element skin="@tooltip_down" anchorAlign="BOTTOM_CENTER" pivotAlign="BOTTOM_CENTER" anchorY="31"/>
</element>)";
constexpr int LINE_LENGTH = 80, PADDING = 40, MIN_TEXT_WIDTH = 100;

/// The side of the element, and the opposite point of the bubble that hangs there.
struct Side {
    GUIAlignType anchor, pivot;
};
constexpr Side SIDES[] = {{GUIAlignType::TOP_CENTER, GUIAlignType::BOTTOM_CENTER},
                          {GUIAlignType::BOTTOM_CENTER, GUIAlignType::TOP_CENTER},
                          {GUIAlignType::MIDDLE_LEFT, GUIAlignType::MIDDLE_RIGHT},
                          {GUIAlignType::MIDDLE_RIGHT, GUIAlignType::MIDDLE_LEFT}};

} // namespace

GUITooltip::GUITooltip(GUIElement* element, const std::string& text, GUI_TOOLTIP_POSITION position, int anchorX,
                       int anchorY)
    : _element(element), _text(text), _position(position), _anchorX(anchorX), _anchorY(anchorY) {
    if (element) element->onMouseUp().add(bind(this, &GUITooltip::switchTooltip));
    else MurroError::warning("GUITooltip - p_element is null!", "text " + text);
}

void GUITooltip::switchTooltip(const GMouseInput&) {
    if (isShown()) hideTooltip();
    else showTooltip();
}

Ref<GUIElement> GUITooltip::createBubble() const {
    Ref<GUIElement> bubble = GPrototypeFactory::create<GUIElement>(*GXmlPrototypeParser::fromXml(BUBBLE, "GUITooltip"));
    const Side& side = SIDES[int(_position)];
    bubble->setAnchorAlign(side.anchor);
    bubble->setPivotAlign(side.pivot);
    bubble->setAnchorX(_anchorX);
    bubble->setAnchorY(_anchorY);
    return bubble;
}

void GUITooltip::showTooltip() {
    if (isShown() || !_element) return;
    Ref<GUIElement> bubble = createBubble();
    _tooltip = bubble;
    _element->addChild(bubble); // so taps on the bubble are taps on the element too
    GuiUtils::resizeTooltipByText(*bubble, TEXT, _text, LINE_LENGTH, 0, PADDING, PADDING, PADDING, PADDING,
                                  MIN_TEXT_WIDTH);
    make<GUITextLabel>(bubble->getChildByName(TEXT, true), _text);
    _showChangeCallback.dispatch(this);
}

void GUITooltip::hideTooltip() {
    if (!isShown()) return;
    Ref<GUIElement> bubble = _tooltip.get();
    _tooltip = nullptr;
    bubble->dispose();
    _showChangeCallback.dispatch(this);
}

void GUITooltip::onDispose() {
    hideTooltip();
    _showChangeCallback.removeAll();
    Object::onDispose();
}
