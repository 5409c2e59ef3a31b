/*
 * Tries a layer of decals in a running engine with a core, a HUD and small blank textures.
 * `Decals` builds all of it before a test and takes it down afterwards, and time passes only when
 * a test calls pass(). The tests mostly count the nodes left on the layer or read the counter's
 * alpha and scale. The last two try TweenController and DragableDecal without the layer. Engine
 * and textures are shared by the whole program, so whatever a test leaves there must go before the
 * next.
 */
#include "engine/Engine.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/node/GNode.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/decals/DragableDecal.h"
#include "game/screens/decals/TweenController.h"
#include <gtest/gtest.h>
#include <numbers>

namespace {

const ItemDef COINS{1, "material", 5};

struct Decals : testing::Test {
    Ref<Core> core = make<Core>();
    DecalContainer* layer = nullptr;
    GTexture* coin = GTextureManager::createTexture("coin", *make<GBitmap>(32, 32));
    GUI* hud = GNode::createWithComponent<GUI>();
    // Must stay below `coin`: members are made in the order they are declared, and the skin needs
    // the texture.
    Ref<GUIElement> counter = make<GUIElement>(make<GUITextureSkin>("", coin, false).get());

    Decals() {
        Resource dialog;
        dialog.bytes = "<element><element name=\"dialogText\"/><element name=\"dialogBackground\"/></element>";
        // Has to be there before setup, which makes its nodes in advance. The two names are those
        // that showDialog looks for.
        EmbeddedData::instance()->addData("assets/dialog/dialog.xml", dialog);
        GTextureManager::createTexture("kruh_mobily", *make<GBitmap>(64, 64));
        core->getPlayerSettings()->setEnabledParticleEffects(true);
        layer = GNode::createWithComponent<DecalContainer>();
        Engine::instance().root()->addChild(layer->getNode());
        layer->setup(core);
        Engine::instance().root()->addChild(hud->getNode());
        hud->setBounds({0, 0, 2048, 1536});
        counter->setAnchorX(1000);
        counter->setAnchorY(20);
        counter->setPreferredWidth(100);
        counter->setPreferredHeight(60);
        hud->getRoot()->addChild(counter);
    }
    ~Decals() override {
        // Users go before what they use: the core, then the nodes, then the textures.
        core->dispose();
        Engine::instance().disposeAll();
        GTextureManager::disposeAll();
    }
    void pass(double seconds) {
        // Fifty frames of 20 milliseconds make a second. A part of a frame counts as a whole one:
        // 0.03 seconds are two frames.
        for (int i = 0; i < seconds * 50; ++i) Engine::instance().frame(20);
    }
    /// Decals that can be seen now; the bubble and the dark screen always hang there.
    int shown() const { return layer->getNode()->getChildCount() - 2; }
};

TEST_F(Decals, ARewardJumpsOutFliesToItsCounterAndLeavesNothingBehind) {
    GNode* drop = layer->createDrops(coin, 500, 700, 60, 100, 2, 2, COINS, counter);
    ASSERT_TRUE(drop);
    pass(0.9);
    EXPECT_EQ(shown(), 1);
    // At 1.1 seconds the bouncing is over: the drop has been given back and the flight has begun,
    // but the counter doesn't glow yet.
    pass(0.2);
    EXPECT_FALSE(drop->isActive());
    EXPECT_EQ(shown(), 3); // icon, trail and amount
    EXPECT_EQ(counter->getAlpha(), 1);
    pass(0.7);
    EXPECT_GT(counter->getAlpha(), 1.2); // it has arrived: the counter glows
    EXPECT_GT(static_cast<GUITextureSkin*>(counter->getSkin())->getScaleX(), 1);
    pass(8);
    EXPECT_EQ(shown(), 0);
    EXPECT_EQ(counter->getAlpha(), 1);
    EXPECT_EQ(static_cast<GUITextureSkin*>(counter->getSkin())->getScaleX(), 1);
}

// The counter is passed, but with the effects switched off it must stay untouched, as if there
// were no target.
TEST_F(Decals, WithoutATargetOrEffectsItRisesAndFades) {
    core->getPlayerSettings()->setEnabledParticleEffects(false);
    layer->createDropsEnd(layer->createStaticDrops(coin, 500, 700, 2, 2), COINS, 2, 2, coin, counter);
    EXPECT_EQ(shown(), 1); // no amount, no trail
    pass(1.1);
    EXPECT_EQ(shown(), 0);
    EXPECT_EQ(counter->getAlpha(), 1);
}

/// All that can go away during a flight: the texture, the counter, the screen, the layer.
TEST_F(Decals, NothingMissesWhatIsGone) {
    layer->createDrops(coin, 500, 700, 0, 0, 2, 2, COINS, counter);
    // This one flies at once while the drop above still bounces, so each loss meets both stages.
    // The frames between the losses let them be noticed one by one.
    layer->createDropCount(300, 300, COINS, 2, 2, coin, counter);
    pass(0.3);
    GTextureManager::disposeTexture("coin");
    pass(0.1);
    counter->dispose();
    pass(9);
    EXPECT_EQ(shown(), 0);

    GTexture* gem = GTextureManager::createTexture("gem", *make<GBitmap>(32, 32));
    // more than there are decals
    for (int i = 0; i < 130; ++i) layer->createDrops(gem, 10, 10, 0, 0, 1, 1, COINS, nullptr);
    // The pool ends at 100; the other 30 calls must simply add nothing.
    EXPECT_EQ(shown(), 100);
    layer->storeBuilding(gem, 0, 0, 10, 10);
    layer->createFireworkDecal(gem, 0, 0, 100, 100);
    // Comes before any frame has passed, so the tweens are cut off at their start. The six seconds
    // let the particles that are left die out.
    layer->removeAll();
    pass(6);
    EXPECT_EQ(shown(), 0);
    layer->createDrops(gem, 10, 10, 0, 0, 1, 1, COINS, nullptr);
    layer->getNode()->dispose();
    // Nothing is left to count: the drop was still bouncing when its layer went, and these frames
    // must pass without touching it.
    pass(3);
}

TEST_F(Decals, DecalsAreFoundByTheirIds) {
    for (const char* id : {"dragLeft", "dragRight", "energy1", "nodrag"}) layer->createSpriteDecal("coin", 0, 0, id);
    layer->removeDecalsByPrefix("drag");
    // "energy1" and "nodrag" stay: the prefix counts only at the beginning of an id.
    EXPECT_EQ(shown(), 2);
    std::vector<std::string> ids{"energy1", "unknown"};
    layer->removeDecals(ids);
    EXPECT_TRUE(ids.empty());
    EXPECT_EQ(shown(), 1);
    // One that was removed by itself is used again, and its old id doesn't reach the new one.
    GNode* text = layer->createTextDecal("ouch", 10, 10, "text");
    layer->removeDecal(text);
    // The same node comes back, this time without an id, so the prefix below finds nothing and
    // "nodrag" and "again" remain.
    EXPECT_EQ(layer->createTextDecal("again", 10, 10), text);
    layer->removeDecalsByPrefix("text");
    EXPECT_EQ(shown(), 2);
}

TEST_F(Decals, TheDarkScreenFadesInAndOut) {
    bool dark = false;
    layer->showDarkScreen(bind([&] { dark = true; }));
    pass(0.9);
    EXPECT_FALSE(dark);
    pass(0.2);
    EXPECT_TRUE(dark);
    layer->hideDarkScreen();
    pass(0.5);
    layer->showDarkScreen({}); // changed its mind
    // Long enough for the new fade of one second to end, and for the older one to have hidden the
    // screen if it still ran.
    pass(1.5);
    GUIElement* root = layer->getNode()->getChildAt(1)->getComponent<GUI>()->getRoot();
    EXPECT_TRUE(root->isVisible());
    EXPECT_EQ(root->getChildAt(0)->getAlpha(), 1);
}

// The callback stops the tweens of its own node while they are already being stopped; it must
// still run just once.
TEST_F(Decals, StoppingRunsWhatShouldHaveFollowedOnce) {
    Ref<TweenController> tweens = make<TweenController>();
    Ref<GNode> node = make<GNode>();
    int followed = 0;
    tweens->addTween(node, GTween::create(node, 1)->to("x", 100));
    tweens->addTween(node, GTween::create(node, 1)->to("y", 100), bind([&] {
                         ++followed;
                         tweens->stopTweens(node);
                     }));
    pass(0.5);
    tweens->stopAllTweens();
    EXPECT_EQ(followed, 1);
    pass(1);
    EXPECT_EQ(followed, 1);
    // The node stays about halfway: stopping doesn't move it to the end of its tween.
    EXPECT_LT(node->getX(), 60);
    tweens->addTween(node, GTween::create(node, 0.1)->to("x", 100), bind([&] { ++followed; }));
    tweens->removeTweens(node);
    pass(0.2);
    // One more run and no second one, although the tween's own time is over as well.
    EXPECT_EQ(followed, 2);
}

TEST_F(Decals, ARolledThingTurnsAQuarterATile) {
    DragableDecal* decal = GNode::createWithComponent<DragableDecal>();
    Engine::instance().root()->addChild(decal->getNode());
    int moved = 0;
    decal->onMoved.add(bind([&] { ++moved; }));
    decal->setMinePosition(2, 5);
    // Three tiles at 0.1 seconds take 0.3. The middle of column 5 is 5 * 60 + 30 = 330, and three
    // quarter turns are 1.5 pi.
    decal->go(0.1, 5, 5, true);
    pass(0.4);
    EXPECT_EQ(moved, 1);
    EXPECT_EQ(decal->getNode()->getX(), 330);
    EXPECT_DOUBLE_EQ(decal->getNode()->getRotation(), 1.5 * std::numbers::pi);
}

} // namespace
