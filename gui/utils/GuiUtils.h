#pragma once
#include <string>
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
    /// Makes a box and the element for its text in it as large as the text needs. `forcedScale` above 0 becomes the size
    /// of the letters.
    static void resizeTooltipByText(GUIElement& textParent, const std::string& childElementName,
                                    const std::string& text, int maxCharsInLine, double forcedScale = 0,
                                    int leftTextPadding = TOOLTIP_PADDING, int rightTextPadding = TOOLTIP_PADDING,
                                    int topTextPadding = TOOLTIP_PADDING, int bottomTextPadding = TOOLTIP_PADDING,
                                    int minTextWidth = 0);
};
