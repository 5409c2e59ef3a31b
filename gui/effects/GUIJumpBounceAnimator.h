#pragma once
#include "base/Object.h"
#include <vector>

class GTweenStep;
class GUIElement;
class GUIFontSkin;
class GUITextureSkin;

/// Lets parts of the screen hop, to draw the player's eye: a squash, a jump, a landing, a rest, and again until it is
/// stopped. Then all of them look as before.
class GUIJumpBounceAnimator : public Object {
public:
    /// Pictures by their skins, elements by their size and place, texts by their letters; `fontHolders` are elements
    /// with a text, which moves less.
    GUIJumpBounceAnimator(const std::vector<GUITextureSkin*>& skins, const std::vector<GUIElement*>& elements = {},
                          const std::vector<GUIFontSkin*>& fontSkins = {},
                          const std::vector<GUIElement*>& fontHolders = {});
    void start();
    void stop(); // for good

protected:
    void onDispose() override;

private:
    struct SkinTarget {
        WeakRef<GUITextureSkin> skin;
        double scale = 1;
    };
    struct FontTarget {
        WeakRef<GUIFontSkin> skin;
        double fontScale = 1;
    };
    struct ElementTarget {
        WeakRef<GUIElement> element;
        bool holdsText = false;
        int width = 0, height = 0, anchorX = 0, anchorY = 0;
    };
    void animateGuiSkin(SkinTarget& target);
    void animateFontSkin(FontTarget& target);
    void animateGUIElement(ElementTarget& target);

    std::vector<SkinTarget> _skins;
    std::vector<FontTarget> _fontSkins;
    std::vector<ElementTarget> _elements;
    std::vector<WeakRef<GTweenStep>> _tweens;
    bool _running = false;
};
