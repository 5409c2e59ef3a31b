/*
 * Checks the markup parser alone and the labels together with real skins, fonts and renderers. The
 * fixture registers a font whose characters all have the same advance, so the widths in the tests
 * can be worked out by counting characters. Each label test builds an element with a fixed box,
 * puts a label on it and then reads the scale from the skin or the measures from the label or the
 * renderer.
 */
#include "engine/Engine.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/text/GFontManager.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include "gui/text/GUITextLabel.h"
#include <gtest/gtest.h>

namespace {

struct Labels : testing::Test {
    Labels() {
        GTexture* page = GTextureManager::createTexture("letters", *make<GBitmap>(16, 16));
        std::string fnt = "<font><info size=\"32\"/><common lineHeight=\"40\" base=\"30\"/><chars>";
        // The printable ASCII characters, each with an advance of 10, so nine characters take
        // about 90 at scale 1.
        for (int code = 32; code < 127; ++code)
            fnt += "<char id=\"" + std::to_string(code) +
                   "\" x=\"0\" y=\"0\" width=\"8\" height=\"8\" xoffset=\"0\" yoffset=\"0\" xadvance=\"10\"/>";
        GFontManager::createTextureFont("letters", page, fnt + "</chars></font>");
    }
    // The fonts go before the textures, because the font was made on the page.
    ~Labels() override {
        Engine::instance().disposeAll();
        GFontManager::disposeAll();
        GTextureManager::disposeAll();
    }
    // The wrapping must be set before a label is made, since the label reads it from the skin when
    // it takes its text.
    Ref<GUIElement> box(double width, double height, bool wrap) {
        Ref<GUIFontSkin> skin = make<GUIFontSkin>("", GFontManager::getFont("letters"));
        skin->setWordWrap(wrap);
        Ref<GUIElement> element = make<GUIElement>(skin);
        element->setPreferredWidth(width);
        element->setPreferredHeight(height);
        return element;
    }
    static double scale(const GUIElement& element) {
        return static_cast<GUIFontSkin*>(element.getSkin())->getFontScale();
    }
};

TEST(TextColorParser, ReadsRunsAndSurvivesBrokenMarkup) {
    TextColorParserResult result = TextColorParser::process("a <color 0xFF3333>red</color> word", nullptr, 0xFF112233);
    EXPECT_EQ(result.Text, "a red word");
    ASSERT_EQ(result.Colors.size(), 1u);
    // The run covers the characters 2 to 4, and at 5 the default returns. The written 0xFF3333
    // comes out as 0xFF0000, made opaque.
    EXPECT_EQ(result.Format->getColors(), (std::map<int, uint32_t>{{2, 0xFFFF0000}, {5, 0xFF112233}}));
    // Counted in characters: each accented letter has two bytes but counts once, so the end is 3
    // and not 5.
    EXPECT_EQ(TextColorParser::getColorValues("ž <color 0x123456>é</color>").Colors[0].endIndex, 3);
    for (const char* broken :
         {"<color", "x<color 0xFF", "<color 0xZZZZZZ>x", "</color><color 0xFFFFFF>", "<color<color<color"})
        EXPECT_EQ(TextColorParser::getColorValues(broken).Text.find("<color"), std::string::npos) << broken;
}

TEST_F(Labels, ALineShrinksToItsBox) {
    Ref<GUIElement> roomy = box(500, 50, false), narrow = box(50, 50, false);
    make<GUITextLabel>(roomy, "hello you");
    // About 90 in a box of 500: there is room, but the scale is at its usual size already, so it
    // does not grow.
    EXPECT_DOUBLE_EQ(scale(*roomy), 1);
    // With the forced blank these are 11 characters, about 110 wide, so the scale falls to about
    // 0.45.
    Ref<GUITextLabel> label = make<GUITextLabel>(narrow, "hellohello", LabelOptions{.noEnlarge = false});
    EXPECT_TRUE(label->isForcedPrefixSpace());
    EXPECT_NEAR(label->getTextWidth(), 50, 0.01);
    label->setThreshold(0.2);
    label->setText("hello hello hello");
    // 17 characters need a scale of about 0.29, which is 0.71 from the usual 1 and well over 0.2.
    EXPECT_TRUE(label->thresholdExceeded());
    EXPECT_NEAR(label->getTextWidth(), 50, 0.01);
}

TEST_F(Labels, NoLineIsOnlyBlanks) {
    for (const char* text : {" 2,001,200", "  2,001,200"}) {
        Ref<GUIElement> element = box(60, 50, true);
        GTextureTextRenderer& letters = static_cast<GUIFontSkin*>(element->getSkin())->getTextRenderer();
        letters.setWidth(60);
        letters.setText(text);
        EXPECT_EQ(letters.getLineCount(), 1) << text;
        // The number alone is about 90 wide. It must stick out of the 60 rather than leave its
        // blanks on a line of their own.
        EXPECT_GT(letters.getTextWidth(), 60) << text;
    }
}

TEST_F(Labels, AWrappedTextFillsItsBoxAndNoMore) {
    struct {
        double width, height;
        const char* text;
    } cases[] = {{200, 80, "some words that need three lines or more"},
                 {30, 400, "incomprehensibilities"},
                 {300, 300, "short"},
                 {100, 40, ""},
                 {0, 0, "no room"}};
    for (auto& c : cases)
        for (bool noEnlarge : {true, false}) {
            Ref<GUIElement> element = box(c.width, c.height, true);
            Ref<GUITextLabel> label = make<GUITextLabel>(element, c.text, LabelOptions{.noEnlarge = noEnlarge});
            // A box of 0 by 0 cannot hold any text; there only the limits of the scale are
            // checked.
            if (c.width > 0) {
                EXPECT_LE(label->getTextWidth(), c.width) << c.text;
                EXPECT_LE(label->getTextHeight(), c.height) << c.text;
            }
            // 1.1 and not 1, because the last step of the growth may pass the usual size a little.
            EXPECT_LE(scale(*element), noEnlarge ? 1.1 : 100) << c.text;
            EXPECT_GT(scale(*element), 0) << c.text;
        }
}

} // namespace
