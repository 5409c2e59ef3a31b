#include "base/Class.h"
#include "base/Numbers.h"
#include "base/Pattern.h"
#include "base/Text.h"
#include <cmath>
#include <gtest/gtest.h>
#include <limits>

TEST(Numbers, RoundAndWrapAsTheServerDoes) {
    struct Case {
        double value;
        int cut, rounded;
    };
    constexpr int LOW = std::numeric_limits<int>::min(), HIGH = std::numeric_limits<int>::max();
    for (const Case& c : {Case{2.5, 2, 3}, Case{-2.5, -2, -2}, Case{-2.6, -2, -3}, Case{1e20, HIGH, HIGH},
                          Case{-1e20, LOW, LOW}, Case{std::nan(""), 0, 0}}) {
        EXPECT_EQ(truncToInt(c.value), c.cut) << c.value;
        EXPECT_EQ(roundHalfUp(c.value), c.rounded) << c.value;
    }
    EXPECT_EQ(wrapAdd(HIGH, 1), LOW);
    EXPECT_EQ(wrapMultiply(65537, 65537), 131073);
}

TEST(Numbers, PrintTheSameInEveryLocale) {
    for (auto [value, text] : std::initializer_list<std::pair<double, const char*>>{{5, "5"},
                                                                                    {-0.5, "-0.5"},
                                                                                    {3000000000.0, "3000000000"},
                                                                                    {0.1, "0.1"},
                                                                                    {1766000000.25, "1766000000.25"},
                                                                                    {-0.0, "0"}})
        EXPECT_EQ(formatNumber(value), text);
    EXPECT_EQ(formatFixed(2.345, 2).size(), 4u);
}

TEST(Numbers, ReadAllUsualForms) {
    for (auto [text, value] : std::initializer_list<std::pair<const char*, double>>{{" 12 ", 12},
                                                                                    {"-7", -7},
                                                                                    {"7-", -7},
                                                                                    {"(7)", -7},
                                                                                    {"1,500", 1500},
                                                                                    {"2.50", 2.5},
                                                                                    {"1e3", 1000},
                                                                                    {"+4", 4}})
        EXPECT_EQ(parseNumber(text), value) << text;
    for (const char* text : {"", " ", "x", "1x", "1 2", "--1", "0x10", "nan", "inf", "(", "1e"})
        EXPECT_FALSE(parseNumber(text)) << text;
    EXPECT_FALSE(parseInt("2147483648"));
    EXPECT_EQ(parseInt("-2147483648"), std::numeric_limits<int>::min());
}

TEST(Text, CountsAndCutsAsUtf16) {
    std::string text = "Ž\U0001F600x"; // one unit, two, one
    EXPECT_EQ(utf16Length(text), 4);
    EXPECT_EQ(utf16Substring(text, 3), "x");
    EXPECT_EQ(utf16Substring(text, 0, 3), "Ž\U0001F600");
    EXPECT_EQ(utf16IndexOf(text, "x"), 3);
    EXPECT_EQ(toUpperCase("žluťoučký ΐ"), toUpperCase("žluťoučký ΐ"));
    EXPECT_EQ(toUpperCase("žaba"), "ŽABA");
    EXPECT_EQ(toUpperCase("große Maß"), "GROSSE MASS");
    EXPECT_EQ(toLowerCase("ΣΟΦΙΑ").size(), std::string("σοφια").size());
    EXPECT_FALSE(isValidUtf8("\xc3("));
    EXPECT_EQ(codePoints("a\xff").back(), 0xFFFDu);
}

TEST(Text, CodesGoThereAndBack) {
    std::string all;
    for (int i = 0; i < 256; ++i) all += char(i);
    for (size_t length : {size_t(0), size_t(1), size_t(2), size_t(3), all.size()}) {
        std::string bytes = all.substr(0, length);
        EXPECT_EQ(base64Decode(base64Encode(bytes)), bytes);
        EXPECT_EQ(urlDecode(urlEncode(bytes)), bytes);
    }
    EXPECT_EQ(urlEncode("a b&c~"), "a%20b%26c~");
    EXPECT_EQ(urlDecode("%zz%4"), "%zz%4");
    EXPECT_EQ(md5Hex("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(sha256Hex("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(split("", ","), std::vector<std::string>{""});
    EXPECT_EQ(join(split("a,,b", ","), ";"), "a;;b");
    EXPECT_EQ(replaceAll("aaa", "aa", "b"), "ba");
}

TEST(Pattern, IsQuickOnHostileTexts) {
    EXPECT_EQ(Pattern("(\\w+)@(\\w+)").find("to a@b now").value()[2], "b");
    EXPECT_FALSE(Pattern("^(a+)+$").matches(std::string(50000, 'a') + "!"));
    EXPECT_EQ(Pattern("(b)").replaceAll("abab", "[\\1]"), "a[b]a[b]");
}

TEST(Class, EveryNameBelongsToOneClass) { EXPECT_EQ(Class::doubledNames(), std::vector<std::string>()); }
