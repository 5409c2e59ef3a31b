#include "base/Letters.h"
#include "base/Text.h"
#include <cstdlib>
#include <utf8proc.h>

Letter kindOfLetter(uint32_t code) {
    if (code == '\n' || code == '\r' || code == '\t') return Letter::BLANK;
    switch (utf8proc_category(utf8proc_int32_t(code))) {
    case UTF8PROC_CATEGORY_LU:
    case UTF8PROC_CATEGORY_LL:
    case UTF8PROC_CATEGORY_LT:
    case UTF8PROC_CATEGORY_LM:
    case UTF8PROC_CATEGORY_LO: return Letter::LETTER;
    case UTF8PROC_CATEGORY_ND: return Letter::DIGIT;
    case UTF8PROC_CATEGORY_MN:
    case UTF8PROC_CATEGORY_MC:
    case UTF8PROC_CATEGORY_ME: return Letter::ACCENT;
    case UTF8PROC_CATEGORY_ZS:
    case UTF8PROC_CATEGORY_ZL:
    case UTF8PROC_CATEGORY_ZP: return Letter::BLANK;
    case UTF8PROC_CATEGORY_CC:
    case UTF8PROC_CATEGORY_CF:
    case UTF8PROC_CATEGORY_CS:
    case UTF8PROC_CATEGORY_CO:
    case UTF8PROC_CATEGORY_CN: return Letter::NOTHING;
    default: return Letter::SIGN;
    }
}

/// The library sorts the accents of each letter, in a time that grows with the square of their number.
std::string joinAccents(std::string_view text) {
    constexpr int MOST = 8; // accents on one letter; no language has more
    std::string whole; // broken bytes would end it
    int accents = 0;
    for (uint32_t code : codePoints(text)) {
        if (!code) continue; // the library stops there
        accents = kindOfLetter(code) == Letter::ACCENT ? accents + 1 : 0;
        if (accents <= MOST) whole += fromCodePoint(code);
    }
    utf8proc_uint8_t* joined = utf8proc_NFC(reinterpret_cast<const utf8proc_uint8_t*>(whole.c_str()));
    std::string result = joined ? reinterpret_cast<char*>(joined) : whole;
    std::free(joined);
    return result;
}
