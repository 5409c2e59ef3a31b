#pragma once
#include "base/Object.h"
#include "engine/context/GBlendMode.h"
#include "engine/text/GTextFormat.h"
#include "engine/text/GTextureFont.h"
#include <string>

class IGContext;
struct GColor;

enum class GVAlignType { TOP, MIDDLE, BOTTOM };
enum class GHAlignType { LEFT, CENTER, RIGHT };

/// Lays out and draws one text. Sizes are right on the next read after a change, and cheap to read.
class GTextureTextRenderer : public Object {
public:
    const std::string& getText() const { return _text; }
    void setText(const std::string& value);
    GTextureFont* getTextureFont() const { return _font.get(); }
    void setTextureFont(GTextureFont* value);      // null: nothing is drawn
    double getFontScale() const { return _fontScale; }
    void setFontScale(double value);
    bool isWordWrap() const { return _wordWrap; }
    void setWordWrap(bool value);
    /// On: the text's natural size, without wrapping. Off: laid out in the box of `width` and `height`, 0 = no limit.
    bool isAutoSize() const { return _autoSize; }
    void setAutoSize(bool value);
    double getWidth() const;
    void setWidth(double value);
    double getHeight() const;
    void setHeight(double value);
    double getLineSpace() const { return _lineSpace; }
    void setLineSpace(double value);
    GHAlignType getHAlign() const { return _hAlign; }
    void setHAlign(GHAlignType value);
    GVAlignType getVAlign() const { return _vAlign; }
    void setVAlign(GVAlignType value);
    GTextFormat* getTextFormat() const { return _format.get(); }
    void setTextFormat(GTextFormat* value) { _format = value; }   // recolours without a new layout
    /// Reads weight, colour, underline and links from the text's markup.
    void setUseMarkup(bool value);

    double getTextWidth() const;     // of the laid-out text, wider than the box when a word is
    double getTextHeight() const;
    int getLineCount() const;
    void invalidate();

    /// Draws with the box's top left corner at (x, y).
    void render(IGContext& context, double x, double y, double scaleX, double scaleY, double rotation,
                const GColor& color, GBlendMode blend = GBlendMode::NORMAL);

private:
    std::string _text;
    Ref<GTextureFont> _font;
    Ref<GTextFormat> _format;
    double _fontScale = 1, _width = 0, _height = 0, _lineSpace = 0;
    bool _wordWrap = false, _autoSize = false;
    GHAlignType _hAlign = GHAlignType::LEFT;
    GVAlignType _vAlign = GVAlignType::TOP;
};
