#include "engine/text/GTextureTextRenderer.h"
#include "base/Text.h"
#include "engine/textures/GTextureManager.h"
#include <algorithm>
#include <cmath>
#include <cstdlib>

static constexpr uint32_t BREAK = 0x200B; // no sign: a long word may be parted here

void GTextureTextRenderer::setText(const std::string& value) {
    if (_text == value) return;
    _text = value;
    invalidate();
}

void GTextureTextRenderer::setTextureFont(GTextureFont* value) {
    if (_font == value) return;
    _font = value;
    invalidate();
}

void GTextureTextRenderer::setFontScale(double value) {
    if (_fontScale == value) return;
    _fontScale = value;
    _broken = false; // the letters stay as they are, only lines may break elsewhere
}

void GTextureTextRenderer::setWordWrap(bool value) {
    _wordWrap = value;
    _broken = false;
}

void GTextureTextRenderer::setAutoSize(bool value) {
    _autoSize = value;
    _broken = false;
}

void GTextureTextRenderer::setWidth(double value) {
    if (_width == value) return;
    _width = value;
    _broken = false;
}

void GTextureTextRenderer::setUseMarkup(bool value) {
    _useMarkup = value;
    invalidate();
}

void GTextureTextRenderer::invalidate() { _read = _broken = false; }

void GTextureTextRenderer::readMarkup(std::string& plain, std::vector<int>& styles) const {
    std::vector<int> open(1, -1);
    for (size_t i = 0; i < _text.size();) {
        size_t end = _text[i] == '<' ? _text.find('>', i) : std::string::npos;
        if (end == std::string::npos) {
            size_t next = std::min(_text.find('<', i + 1), _text.size());
            plain.append(_text, i, next - i);
            styles.resize(codePoints(plain).size(), open.back());
            i = next;
            continue;
        }
        std::string tag = _text.substr(i + 1, end - i - 1);
        i = end + 1;
        if (tag.starts_with("/")) {
            if (open.size() > 1) open.pop_back();
            continue;
        }
        Style style = open.back() >= 0 ? _styles[size_t(open.back())] : Style();
        if (tag == "b") style.bold = true;
        else if (tag == "u") style.underlined = true;
        else if (tag.starts_with("a ")) {
            size_t address = tag.find("href=\"");
            if (address != std::string::npos)
                style.link = tag.substr(address + 6, tag.find('"', address + 6) - address - 6);
            style.underlined = true;
        } else if (size_t at = tag.find('#'); tag.starts_with("font") && at != std::string::npos) {
            style.colored = true;
            style.color = 0xFF000000 | uint32_t(std::strtoul(tag.c_str() + at + 1, nullptr, 16));
        }
        open.push_back(int(_styles.size()));
        _styles.push_back(style);
    }
}

void GTextureTextRenderer::read() const {
    if (_read) return;
    _read = true;
    _broken = false;
    _letters.clear();
    _styles.clear();
    if (!_font) return;
    std::string plain;
    std::vector<int> styles;
    if (_useMarkup) readMarkup(plain, styles);
    std::vector<uint32_t> codes = codePoints(_useMarkup ? plain : _text);
    double x = 0, unit = _font->getUnit();
    for (size_t i = 0; i < codes.size(); ++i) {
        uint32_t code = codes[i];
        bool isSilent = code == '\n' || code == '\r' || code == BREAK;
        const GTextureFont::Char* glyph = isSilent ? nullptr : _font->getChar(int(code));
        if (!glyph && !isSilent && code > ' ') glyph = _font->getChar('?');
        double advance = glyph ? glyph->xAdvance * unit : 0;
        if (glyph && i + 1 < codes.size()) advance += _font->getKerning(int(code), int(codes[i + 1])) * unit;
        _letters.push_back({glyph, code, x, advance, i < styles.size() ? styles[i] : -1});
        x += advance;
    }
}

void GTextureTextRenderer::breakLines() const {
    read();
    if (_broken) return;
    _broken = true;
    _lines.clear();
    _widest = 0;
    double limit = _wordWrap && !_autoSize && _width > 0 && _fontScale > 0 ? _width / _fontScale + 1e-6 : 0;
    auto widthOf = [&](size_t first, size_t last) {
        return last > first ? _letters[last - 1].x + _letters[last - 1].advance - _letters[first].x : 0;
    };
    auto close = [&](size_t first, size_t last) {
        _lines.push_back({first, last, widthOf(first, last)});
        _widest = std::max(_widest, _lines.back().width);
    };
    size_t first = 0, blank = 0; // the line's start, and the last blank in it (0: none)
    size_t apart = 0; // the last place where a word may be parted
    bool hasBlank = false;
    for (size_t i = 0; i < _letters.size(); ++i) {
        uint32_t code = _letters[i].code;
        if (code == '\n' || code == '\r') {
            close(first, i);
            if (code == '\r' && i + 1 < _letters.size() && _letters[i + 1].code == '\n') ++i;
            first = i + 1;
            hasBlank = false;
            continue;
        }
        if (code == ' ') {
            blank = i;
            hasBlank = hasBlank || (i > first && _letters[i - 1].code != ' '); // no line of nothing but blanks
            continue;
        }
        if (limit <= 0 || widthOf(first, i + 1) <= limit) {
            if (code == BREAK) apart = i;
        } else if (hasBlank) {
            close(first, blank);
            first = blank + 1;
            hasBlank = false;
        } else if (apart > first) {
            close(first, apart);
            first = apart + 1;
        }
    }
    close(first, _letters.size());
}

double GTextureTextRenderer::getTextWidth() const {
    breakLines();
    return _widest * _fontScale;
}

