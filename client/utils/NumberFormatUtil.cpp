/*
 * Numbers are formatted by working on their decimal text: formatNumber() splits it at the point,
 * groups the whole part in threes and cuts the fraction to length. shorty() scales large values
 * first and then uses the same path. The `::formatNumber` called here is the global function that
 * supplies the plain text.
 */
#include "client/utils/NumberFormatUtil.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include <cmath>

std::string NumberFormatUtil::groupNumberDigits(const std::string& digits, int groupByCount) {
    std::string text = digits;
    // Goes from right to left, so an inserted space doesn't shift the places still to come:
    // "1234567" is split at 4, then at 1, into "1 234 567".
    for (int at = int(digits.size()) - groupByCount; at > 0; at -= groupByCount)
        if (!(at == 1 && digits[0] == '-')) text.insert(size_t(at), " "); // none behind a sign
    return text;
}

std::string NumberFormatUtil::formatFractionalPart(const std::string& value, int count, bool trailingZeros) {
    if (count <= 0) return "";
    // Digits are cut, not rounded: "987" with a count of 2 gives "98". With trailingZeros "5"
    // becomes "50".
    std::string text = value.substr(0, size_t(count));
    if (trailingZeros) text.append(size_t(count) - text.size(), '0');
    return text;
}

std::string NumberFormatUtil::formatNumber(double value, int fractionalDigits, bool trailingZeros) {
    std::vector<std::string> parts = split(::formatNumber(value), ".");
    std::string text = groupNumberDigits(parts[0], 3);
    // A whole number gets a point only with trailingZeros: 5 with two digits is then "5.00",
    // otherwise "5".
    if (fractionalDigits < 1 || (!trailingZeros && parts.size() < 2)) return text;
    return text + "." + formatFractionalPart(parts.size() > 1 ? parts[1] : "", fractionalDigits, trailingZeros);
}

std::string NumberFormatUtil::shorty(double value, bool roundDown) {
    // Rounds to a tenth of the suffix's unit. For 1250 the count is 12.5, which gives "1.2K"
    // rounded down and "1.3K" rounded up.
    auto tenths = [&](double unit) {
        double count = value / unit;
        return formatNumber((roundDown ? std::floor(count) : std::ceil(count)) / 10, 1, false);
    };
    if (value >= 1000000) return tenths(100000) + "M";
    if (value >= 1000) return tenths(100) + "K";
    // Negative values end up here too, whatever their size, and get no suffix.
    return formatNumber(value, 1, false);
}

std::string NumberFormatUtil::padInt(int value, int z) { return padString(::formatNumber(value), z); }
std::string NumberFormatUtil::padString(const std::string& value, int z) { return padLeft(value, '0', z); }

bool StringUtils::containsString(std::string_view target, std::string_view search, bool ignoreCase) {
    return ignoreCase ? contains(toLowerCase(target), toLowerCase(search)) : contains(target, search);
}

bool StringUtils::endsWith(std::string_view target, std::string_view search, bool ignoreCase) {
    // The tail is as long as `search`, so containing it means being equal to it.
    return containsString(target.size() > search.size() ? target.substr(target.size() - search.size()) : target, search,
                          ignoreCase);
}

std::string StringUtils::replaceFirst(const std::string& text, const std::string& search, const std::string& replace) {
    // An empty `search` is found at 0, which puts the replacement in front of the text.
    size_t at = text.find(search);
    return at == std::string::npos ? text : text.substr(0, at) + replace + text.substr(at + search.size());
}

std::string StringUtils::capitalizeString(const std::string& p_text) {
    // The rest is put in lower case as well: "hELLO" becomes "Hello".
    return toUpperCase(utf16Substring(p_text, 0, 1)) + toLowerCase(utf16Substring(p_text, 1));
}
