#pragma once
#include "base/Object.h"
#include <string>

class GUIElement;
class GUIFontSkin;

/// Tells how much room texts take in the letters of a skin. No element changes by it.
class TextRuler {
public:
    explicit TextRuler(const GUIFontSkin* font, double lineOffset = 0); // without a font nothing takes room
    ~TextRuler();
    std::string reduce(const std::string& text, double width); // ends in "..." when it had to be cut
    int heightOfParagraph(const std::string& text, double width); // when it wraps at blanks
    int height(const std::string& text, double width); // of several paragraphs

private:
    void measure(const std::string& text);
    Ref<GUIElement> _element;
    double _lineOffset;
    int _width = 0, _height = 0; // of the last one measured
};
