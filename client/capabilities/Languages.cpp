/*
 * Translates between English language names and two-letter codes by walking one table from the top
 * and taking the first match. Several names may share a code, so the way back is not always the
 * same: "Chinese Traditional" gives "zh", and "zh" gives "Chinese". The order of rows with the
 * same code therefore matters, and a further name for a known code belongs below the first one.
 * Both directions compare exactly, with upper and lower case kept apart.
 */
#include "client/capabilities/Languages.h"
#include <utility>

namespace {
// The first name of a code is the one that a device tells.
constexpr std::pair<std::string_view, std::string_view> LANGUAGES[] = {{"Afrikaans", "af"},
                                                                       {"Arabic", "ar"},
                                                                       {"Basque", "eu"},
                                                                       {"Belarusian", "be"},
                                                                       {"Bulgarian", "bg"},
                                                                       {"Catalan", "ca"},
                                                                       {"Chinese", "zh"},
                                                                       {"Chinese Simplified", "zh"},
                                                                       {"Chinese Traditional", "zh"},
                                                                       {"ChineseSimplified", "zh"},
                                                                       {"ChineseTraditional", "zh"},
                                                                       {"Czech", "cs"},
                                                                       {"Danish", "da"},
                                                                       {"Dutch", "nl"},
                                                                       {"English", "en"},
                                                                       {"Estonian", "et"},
                                                                       {"Faroese", "fo"},
                                                                       {"Finnish", "fi"},
                                                                       {"French", "fr"},
                                                                       {"German", "de"},
                                                                       {"Greek", "el"},
                                                                       {"Hebrew", "he"},
                                                                       {"Hungarian", "hu"},
                                                                       {"Icelandic", "is"},
                                                                       {"Indonesian", "id"},
                                                                       {"Italian", "it"},
                                                                       {"Japanese", "ja"},
                                                                       {"Korean", "ko"},
                                                                       {"Latvian", "lv"},
                                                                       {"Lithuanian", "lt"},
                                                                       {"Norwegian", "no"},
                                                                       {"Polish", "pl"},
                                                                       {"Portuguese", "pt"},
                                                                       {"Romanian", "ro"},
                                                                       {"Russian", "ru"},
                                                                       {"Serbo-Croatian", "sh"},
                                                                       {"Slovak", "sk"},
                                                                       {"Slovenian", "sl"},
                                                                       {"Spanish", "es"},
                                                                       {"Swedish", "sv"},
                                                                       {"Thai", "th"},
                                                                       {"Turkish", "tr"},
                                                                       {"Ukrainian", "uk"},
                                                                       {"Vietnamese", "vi"}};
} // namespace

// The name must be spelled as in the table: "English" gives "en", while "english" and "English "
// give an empty text. Both "Chinese Simplified" and "ChineseSimplified" are listed because spaces
// count too.
std::string Languages::getCode(std::string_view name) {
    // The table's views point at string literals, which live as long as the program; the result is
    // still a copy of its own that the caller may keep or change.
    for (const auto& [language, code] : LANGUAGES)
        if (language == name) return std::string(code);
    // The same answer comes for "Unknown", which is not in the table, so a failed getName fed back
    // in here stays recognisable as a failure.
    return "";
}

// Accepts longer locale codes, since just the first two characters are compared: "en-US" and
// "pt_BR" give "English" and "Portuguese". Codes in capitals, such as "EN", find nothing.
std::string Languages::getName(std::string_view code) {
    // Taking substr from position 0 is valid even for an empty code. It then yields an empty text,
    // which equals no code in the table, so the loop runs through; a single letter ends the same
    // way.
    for (const auto& [language, known] : LANGUAGES)
        if (known == code.substr(0, 2)) return std::string(language);
    // Unlike getCode, a miss gives a word and not an empty text, so callers have to compare with
    // "Unknown" to notice it.
    return "Unknown";
}
