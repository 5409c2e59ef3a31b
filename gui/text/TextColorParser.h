#pragma once
#include "engine/text/GTextFormat.h"
#include <string>
#include <vector>

/// One coloured run of a text: characters from `startIndex` up to, but without, `endIndex`.
struct IndexColorData {
    uint32_t color = 0; // 0xRRGGBB
    int startIndex = 0;
    int endIndex = 0; // -1: its tag was never closed, so it runs to the end
};

/// A text without its markup, and the colours that the markup meant.
struct TextColorParserResult {
    std::string Text;
    std::vector<IndexColorData> Colors;
    Ref<GTextFormat> Format; // only from `process`
};

/// Reads colours written as `<color 0xFF3333>red</color>`. Texts come from other players too: broken markup costs
/// colours at most.
class TextColorParser {
public:
    static TextColorParserResult getColorValues(const std::string& text);
    /// The written colours are made for dark backgrounds: the known ones give way to their readable twins.
    static std::vector<IndexColorData> processColors(const std::vector<IndexColorData>& colors);
    static Ref<GTextFormat> getTextFormat(const std::vector<IndexColorData>& colors, GTextFormat* defaultFormat,
                                          uint32_t defaultColor);
    static TextColorParserResult process(const std::string& text, GTextFormat* defaultFormat, uint32_t defaultColor);
};
