/*
 * Finds the room a text needs by giving it to a hidden element and reading the minimum size of
 * that element's skin. Each measurement overwrites the width and height of the last one, so a
 * method has to use them before it measures again.
 */
#include "gui/text/TextRuler.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include <algorithm>

TextRuler::TextRuler(const GUIFontSkin* font, double lineOffset)
    : _element(make<GUIElement>()), _lineOffset(lineOffset) {
    // Without a font the element gets no skin: widths are 0 and heights are just the line offset.
    if (!font) return;
    // A copy, so that switching on auto size and switching off word wrap leaves the caller's skin
    // as it was.
    Ref<GUISkin> skin = const_cast<GUIFontSkin*>(font)->clone();
    auto& letters = static_cast<GUIFontSkin&>(*skin);
    letters.setAutoSize(true);
    letters.setWordWrap(false);
    _element->setSkin(skin);
}

TextRuler::~TextRuler() = default;

void TextRuler::measure(const std::string& text) {
    _element->setModel(text);
    const GUISkin* skin = _element->getSkin();
    _width = skin ? truncToInt(skin->getMinWidth()) : 0;
    _height = truncToInt(_lineOffset + (skin ? skin->getMinHeight() : 0));
}

std::string TextRuler::reduce(const std::string& text, double width) {
    std::string candidate;
    int length = utf16Length(text);
    for (int i = length; i > 0; --i) {
        // Lengths count UTF-16 units. When nothing fits, the first unit with its dots is still
        // returned.
        candidate = i < length ? utf16Substring(text, 0, i) + "..." : text;
        measure(candidate);
        if (_width < width) break;
    }
    return candidate;
}

int TextRuler::heightOfParagraph(const std::string& text, double width) {
    measure("");
    int total = _height, line = _height;
    double remaining = width;
    for (size_t start = 0, end; start < text.size(); start = end) {
        end = std::min(text.find(' ', start), text.size() - 1) + 1;
        measure(text.substr(start, end - start) + " ");
        if (remaining >= _width) {
            remaining -= _width;
            line = std::max(line, _height);
        } else {
            // At width 100, words of 60, 30 and 50 leave 40, then 10, then wrap and leave 50. A
            // word wider than the line leaves less than nothing, so the next one wraps too.
            remaining = width - _width;
            total += std::max(line, _height);
            line = 0;
        }
    }
    return total;
}

int TextRuler::height(const std::string& text, double width) {
    int total = 0;
    for (const std::string& paragraph : split(text, "\n")) total += heightOfParagraph(paragraph, width);
    return total;
}
