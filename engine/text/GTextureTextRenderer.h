#pragma once
#include "engine/context/IGContext.h"
#include "engine/text/GTextFormat.h"
#include "engine/text/GTextureFont.h"
#include <string>

enum class GVAlignType { TOP, MIDDLE, BOTTOM };
enum class GHAlignType { LEFT, CENTER, RIGHT };

/// Lays out and draws one text. Sizes are right on the next read after a change, and cheap to read: fitting a text into
/// a box asks a hundred times in a row.
class GTextureTextRenderer : public Object {
public:
    const std::string& getText() const { return _text; }
    void setText(const std::string& value);
    GTextureFont* getTextureFont() const { return _font.get(); }
    void setTextureFont(GTextureFont* value); // null: nothing is drawn
    double getFontScale() const { return _fontScale; }
    void setFontScale(double value);
    bool isWordWrap() const { return _wordWrap; }
    void setWordWrap(bool value);
    /// On: the text's natural size, without wrapping. Off: laid out in the box of `width` and `height`, 0 = no limit.
    bool isAutoSize() const { return _autoSize; }
    void setAutoSize(bool value);
    double getWidth() const { return _autoSize ? getTextWidth() : _width; }
    void setWidth(double value);
    double getHeight() const { return _autoSize ? getTextHeight() : _height; }
    void setHeight(double value) { _height = value; }
    double getLineSpace() const { return _lineSpace; }
    void setLineSpace(double value) { _lineSpace = value; }
    GHAlignType getHAlign() const { return _hAlign; }
    void setHAlign(GHAlignType value) { _hAlign = value; }
    GVAlignType getVAlign() const { return _vAlign; }
    void setVAlign(GVAlignType value) { _vAlign = value; }
    GTextFormat* getTextFormat() const { return _format.get(); }
    void setTextFormat(GTextFormat* value) { _format = value; } // recolours without a new layout
    /// Reads <b>, <u>, <font color="#RRGGBB"> and <a href="..."> from the text.
    void setUseMarkup(bool value);
    /// What the link under a point of the box says; "" for none.
    std::string getLinkAt(double x, double y) const;
    /// The letter behind a point of the box; beyond the text that of its nearest line.
    size_t getLetterAt(double x, double y) const;

    double getTextWidth() const; // of the laid-out text, wider than the box when a word is
    double getTextHeight() const; // an empty text is one line high
    int getLineCount() const;
    void invalidate();

    /// Draws with the box's top left corner at (x, y).
    /// Letters whose colour a format or the markup names are tinted by `marked` in place of `color`, if it is given.
    void render(IGContext& context, double x, double y, double scaleX, double scaleY, double rotation,
                const GColor& color, GBlendMode blend = GBlendMode::NORMAL, const GColor* marked = nullptr);

protected:
    void onDispose() override;

private:
    struct Letter {
        const GTextureFont::Char* glyph; // null: a blank, a line's end, or one that the font lacks
        uint32_t code;
        double x; // from the text's start, at scale 1, as if in one line
        double advance;
        int style; // index into the styles, -1: none
    };
    struct Line {
        size_t first, last; // letters, without blanks that a break took
        double width;
    };
    struct Style {
        bool bold = false, underlined = false, colored = false;
        uint32_t color = 0;
        std::string link;
    };
    void read() const; // the text's letters
    void breakLines() const;
    void readMarkup(std::string& plain, std::vector<int>& styles) const;

    std::string _text;
    Ref<GTextureFont> _font;
    Ref<GTextFormat> _format;
    double _fontScale = 1, _width = 0, _height = 0, _lineSpace = 0;
    bool _wordWrap = false, _autoSize = false, _useMarkup = false;
    GHAlignType _hAlign = GHAlignType::LEFT;
    GVAlignType _vAlign = GVAlignType::TOP;

    mutable std::vector<Letter> _letters;
    mutable std::vector<Line> _lines;
    mutable std::vector<Style> _styles;
    mutable double _widest = 0; // at scale 1
    mutable bool _read = false, _broken = false;
};
