#pragma once
#include <string>
#include <string_view>

/// Numbers as screens show them.
class NumberFormatUtil {
public:
    /// 1234.5 with 2 digits: "1 234.50", without trailing zeros "1 234.5". Digits are cut, never rounded.
    static std::string formatNumber(double value, int fractionalDigits, bool trailingZeros);
    static std::string toInteger(double num) { return formatNumber(num, 0, true); }
    static std::string shorty(double value, bool roundDown = false); // 1234: "1.3K"
    static std::string groupNumberDigits(const std::string& digits, int groupByCount);
    static std::string formatFractionalPart(const std::string& fractionalValue, int fractionalDigitCount,
                                            bool trailingZeros);
    static std::string padInt(int value, int z = 0);
    static std::string padString(const std::string& value, int z = 0);
};

class StringUtils {
public:
    static bool containsString(std::string_view target, std::string_view search, bool ignoreCase = true);
    static bool endsWith(std::string_view target, std::string_view search, bool ignoreCase = true);
    static std::string replaceFirst(const std::string& text, const std::string& search, const std::string& replace);
    static std::string capitalizeString(const std::string& p_text); // "mINE": "Mine"
};
