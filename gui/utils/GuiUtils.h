#pragma once
#include <vector>

class GFilter;
class GUIElement;

/// Small helpers for trees of GUI elements.
class GuiUtils {
public:
    static constexpr int TOOLTIP_PADDING = 50;
    /// The element itself, then all below it, each before its children.
    static void getElementsRecursive(GUIElement* element, std::vector<GUIElement*>& array);
    /// On the texture skins of the element, or of all below it too; null takes the filter away.
    static void setGUISkinFilter(GFilter* filter, GUIElement* element, bool recursive = false);
};
