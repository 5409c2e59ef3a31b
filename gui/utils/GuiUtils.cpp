/*
 * Walks trees of elements to collect them or to set a filter, and sizes a tooltip by its text. The
 * tooltip's width is estimated from the number of letters, its height is measured at that width.
 */
#include "gui/utils/GuiUtils.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/gui/GUITextureSkin.h"
#include "gui/text/TextRuler.h"
#include <algorithm>

// Appends to the array without emptying it. The element must not be null.
void GuiUtils::getElementsRecursive(GUIElement* element, std::vector<GUIElement*>& array) {
    array.push_back(element);
    for (int i = 0; i < element->getChildCount(); ++i) getElementsRecursive(element->getChildAt(i), array);
}

void GuiUtils::setGUISkinFilter(GFilter* filter, GUIElement* element, bool recursive) {
    // Elements with another kind of skin are passed over, but their children are still visited.
    if (auto* skin = dynamic_cast<GUITextureSkin*>(element->getSkin())) skin->setFilter(filter);
    if (!recursive) return;
    for (int i = 0; i < element->getChildCount(); ++i) setGUISkinFilter(filter, element->getChildAt(i), true);
}

void GuiUtils::resizeTooltipByText(GUIElement& textParent, const std::string& childElementName, const std::string& text,
                                   int maxCharsInLine, double forcedScale, int leftTextPadding, int rightTextPadding,
                                   int topTextPadding, int bottomTextPadding, int minTextWidth) {
    constexpr int LETTER_WIDTH = 17;
    GUIElement* child = textParent.getChildByName(childElementName, true);
    if (!child) return;
    auto* font = dynamic_cast<GUIFontSkin*>(child->getSkin());
    // Has to come before the ruler is made, because that copies the font with its scale.
    if (font && forcedScale > 0) font->setFontScale(forcedScale);
    int letters = 0;
    for (const std::string& line : split(text, "\n")) letters = std::max(letters, utf16Length(line));
    // A longest line of 12 letters with 20 allowed gives 204; with the usual paddings the box
    // becomes 304 wide. The height belongs to this width, even if the minimum widens it
    // afterwards.
    int width = std::min(maxCharsInLine, letters) * LETTER_WIDTH, height = TextRuler(font).height(text, width);
    width = std::max(width, minTextWidth);
    textParent.setPreferredWidth(rightTextPadding + leftTextPadding + width);
    textParent.setPreferredHeight(bottomTextPadding + topTextPadding + height);
    child->setPreferredWidth(width);
    child->setPreferredHeight(height);
}
