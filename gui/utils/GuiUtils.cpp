#include "gui/utils/GuiUtils.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"

void GuiUtils::getElementsRecursive(GUIElement* element, std::vector<GUIElement*>& array) {
    array.push_back(element);
    for (int i = 0; i < element->getChildCount(); ++i) getElementsRecursive(element->getChildAt(i), array);
}

void GuiUtils::setGUISkinFilter(GFilter* filter, GUIElement* element, bool recursive) {
    if (auto* skin = dynamic_cast<GUITextureSkin*>(element->getSkin())) skin->setFilter(filter);
    if (!recursive) return;
    for (int i = 0; i < element->getChildCount(); ++i) setGUISkinFilter(filter, element->getChildAt(i), true);
}
