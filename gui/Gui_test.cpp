#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/context/TestContext.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/input/GPointer.h"
#include "engine/node/GNode.h"
#include "engine/text/GFontManager.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include "gui/components/GUITooltip.h"
#include "gui/scroll/SlideController.h"
#include "gui/scroll/SlideController2.h"
#include "gui/text/TextRuler.h"
#include "gui/utils/GuiUtils.h"
#include <algorithm>
#include <gtest/gtest.h>

namespace {

/// A screen of 1000 by 800 whose letters are 10 wide and 40 high.
struct GuiHelpers : testing::Test {
    Ref<GNode> scene;
    WeakRef<GUI> gui;
    Ref<GUIFontSkin> font;
    Ref<GUITextureSkin> bubble = make<GUITextureSkin>("tooltip_body");
    GuiHelpers() {
        Engine& engine = Engine::instance();
        engine.initialize(make<TestContext>());
        engine.resize(0, 0, 1000, 800);
        scene = make<GNode>("scene");
        engine.root()->addChild(scene);
        auto* camera = GNode::createWithComponent<GCameraController>("camera");
        scene->addChild(camera->getNode());
        camera->setViewport(1000, 800);
        gui = GNode::createWithComponent<GUI>("gui");
        gui->getNode()->setMouseEnabled(true);
        gui->setBounds({0, 0, 1000, 800});
        scene->addChild(gui->getNode());
        GTexture* page = GTextureManager::createTexture("letters", *make<GBitmap>(16, 16));
        std::string fnt = "<font><info size=\"32\"/><common lineHeight=\"40\" base=\"30\"/><chars>";
        for (int code = 32; code < 127; ++code)
            fnt += "<char id=\"" + std::to_string(code) +
                   "\" x=\"0\" y=\"0\" width=\"10\" height=\"8\" xoffset=\"0\" yoffset=\"0\" xadvance=\"10\"/>";
        GFontManager::createTextureFont("letters", page, fnt + "</chars></font>");
        font = make<GUIFontSkin>("oswald_40_black_center_middle", GFontManager::getFont("letters"));
    }
    ~GuiHelpers() override {
        Engine::instance().disposeAll();
        Engine::instance().initialize(nullptr);
        GFontManager::disposeAll();
        GTextureManager::disposeAll();
        font->dispose();
        bubble->dispose();
        Object::sweep();
    }
    GUIElement* element(double x, double y, double width, double height) {
        Ref<GUIElement> made = make<GUIElement>();
        made->setAnchorX(x);
        made->setAnchorY(y);
        made->setPreferredWidth(width);
        made->setPreferredHeight(height);
        gui->getRoot()->addChild(made);
        return made;
    }
    void tap(double x, double y) {
        for (int i = 0; i < 15; ++i) Engine::instance().frame(16); // he has seen it
        GPointer::handle(GPointer::PRESS, x, y);
        GPointer::handle(GPointer::RELEASE, x, y);
    }
};

TEST_F(GuiHelpers, TextsAreMeasuredWithoutTouchingTheirSkin) {
    TextRuler ruler(font);
    EXPECT_EQ(ruler.reduce("0123456789", 101), "0123456789");
    EXPECT_EQ(ruler.reduce("0123456789", 100), "012345...");
    EXPECT_EQ(ruler.reduce("0123456789", 5), "0...");
    EXPECT_EQ(ruler.reduce("", 5), "");
    int line = ruler.height("", 100);
    EXPECT_GT(line, 0);
    EXPECT_EQ(ruler.height("one two three", 1000), line);
    EXPECT_GT(ruler.height("one two three", 70), line);
    EXPECT_EQ(ruler.height("a\nb c d\ne", 500), 3 * line);
    EXPECT_EQ(TextRuler(nullptr).height("anything", 10), 0);
    EXPECT_FALSE(font->isAutoSize());
}

TEST_F(GuiHelpers, BoxesFitTheirText) {
    GUIElement* box = element(0, 0, 10, 10);
    Ref<GUIElement> text = make<GUIElement>(font);
    text->setName("text");
    box->addChild(text);
    struct {
        std::string text;
        double box, width;
    } cases[] = {{"four", 180, 100}, {"ten letter", 250, 170}, {std::string(200, 'x'), 1440, 1360}};
    for (const auto& c : cases) {
        GuiUtils::resizeTooltipByText(*box, "text", c.text, 80, 0.74, 40, 40, 40, 40, 100);
        EXPECT_EQ(box->getPreferredWidth(), c.box) << c.text;
        EXPECT_EQ(text->getPreferredWidth(), c.width) << c.text;
    }
    EXPECT_EQ(static_cast<GUIFontSkin*>(text->getSkin())->getFontScale(), 0.74);
    GuiUtils::resizeTooltipByText(*box, "text", "four", 80);
    EXPECT_EQ(text->getPreferredWidth(), 68);
}

TEST_F(GuiHelpers, TapsOpenAndCloseATooltip) {
    GUIElement* owner = element(400, 400, 100, 100);
    Ref<GUITooltip> tooltip = make<GUITooltip>(owner, "What this is", GUI_TOOLTIP_POSITION::TOP);
    int changes = 0;
    tooltip->getShowChangeCallback().add(bind(owner, [&](GUITooltip*) { ++changes; }));
    tap(450, 450);
    EXPECT_TRUE(tooltip->isShown());
    ASSERT_EQ(owner->getChildCount(), 1);
    GUIElement* bubble = owner->getChildAt(0);
    EXPECT_EQ(bubble->getWorldBottom(), 400);
    EXPECT_EQ((bubble->getWorldLeft() + bubble->getWorldRight()) / 2, 450);
    tap(450, 380); // on the bubble
    EXPECT_FALSE(tooltip->isShown());
    EXPECT_EQ(owner->getChildCount(), 0);
    tap(450, 450);
    tap(450, 450);
    EXPECT_FALSE(tooltip->isShown());
    EXPECT_EQ(changes, 4);
    tap(450, 450);
    tooltip->dispose();
    EXPECT_EQ(changes, 6);
    EXPECT_FALSE(owner->hasMouseListeners());
    make<GUITooltip>(nullptr, "nowhere", GUI_TOOLTIP_POSITION::LEFT)->showTooltip();
}

struct Cards : GuiHelpers {
    GUIElement* row = element(0, 0, 0, 0);
    std::vector<GUIElement*> cards;
    std::vector<std::pair<int, double>> shown() const {
        std::vector<std::pair<int, double>> all;
        for (GUIElement* card : cards)
            if (card->isVisible()) all.emplace_back(card->getModel().toInt(), card->getAnchorX());
        std::ranges::sort(all);
        return all;
    }
    Ref<SlideController> slider(int cardSize, int length) {
        for (int i = 0; i < 4; ++i) {
            Ref<GUIElement> card = make<GUIElement>();
            row->addChild(card);
            cards.push_back(card);
        }
        return make<SlideController>(row, cards, bind(row, [](int index, GUIElement* card) { card->setModel(index); }),
                                     cardSize, length, 0, 0, 0,
                                     bind(row, [this](bool finished) { finished ? ++drags : ++changes; }),
                                     bind(row, [this](int from, int to) {
                                         range = {from, to};
                                     }));
    }
    int changes = 0, drags = 0;
    std::pair<int, int> range;
};

TEST_F(Cards, TakeTheDataThatComesIntoView) {
    using Shown = std::vector<std::pair<int, double>>;
    Ref<SlideController> slider = this->slider(560, 10);
    slider->invalidate(false);
    EXPECT_EQ(shown(), (Shown{{0, 0}, {1, 560}, {2, 1120}, {3, 1680}}));
    row->setAnchorX(-1200);
    slider->invalidate();
    EXPECT_EQ(shown(), (Shown{{2, 1120}, {3, 1680}, {4, 2240}, {5, 2800}}));
    EXPECT_EQ(cards[3]->getModel().toInt(), 3); // what stays in view is the same, so a tap still means it
    row->setAnchorX(-4000);
    slider->invalidate();
    EXPECT_EQ(shown().size(), 3u);
    EXPECT_EQ(range, std::pair(7, 9));
    int before = changes;
    row->setAnchorX(300);
    slider->invalidate();
    EXPECT_EQ(changes, before);
    row->setAnchorX(-1200);
    slider->setDataLength(3); // all have a card of their own
    slider->invalidate();
    EXPECT_EQ(changes, before);
    row->setAnchorX(0);
    slider->invalidate(false);
    EXPECT_EQ(shown(), (Shown{{0, 0}, {1, 560}, {2, 1120}}));
    slider->setDataLength(4); // none is missing, wherever the list was left
    row->setAnchorX(-600);
    slider->invalidate(false);
    EXPECT_EQ(shown().size(), 4u);
    slider->dispose();
    slider->invalidate(false);
    EXPECT_EQ(slider->onMouseDown_handler(0, 100, 1, 50), nullptr);
}

TEST_F(Cards, GoToACard) {
    Ref<SlideController> slider = this->slider(500, 5);
    for (auto [index, anchor] : {std::pair(3, -1250), {0, 0}, {4, -1500}}) {
        slider->setStartIndex(index, {}, 1000, true);
        EXPECT_EQ(row->getAnchorX(), anchor) << index;
    }
    int arrived = 0;
    slider->setStartIndex(9);
    EXPECT_FALSE(slider->isAutoScrolling());
    slider->setStartIndex(2);
    slider->setStartIndex(1, bind(row, [&] { ++arrived; }));
    for (int i = 0; i < 59; ++i) Engine::instance().frame(16);
    EXPECT_TRUE(slider->isAutoScrolling());
    for (int i = 0; i < 6; ++i) Engine::instance().frame(16);
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(row->getAnchorX(), -500);
    EXPECT_EQ(shown().front().first, 1);
    EXPECT_FALSE(slider->isAutoScrolling());
}

TEST_F(Cards, FollowTheFinger) {
    Ref<SlideController> slider = this->slider(500, 9);
    slider->invalidate(false);
    GPointer::handle(GPointer::PRESS, 900, 100);
    slider->onMouseDown_handler(0, 1000, 1, 900);
    for (int x = 850; x >= 100; x -= 50) {
        GPointer::handle(GPointer::MOVE, x, 100);
        Engine::instance().frame(16);
    }
    GPointer::handle(GPointer::RELEASE, 100, 100);
    EXPECT_EQ(drags, 1);
    EXPECT_EQ(shown().front().first, 1);
}

TEST_F(Cards, StayWhereTheyAreUnderAThumbThatRolls) {
    constexpr double ZOOM = 0.75;
    Ref<SlideController> slider = this->slider(500, 9);
    slider->invalidate(false);
    GPointer::handle(GPointer::PRESS, 500, 100);
    slider->onMouseDown_handler(0, 1000, ZOOM, 500);
    for (int x : {498, 493, 485, 480, 478, 481}) GPointer::handle(GPointer::MOVE, x, 100);
    EXPECT_EQ(row->getAnchorX(), 0);
    GPointer::handle(GPointer::MOVE, 470, 100); // now he pulls
    EXPECT_EQ(row->getAnchorX(), -30 / ZOOM);
    GPointer::handle(GPointer::RELEASE, 470, 100);
}

/// "Buy" lies under most of these touches.
TEST_F(Cards, ATouchThatStopsThemTapsNothing) {
    struct {
        double frame, glides, last; // milliseconds; the last frame may have had other work
        int taps;
    } cases[] = {{16, 100, 16, 0}, {8, 100, 8, 0}, {16, 400, 100, 0}, {16, 1200, 16, 1}, {8, 1200, 8, 1}};
    GUIElement* window = element(0, 0, 1000, 800);
    int taps = 0;
    window->onMouseUp().add(bind(window, [&](const GMouseInput&) { ++taps; }));
    Ref<SlideController> slider = this->slider(500, 90);
    for (const auto& c : cases) {
        row->setAnchorX(0);
        taps = 0;
        GPointer::handle(GPointer::PRESS, 900, 100);
        slider->onMouseDown_handler(0, 1000, 1, 900);
        for (double x = 900; x >= 100; x -= 3 * c.frame) {
            GPointer::handle(GPointer::MOVE, x, 100);
            Engine::instance().frame(c.frame);
        }
        GPointer::handle(GPointer::RELEASE, 100, 100);
        for (double ms = 0; ms < c.glides; ms += c.frame) Engine::instance().frame(c.frame);
        Engine::instance().frame(c.last);
        double place = row->getAnchorX();
        GPointer::handle(GPointer::PRESS, 500, 100);
        slider->onMouseDown_handler(0, 1000, 1, 500);
        Engine::instance().frame(c.frame);
        GPointer::handle(GPointer::RELEASE, 500, 100);
        EXPECT_EQ(taps, c.taps) << c.frame << " " << c.glides;
        EXPECT_EQ(row->getAnchorX(), place);
    }
}

TEST_F(Cards, OfATemplateTapNothingWhileTheySpringBack) {
    GUIElement* window = element(0, 0, 1000, 800);
    int taps = 0;
    window->onMouseUp().add(bind(window, [&](const GMouseInput&) { ++taps; }));
    Ref<SlideController2> slider = make<SlideController2>(row, SlideController2::MODE_HORIZONTAL, 0);
    slider->setViewport(0, 1000);
    slider->setElementsSizes(std::vector<int>(9, 500));
    GPointer::handle(GPointer::PRESS, 100, 100);
    slider->onMouseDown_handler(0, 1000, 1, 100);
    for (int x = 100; x <= 900; x += 50) GPointer::handle(GPointer::MOVE, x, 100);
    GPointer::handle(GPointer::RELEASE, 900, 100);
    for (int tap = 0; tap < 2; ++tap) {
        for (int i = 0; i < 4 + 60 * tap; ++i) Engine::instance().frame(16);
        GPointer::handle(GPointer::PRESS, 500, 100);
        slider->onMouseDown_handler(0, 1000, 1, 500);
        GPointer::handle(GPointer::RELEASE, 500, 100);
        EXPECT_EQ(taps, tap);
    }
    slider->dispose();
}

TEST_F(Cards, SpringBackFromBeyondTheirEndAlsoUnderATap) {
    Ref<SlideController> slider = this->slider(500, 9);
    GPointer::handle(GPointer::PRESS, 100, 100);
    slider->onMouseDown_handler(0, 1000, 1, 100);
    for (int x = 100; x <= 900; x += 50) GPointer::handle(GPointer::MOVE, x, 100);
    GPointer::handle(GPointer::RELEASE, 900, 100);
    Engine::instance().frame(16);
    EXPECT_GT(row->getAnchorX(), 200);
    GPointer::handle(GPointer::PRESS, 500, 100);
    slider->onMouseDown_handler(0, 1000, 1, 500);
    GPointer::handle(GPointer::RELEASE, 500, 100);
    for (int i = 0; i < 60; ++i) Engine::instance().frame(16);
    EXPECT_NEAR(row->getAnchorX(), 0, 10);

    slider->setDataLength(1); // all of a short row is seen: a tap doesn't move it
    row->setAnchorX(0);
    GPointer::handle(GPointer::PRESS, 500, 100);
    slider->onMouseDown_handler(0, 1000, 1, 500);
    GPointer::handle(GPointer::RELEASE, 500, 100);
    for (int i = 0; i < 60; ++i) Engine::instance().frame(16);
    EXPECT_EQ(row->getAnchorX(), 0);
}

} // namespace