double GTextureTextRenderer::getTextHeight() const {
    breakLines();
    if (!_font) return 0;
    double count = double(std::max<size_t>(1, _lines.size()));
    return (count * _font->getLineHeight() * _font->getUnit() + (count - 1) * _lineSpace) * _fontScale;
}

int GTextureTextRenderer::getLineCount() const {
    breakLines();
    return int(_lines.size());
}

std::string GTextureTextRenderer::getLinkAt(double x, double y) const {
    breakLines();
    if (!_font || _fontScale <= 0) return "";
    double lineHeight = (_font->getLineHeight() * _font->getUnit() + _lineSpace) * _fontScale;
    double top = (getHeight() - getTextHeight()) * int(_vAlign) / 2;
    double row = std::floor((y - top) / lineHeight);
    if (row < 0 || row >= double(_lines.size())) return "";
    const Line& line = _lines[size_t(row)];
    double left = (getWidth() - line.width * _fontScale) * int(_hAlign) / 2;
    for (size_t i = line.first; i < line.last; ++i) {
        double start = left + (_letters[i].x - _letters[line.first].x) * _fontScale;
        if (x >= start && x < start + _letters[i].advance * _fontScale && _letters[i].style >= 0)
            return _styles[size_t(_letters[i].style)].link;
    }
    return "";
}

size_t GTextureTextRenderer::getLetterAt(double x, double y) const {
    breakLines();
    if (!_font || _fontScale <= 0) return _letters.size();
    double lineHeight = (_font->getLineHeight() * _font->getUnit() + _lineSpace) * _fontScale;
    double top = (getHeight() - getTextHeight()) * int(_vAlign) / 2;
    const Line& line = _lines[size_t(std::clamp(std::floor((y - top) / lineHeight), 0.0, double(_lines.size() - 1)))];
    double left = (getWidth() - line.width * _fontScale) * int(_hAlign) / 2;
    auto middleOf = [&](size_t i) {
        return left + (_letters[i].x - _letters[line.first].x + _letters[i].advance / 2) * _fontScale;
    };
    size_t letter = line.first;
    while (letter < line.last && x > middleOf(letter)) ++letter;
    return letter;
}

void GTextureTextRenderer::render(IGContext& context, double x, double y, double scaleX, double scaleY, double rotation,
                                  const GColor& color, GBlendMode blend, const GColor* marked) {
    GTexture* page = _font ? _font->getTexture() : nullptr;
    if (!page) return;
    breakLines();
    double unit = _font->getUnit() * _fontScale, lineHeight = _font->getLineHeight() * unit + _lineSpace * _fontScale;
    double boxWidth = getWidth(), boxHeight = getHeight();
    if (boxWidth <= 0) boxWidth = getTextWidth();
    double top = boxHeight > 0 ? (boxHeight - getTextHeight()) * int(_vAlign) / 2 : 0;
    bool upright = rotation == 0;
    double s = std::sin(rotation), c = std::cos(rotation);
    GMatrix matrix{c * scaleX, s * scaleX, -s * scaleY, c * scaleY, x, y};
    auto put = [&](const GTexture& texture, const GRectangle& from, const GRectangle& to, const GColor& tint) {
        if (upright)
            context.drawRect(texture, from,
                             {x + to.x * scaleX, y + to.y * scaleY, to.width * scaleX, to.height * scaleY}, tint,
                             blend);
        else context.drawRectMatrix(texture, from, to, matrix, tint, blend);
    };

    const std::map<int, uint32_t>* colors = _format ? &_format->getColors() : nullptr;
    auto nextColor = colors ? colors->begin() : std::map<int, uint32_t>::const_iterator();
    if (!marked) marked = &color;
    GColor formatted;
    bool isFormatted = false;
    for (size_t row = 0; row < _lines.size(); ++row) {
        const Line& line = _lines[row];
        double left = (boxWidth - line.width * _fontScale) * int(_hAlign) / 2, lineTop = top + double(row) * lineHeight;
        for (size_t i = line.first; i < line.last; ++i) {
            while (colors && nextColor != colors->end() && nextColor->first <= int(i)) {
                uint32_t argb = nextColor++->second;
                isFormatted = true;
                formatted = {(argb >> 16 & 255) / 255.0, (argb >> 8 & 255) / 255.0, (argb & 255) / 255.0,
                             (argb >> 24) / 255.0};
            }
            const Letter& letter = _letters[i];
            const Style* style = letter.style >= 0 ? &_styles[size_t(letter.style)] : nullptr;
            GColor tint = isFormatted ? *marked * formatted : color;
            if (style && style->colored)
                tint = *marked * GColor{(style->color >> 16 & 255) / 255.0, (style->color >> 8 & 255) / 255.0,
                                        (style->color & 255) / 255.0, 1};
            double at = left + (letter.x - _letters[line.first].x) * _fontScale;
            if (style && style->underlined)
                put(*GTextureManager::getTexture("g2d_white"), {1, 1, 2, 2},
                    {at, lineTop + (_font->getBase() + 3) * unit, letter.advance * _fontScale, std::max(1.0, 3 * unit)},
                    tint);
            const GTextureFont::Char* g = letter.glyph;
            if (!g || g->width <= 0) continue;
            GRectangle to{at + g->xOffset * unit, lineTop + g->yOffset * unit, g->width * unit, g->height * unit};
            put(*page, {g->x, g->y, g->width, g->height}, to, tint);
            if (!style || !style->bold) continue;
            to.x += 2 * unit; // the same letter again, a little to the right
            put(*page, {g->x, g->y, g->width, g->height}, to, tint);
        }
    }
}

void GTextureTextRenderer::onDispose() {
    _font = nullptr;
    _format = nullptr;
    Object::onDispose();
}
