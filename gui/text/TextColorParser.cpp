/*
 * Takes colour tags out of a text and turns them into a text format. The tags become runs with a
 * start and an end, counted in characters of the text that is left. When the format is made, some
 * written colours are replaced by others from a table. `process` does it all at once, while a
 * caller that has to shift the runs in between can take the two steps itself.
 */
#include "gui/text/TextColorParser.h"
#include "base/Numbers.h"
#include <algorithm>
#include <charconv>
#include <utility>

namespace {

constexpr std::string_view OPEN = "<color", CLOSE = "</color>";
constexpr size_t OPEN_LENGTH = 16; // <color 0xRRGGBB>

// Pairs of the written and the shown colour; one that is not listed stays as it is.
constexpr std::pair<uint32_t, uint32_t> SHOWN[] = {
    {0x0000FF, 0x0500D3}, {0x003CFF, 0x0500D3}, {0x0040FF, 0x0500D3}, {0x01BCFF, 0x0500D3}, {0x04B431, 0x04B431},
    {0x07F7F3, 0x07E3F7}, {0x08F200, 0x04B431}, {0x22E404, 0x04B431}, {0x33FF00, 0x04B431}, {0x3DD821, 0x04B431},
    {0x83FF00, 0x04B431}, {0xBF00FF, 0x8904B1}, {0xCC11CC, 0x8904B1}, {0xF5F500, 0xFFD200}, {0xFF00F0, 0x8904B1},
    {0xFF3333, 0xFF0000}, {0xFFAA00, 0xFF9600}, {0xFFDC00, 0xFFD200}, {0xFFF700, 0xFFD200}, {0xFFFF00, 0xFFD200},
    {0xFFFFFF, 0xCDCDCD}};

/// Characters before a byte of the text, as the letters of a format are counted.
int characterAt(const std::string& text, size_t byte) {
    // Skips the continuation bytes of UTF-8, so "ž " has three bytes but counts as 2.
    return int(std::count_if(text.begin(), text.begin() + byte, [](char c) { return (c & 0xC0) != 0x80; }));
}

// Hexadecimal after "0x", otherwise decimal. Digits that cannot be read to the end, as in
// "0xZZZZZZ", give 0, which is black.
uint32_t readColor(std::string_view text) {
    uint32_t color = 0;
    if (text.starts_with("0x")) {
        const char* end = text.data() + text.size();
        auto [stop, error] = std::from_chars(text.data() + 2, end, color, 16);
        return error == std::errc() && stop == end ? color : 0;
    }
    return uint32_t(parseInt(text).value_or(0));
}

} // namespace

TextColorParserResult TextColorParser::getColorValues(const std::string& text) {
    TextColorParserResult result{text, {}, {}};
    std::string& left = result.Text;
    // Each round removes an opening tag, so the search can begin at the front again and still
    // ends.
    for (size_t start; (start = left.find(OPEN)) != std::string::npos;) {
        IndexColorData run;
        // The length is checked first, since `substr` throws when a tag cut short ends before its
        // colour.
        run.color = left.size() >= start + OPEN_LENGTH ? readColor(std::string_view(left).substr(start + 7, 8)) : 0;
        run.startIndex = characterAt(left, start);
        // Erasing stops at the end of the text, so a tag that is cut short vanishes with all that
        // follows it.
        left.erase(start, OPEN_LENGTH);
        size_t end = left.find(CLOSE);
        run.endIndex = end == std::string::npos ? -1 : characterAt(left, end);
        if (end != std::string::npos) left.erase(end, CLOSE.size());
        result.Colors.push_back(run);
    }
    return result;
}

std::vector<IndexColorData> TextColorParser::processColors(const std::vector<IndexColorData>& colors) {
    // Works on a copy, so the runs of the caller keep the colours as written.
    std::vector<IndexColorData> shown = colors;
    for (IndexColorData& run : shown)
        for (auto [written, replacement] : SHOWN)
            if (run.color == written) {
                run.color = replacement;
                break;
            }
    return shown;
}

Ref<GTextFormat> TextColorParser::getTextFormat(const std::vector<IndexColorData>& colors, GTextFormat* defaultFormat,
                                                uint32_t defaultColor) {
    // Without runs the caller gets the default format itself, not a copy, and null if it gave
    // null.
    if (colors.empty()) return defaultFormat;
    Ref<GTextFormat> format = make<GTextFormat>();
    for (const IndexColorData& run : processColors(colors)) {
        // The written colours have no alpha, so it is added here; `defaultColor` has to bring its
        // own.
        format->setIndexColor(run.startIndex, 0xFF000000 | run.color);
        format->setIndexColor(run.endIndex, defaultColor);
    }
    return format;
}

TextColorParserResult TextColorParser::process(const std::string& text, GTextFormat* defaultFormat,
                                               uint32_t defaultColor) {
    TextColorParserResult result = getColorValues(text);
    result.Format = getTextFormat(result.Colors, defaultFormat, defaultColor);
    return result;
}
