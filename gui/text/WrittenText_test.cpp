#include "base/Text.h"
#include "gui/text/WrittenText.h"
#include <gtest/gtest.h>

TEST(WrittenText, isOneLineOfSignsThatCanBeSeen) {
    struct Case {
        std::string text, clean;
    };
    for (const Case& c : {Case{"  Deep \n\n Diggers\t", "Deep Diggers"},
                          {"e\xCC\x81t\xC3\xA9", "\xC3\xA9t\xC3\xA9"}, // an accent of its own
                          {"\xC2\xAD\xC2\xAD\xE2\x80\x8B\xEF\xBB\xBF", ""}, // soft hyphens and signs without width
                          {"ab\x07"
                           "c\xE2\x80\xAE"
                           "d",
                           "abcd"},
                          {"twelve letters", "twelve lette"}})
        EXPECT_EQ(cleanWritten(c.text, 12), c.clean) << c.text;
}

/// It would take minutes, and the game stand still, if all of them had to be put in order.
TEST(WrittenText, hasNoMountainOfAccents) {
    std::string text = "a";
    for (int i = 0; i < 250000; ++i) {
        text += "\u0301\u0316"; // above and below in turn
        if (i % 4 == 3) text += '\0'; // nothing, and no letter to begin anew on
    }
    EXPECT_EQ(utf16Length(cleanWritten(text)), 8) << "the first stands on its letter, seven more beside it";
}

TEST(WrittenText, isNoKeyAndNoMarkup) {
    EXPECT_FALSE(asWritten("#GUI0022").starts_with("#"));
    EXPECT_EQ(asWritten("<color 0x000000>Nobody").find("<color"), std::string::npos);
    EXPECT_EQ(asWritten("a short text"), "a short text");
    EXPECT_NE(asWritten(std::string(40, 'w')), std::string(40, 'w')) << "its line may end within it";
}
