/*
 * Checks the static functions of GameHelper: the icon that flies up, the reward tile, the tapping
 * hand, the search for a parent by name, and the number and text functions. The GUI tests share a
 * fixture that puts small XML prototypes into EmbeddedData before a test and disposes the helper
 * and the engine after it. Time is driven by hand through `frame`, so an animation is judged after
 * a fixed number of steps. The last test works on plain values and uses no fixture.
 */
#include "engine/Engine.h"
#include "engine/components/GSprite.h"
#include "engine/geom/GPoint.h"
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/screens/utils/GameHelper.h"
#include <cmath>
#include <gtest/gtest.h>

namespace {

struct GameHelperGui : testing::Test {
    GameHelperGui() {
        // The helper is reached through static calls, so it is reset on both ends of a test; what
        // it holds must not pass from one test to the next.
        GameHelper::dispose();
        // Each pair is a prototype path and the names, split by spaces, of the children its markup
        // gets. The children carry a name and nothing else.
        for (auto [file, parts] :
             {std::pair("assets/shop/shop_buy_prototype.xml", "goodsAmount goodsIcon"),
              {"assets/popups/popup_reward_2_prototype.xml",
               "rewardImage rewardGraphics rewardGraphicsWrapper rewardAmount rewardValue text"}}) {
            Resource resource;
            resource.bytes = "<element>";
            std::string name;
            // The added space closes the last name; without it "goodsIcon" would be collected but
            // never written. `std::exchange` hands the name over and empties it for the next one.
            for (char c : std::string(parts) + " ")
                if (c != ' ') name += c;
                else resource.bytes += "<element name=\"" + std::exchange(name, "") + "\"/>";
            resource.bytes += "</element>";
            EmbeddedData::instance()->addData(file, resource);
        }
    }
    ~GameHelperGui() override {
        GameHelper::dispose();
        Engine::instance().disposeAll();
    }
};

TEST_F(GameHelperGui, ABoughtThingFliesUpAndEnds) {
    Ref<GUIElement> parent = make<GUIElement>();
    GPoint offset{10, 20};
    // Held weakly, so that the test does not keep the icon alive and can see it go.
    WeakRef<GUIElement> flying = GameHelper::createFlyoutIcon(*parent, nullptr, 5, &offset);
    EXPECT_EQ(flying->getChildByName("goodsAmount")->getModel().toText(), "+5");
    EXPECT_FALSE(flying->getChildByName("goodsIcon")->isVisible());
    EXPECT_EQ(flying->getAnchorX(), 10);
    // 40 frames of 20 make 800: the icon must be higher than -100 and more than half faded, but
    // still exist. After 1600 it must be gone, from its parent too.
    for (int i = 0; i < 40; ++i) Engine::instance().frame(20);
    EXPECT_LT(flying->getAnchorY(), -100);
    EXPECT_LT(flying->getAlpha(), 0.5);
    for (int i = 0; i < 40; ++i) Engine::instance().frame(20);
    EXPECT_FALSE(flying);
    EXPECT_EQ(parent->getChildCount(), 0);
}

TEST_F(GameHelperGui, ARewardTellsItsAmount) {
    Ref<LoadersManager> loaders = make<LoadersManager>();
    // An amount above one reads "5 x", a single thing stays blank unless `always` asks for "1 x",
    // and the 1000 of item 1 is the bare number, with no "x" and no comma.
    struct {
        ItemDef reward;
        const char* amount;
        bool always;
    } cases[] = {{{7, ItemType::MATERIAL, 5}, "5 x", false},
                 {{7, ItemType::MATERIAL, 1}, "", false},
                 {{7, ItemType::MATERIAL, 1}, "1 x", true},
                 {{1, ItemType::MATERIAL, 1000}, "1000", false}};
    for (const auto& c : cases) {
        Ref<GUIElement> tile = GameHelper::getPopupRewardElement(*loaders, c.reward, nullptr, c.always);
        EXPECT_EQ(tile->getChildByName("rewardAmount")->getModel().toText(""), c.amount);
        EXPECT_EQ(tile->getChildByName("text")->getAnchorX(), 63);
    }
}

TEST_F(GameHelperGui, TheHandTapsOnce) {
    GSprite* hand = GameHelper::getArrowAnimation();
    Engine::instance().root()->addChild(hand->getNode());
    EXPECT_FALSE(hand->getNode()->isVisible());
    GameHelper::showArrowAnimation(hand, 30, 40);
    EXPECT_TRUE(hand->getNode()->isVisible());
    EXPECT_EQ(hand->getNode()->getY(), 40);
    // 50 frames of 20 make 1000, which must be enough for the tap to end and the hand to hide
    // itself.
    for (int i = 0; i < 50; ++i) Engine::instance().frame(20);
    EXPECT_FALSE(hand->getNode()->isVisible());
    // A missing hand must be accepted: the check is that this call returns.
    GameHelper::showArrowAnimation(nullptr, 0, 0);
}

TEST_F(GameHelperGui, ParentsAreFoundByName) {
    Ref<GUIElement> top = make<GUIElement>(), middle = make<GUIElement>(), leaf = make<GUIElement>();
    top->setName("popup");
    // The leaf bears the name that is sought, so the search must begin at its parent, and it must
    // climb past the unnamed middle to reach the top.
    leaf->setName("popup");
    top->addChild(middle);
    middle->addChild(leaf);
    EXPECT_EQ(GameHelper::seekParentByName(leaf, "popup"), top.get());
    EXPECT_EQ(GameHelper::seekParentByName(leaf, "nobody"), nullptr);
}

} // namespace

TEST(GameHelper, NumbersAndFormulas) {
    for (auto [value, text] : std::initializer_list<std::pair<int, const char*>>{
             {999, "999"}, {1000, "1,000"}, {123456, "123,456"}, {1234567, "1,234,567"}})
        EXPECT_EQ(GameHelper::formatNumber(value), text);
    // 10-3-2 is 5 and not 9, and 8/4/2 is 1 and not 4, so equal operators group from the left. A
    // minus may follow an operator, and an empty formula counts as 0.
    for (auto [formula, value] : std::initializer_list<std::pair<const char*, double>>{{"2+3*4", 14},
                                                                                       {"(2+3)*4", 20},
                                                                                       {"10-3-2", 5},
                                                                                       {"8/4/2", 1},
                                                                                       {"-3+5", 2},
                                                                                       {"2*-3", -6},
                                                                                       {"7-(1-2)", 8},
                                                                                       {"1.5*2", 3},
                                                                                       {"", 0}})
        EXPECT_EQ(GameHelper::evaluateMath(formula), value) << formula;
    // A parser that went one call deeper for each bracket could run out of stack here; the answer
    // must be NaN instead.
    EXPECT_TRUE(std::isnan(GameHelper::evaluateMath(std::string(100000, '('))));
    // The limit includes the dots: three letters and three dots make 6.
    EXPECT_EQ(GameHelper::reduceText("Ahojahoj", 6), "Aho...");
    // "one two " is 8 long with its space, which stays in front of the break.
    EXPECT_EQ(GameHelper::wrapText("one two three", 8), "one two \nthree");
    // Underscores and bracketed arguments go, angle brackets turn into spaces, and the lines after
    // the second shrink to three dots.
    EXPECT_EQ(GameHelper::trimStackMessage("a_b (x)\nc<d>\ne", 2), "ab \nc d \n...");
}
