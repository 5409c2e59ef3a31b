#pragma once
#include "base/Object.h"
#include "engine/GCallback.h"
#include <string>

class GMouseInput;
class GUIElement;

/// On which side of its element a tooltip opens.
enum class GUI_TOOLTIP_POSITION { TOP, BOTTOM, LEFT, RIGHT };

/// A bubble with a text that a tap on an element opens; the next tap, on either, closes it.
class GUITooltip : public Object {
public:
    GUITooltip(GUIElement* element, const std::string& text, GUI_TOOLTIP_POSITION position, int anchorX = 0,
               int anchorY = 0);
    void showTooltip();
    void hideTooltip();
    bool isShown() const { return bool(_tooltip); }
    /// Told when it has opened or closed, so that its owner can close the others.
    GCallback1<GUITooltip*>& getShowChangeCallback() { return _showChangeCallback; }

protected:
    void onDispose() override;

private:
    void switchTooltip(const GMouseInput& input);
    Ref<GUIElement> createBubble() const;
    WeakRef<GUIElement> _element, _tooltip;
    std::string _text;
    GUI_TOOLTIP_POSITION _position;
    int _anchorX, _anchorY;
    GCallback1<GUITooltip*> _showChangeCallback;
};
