#include "base/Numbers.h"
#include <charconv>
#include <cmath>
#include <limits>

int32_t truncToInt(double value) {
    if (std::isnan(value)) return 0;
    if (value >= 2147483647.0) return std::numeric_limits<int32_t>::max();
    if (value <= -2147483648.0) return std::numeric_limits<int32_t>::min();
    return int32_t(value);
}

int32_t roundHalfUp(double value) { return truncToInt(std::floor(value + 0.5)); }

std::string formatNumber(int64_t value) {
    char text[24];
    return std::string(text, std::to_chars(text, text + sizeof text, value).ptr);
}

std::string formatNumber(int value) { return formatNumber(int64_t(value)); }

std::string formatNumber(double value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    // to_chars would print 3000000000 as 3e+09.
    if (value == std::floor(value) && std::abs(value) < 1e15) return formatNumber(int64_t(value));
    char text[64];
    return std::string(text, std::to_chars(text, text + sizeof text, value).ptr);
}

std::string formatFixed(double value, int decimals) {
    char text[400];
    auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, decimals);
    return end.ec == std::errc() ? std::string(text, end.ptr) : formatNumber(value);
}

namespace {

bool isBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

std::string_view trimmed(std::string_view text) {
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
    return text;
}

/// Takes sign, parentheses and group commas away; false when they don't belong together.
bool strip(std::string_view text, std::string& digits, bool& negative) {
    text = trimmed(text);
    negative = false;
    if (text.size() >= 2 && text.front() == '(' && text.back() == ')') {
        negative = true;
        text = trimmed(text.substr(1, text.size() - 2));
    } else if (!text.empty() && (text.front() == '-' || text.front() == '+')) {
        negative = text.front() == '-';
        text = trimmed(text.substr(1));
    } else if (!text.empty() && (text.back() == '-' || text.back() == '+')) {
        negative = text.back() == '-';
        text = trimmed(text.substr(0, text.size() - 1));
    }
    if (text.empty() || (text.front() != '.' && (text.front() < '0' || text.front() > '9'))) return false;
    bool fraction = false;
    for (char c : text) {
        if (c == '.') fraction = true;
        if (c == ',' && !fraction) continue;
        digits += c;
    }
    return true;
}

} // namespace

std::optional<double> parseNumber(std::string_view text) {
    std::string digits;
    bool negative;
    if (!strip(text, digits, negative)) return std::nullopt;
    double value = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    if (end != digits.data() + digits.size() || (error != std::errc() && error != std::errc::result_out_of_range))
        return std::nullopt;
    return negative ? -value : value;
}

std::optional<int32_t> parseInt(std::string_view text) {
    std::string digits;
    bool negative;
    if (!strip(text, digits, negative)) return std::nullopt;
    int64_t value = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    if (end != digits.data() + digits.size() || error != std::errc()) return std::nullopt;
    if (negative) value = -value;
    if (value > std::numeric_limits<int32_t>::max() || value < std::numeric_limits<int32_t>::min()) return std::nullopt;
    return int32_t(value);
}
