/*
 * Makes text from players fit for display in three steps: it is cleaned to one line, guarded
 * against being read as key or markup, and then fitted into an element's box. Fitting shrinks the
 * letters first and drops letters from the end if that wasn't enough. The guards are put on anew
 * after every cut, so cuts are made in the clean text and not in the guarded one.
 */
#include "gui/text/WrittenText.h"
#include "base/Letters.h"
#include "base/Text.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"

namespace {

constexpr const char *BREAK = "\xE2\x80\x8B", *CUT = "..."; // U+200B: a line may end here
constexpr size_t LONG_WORD = 16; // letters; shorter ones stay whole
constexpr double SMALLEST_LINE = 0.6, SMALLEST_PARAGRAPH = 0.5, STEP = 0.94; // of the usual letters

// Read from the origin of the skin where it has one, as an earlier text may have shrunk the skin
// itself.
double usualScale(const GUIFontSkin& font) {
    auto* origin = dynamic_cast<GUIFontSkin*>(font.getOrigin());
    return (origin ? *origin : font).getFontScale();
}

double boxOf(double preferred, double laidOut) { return preferred > 0 ? preferred : laidOut; }

/// Is it small enough for its box?
bool fits(const GUIFontSkin& font, double width, double height) {
    // One unit of tolerance on both sides. Height matters just for wrapped text in a box that has
    // a height.
    const GTextureTextRenderer& letters = font.getTextRenderer();
    return letters.getTextWidth() <= width + 1 &&
           (!font.isWordWrap() || height <= 0 || letters.getTextHeight() <= height + 1);
}

} // namespace

std::string cleanWritten(const std::string& text, int longest) {
    std::string clean;
    int count = 0;
    bool isApart = false; // blanks count as one
    for (uint32_t code : codePoints(joinAccents(text))) {
        Letter kind = kindOfLetter(code);
        if (kind == Letter::NOTHING) continue;
        if (kind == Letter::BLANK) {
            // The blank is written together with the next letter, so none stands at the beginning
            // or the end.
            isApart = !clean.empty();
            continue;
        }
        // A waiting blank counts too: with 12 allowed, "twelve letters" ends as "twelve lette".
        if (longest > 0 && count + isApart >= longest) break;
        if (isApart) clean += ' ';
        clean += fromCodePoint(code);
        count += 1 + isApart;
        isApart = false;
    }
    return clean;
}

std::string asWritten(const std::string& text) {
    std::vector<std::string> words = split(text, " ");
    for (std::string& word : words) {
        std::vector<uint32_t> codes = codePoints(word);
        if (codes.size() <= LONG_WORD) continue;
        word.clear();
        for (uint32_t code : codes) word += (word.empty() ? "" : BREAK) + fromCodePoint(code);
    }
    std::string whole = replaceAll(join(words, " "), "<", std::string("<") + BREAK); // no markup begins there
    return (text.starts_with("#") ? BREAK : "") + whole; // "#KEY" would stand for another text
}

void showWritten(GUIElement* element, const std::string& text, int longest) {
    if (!element) return;
    std::string clean = cleanWritten(text, longest);
    element->setModel(asWritten(clean));
    auto* font = dynamic_cast<GUIFontSkin*>(element->getSkin());
    double width = boxOf(element->getPreferredWidth(), element->getFinalWidth());
    double height = boxOf(element->getPreferredHeight(), element->getFinalHeight());
    if (!font || width <= 0) return;
    double usual = usualScale(*font), smallest = usual * (font->isWordWrap() ? SMALLEST_PARAGRAPH : SMALLEST_LINE);
    font->getTextRenderer().setWidth(width);
    // Back to the usual size first, or a short text would inherit the small letters of a long one.
    font->setFontScale(usual);
    // The last step may pass the limit: from scale 1, a single line goes 0.61, then 0.573, and
    // stops there.
    while (!fits(*font, width, height) && font->getFontScale() > smallest)
        font->setFontScale(font->getFontScale() * STEP);
    std::vector<uint32_t> codes = codePoints(clean);
    while (!fits(*font, width, height) && !codes.empty()) {
        // Rounds down, so each pass loses at least one letter and the loop ends, at worst with the
        // dots alone.
        codes.resize(codes.size() * 9 / 10);
        std::string cut;
        for (uint32_t code : codes) cut += fromCodePoint(code);
        element->setModel(asWritten(trim(cut) + CUT));
    }
}
