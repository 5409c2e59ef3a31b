#pragma once
#include "engine/components/GText.h"
#include "engine/geom/GPoint.h"
#include <optional>

/// A text for screens that build themselves in code, with a drop shadow that follows it. Each setter returns the text.
class MurroText : public GText {
public:
    MurroText* setWidth(double value); // of the box
    MurroText* setHeight(double value);
    MurroText* setPosition(double x, double y);
    MurroText* setWordWrap(bool value);
    MurroText* setVAlign(GVAlignType align);
    MurroText* setHAlign(GHAlignType align);
    MurroText* setText(const std::string& value);
    MurroText* setTextureFont(const std::string& fontName);
    MurroText* setFontScale(double value);
    MurroText* setVisible(bool value); // of the text alone
    MurroText* setParent(GNode* parentNode); // as its last child
    MurroText* setColor(int color); // 0xRRGGBB, of the text alone
    /// Draws the same text behind this one; without an offset it depends on the letters' size. Again: only moves it.
    MurroText* addShadow(std::optional<GPoint> offset = {}, int color = 0);
    MurroText* getShadow() const { return _shadow; }

protected:
    void onDispose() override;

private:
    WeakRef<MurroText> _shadow;
    Ref<GNode> _shadowNode; // until the text has a parent nobody else holds it
    GPoint _shadowOffset;
    std::string _fontName;
    double _fontScale = 1;
};
