/*
 * Checks clips from set-up to disposal against a TestContext, which records each drawn picture as
 * a quad instead of showing it. The fixture builds clips over one small texture and document, so
 * tests can work out places by hand and see what is shared. Time passes only when a test
 * dispatches the engine's onUpdate. Steps within a test build on each other, so their order
 * matters.
 */
#include "base/Random.h"
#include "engine/Engine.h"
#include "engine/components/clip/ClipReport.h"
#include "engine/components/clip/ClipStructureParser.h"
#include "engine/components/clip/Exception.h"
#include "engine/components/clip/GClip.h"
#include "engine/context/TestContext.h"
#include "engine/node/GNode.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include <gtest/gtest.h>
#include <memory>
#include <numbers>

namespace {
const char* ATLAS = "clipTest.png\nsize: 8,8\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n"
                    "lid\nrotate: false\nxy: 0,0\nsize: 8,8\norig: 8,8\noffset: 0,0\nindex: -1\n";
// The numbers the tests reckon with: the lid stands at 10,20, turned by 90 degrees and scaled by
// 1.2, and its picture lies 5 further along, scaled by 0.9.
const char* CHEST = R"({"bounds":{"x":-50,"y":-100,"width":100,"height":100},"pivots":[{"x":1,"y":2}],
    "slots":[{"name":"lid","bone":"lid","attachment":"lid"}],
    "bones":[{"name":"root"},{"name":"lid","parent":"root","x":10,"y":20,"scaleX":1.2,"scaleY":1.2,"rotation":90}],
    "skins":{"default":{"lid":{"lid":{"x":5,"scaleX":0.9,"scaleY":0.9}}}},
    "animations":{"idle":{"bones":{}},"opening":{"map":1,"type":"once","duration":1,
        "bones":{"lid":{"translate":[{"time":0},{"time":10,"x":100}]}}}}})";

struct GClipTest : testing::Test {
    void SetUp() override {
        canvas = make<TestContext>();
        Engine::instance().initialize(canvas);
        page();
    }
    // Clips go before the shared data, because disposeAll leaves alone what a living clip still
    // uses. Those a test has disposed itself are skipped.
    void TearDown() override {
        for (GClip* clip : clips)
            if (!clip->isDisposed()) clip->getNode()->dispose();
        GClip::disposeAll();
        Object::sweep();
        Engine::instance().disposeAll();
    }
    // Reuses the registered texture, so that the clips of a test share one; makes a new one once
    // that was freed.
    static GTexture* page() {
        GTexture* texture = GTextureManager::getTexture("clipTest");
        return texture ? texture : GTextureManager::createTexture("clipTest", *make<GBitmap>(8, 8));
    }
    // The order counts: a structure can only be added after setup has made the attachment loader.
    // The lists keep clip and node referenced, so a test may still ask them after their disposal.
    GClip* chest(const std::string& id = "chest", const std::string& animation = "opening") {
        GClip* clip = GNode::createWithComponent<GClip>();
        clips.push_back(clip);
        nodes.push_back(clip->getNode());
        clip->setup(id, ATLAS, page());
        clip->addStructureLoaded(id, CHEST);
        clip->setActiveStructure(id, animation);
        return clip;
    }
    Ref<TestContext> canvas;
    std::vector<Ref<GClip>> clips;
    std::vector<Ref<GNode>> nodes;
};
} // namespace

TEST_F(GClipTest, DrawsWhereItsNodeAndStatesStand) {
    GClip* clip = chest("chest", "idle");
    clip->getNode()->setPosition(100, 50);
    clip->render();
    ASSERT_EQ(canvas->quads.size(), 1u);
    // The clip's y points up; the picture lies 5 along the symbol's own x, which is turned upwards.
    const TestContext::Quad& quad = canvas->quads[0];
    // 100 of the node plus 10 of the lid; the picture's offset, turned by 90 degrees, adds only to
    // y.
    EXPECT_NEAR(quad.x, 110, 1e-9);
    EXPECT_NEAR(quad.y, 50 - 20 - 5 * 1.2, 1e-9);
    EXPECT_NEAR(quad.scaleX, 1.1, 1e-9); // 1.2 + 0.9 - 1
    EXPECT_NEAR(quad.rotation, -std::numbers::pi / 2, 1e-9);

    clip->setCustomRescale(2);
    // Hides the clip at its node but not its copies, which take neither the node's alpha nor its
    // place: below, x is 10 and not 110. Of four copies three are drawn, as the last has alpha 0.
    clip->getNode()->setAlpha(0);
    clip->addRenderState(make<GClipRenderState>("back", 0, 0, 1, 1, -0.5));
    clip->addRenderState(make<GClipRenderState>("turned", 0, 0, 1, 1, 0.5));
    clip->addRenderState(make<GClipRenderState>("mirrored", 0, 0, -1, 1));
    clip->addRenderState(make<GClipRenderState>("unseen", 0, 0, 1, 1, 0, 0));
    canvas->quads.clear();
    clip->render();
    ASSERT_EQ(canvas->quads.size(), 3u);
    EXPECT_NEAR(canvas->quads[0].x, 10, 1e-9); // turned back: the places stay, the pictures turn
    EXPECT_NEAR(canvas->quads[0].scaleX, 2.2, 1e-9);
    EXPECT_NEAR(canvas->quads[0].rotation, -std::numbers::pi / 2 - 0.5, 1e-9);
    // 26 is the picture's height above the origin, 20 + 5 * 1.2. Turning by 0.5 gives about 8.78 +
    // 12.46 = 21.24.
    EXPECT_NEAR(canvas->quads[1].x, std::cos(0.5) * 10 + std::sin(0.5) * 26, 1e-9);
    EXPECT_NEAR(canvas->quads[2].x, -10, 1e-9);
    // Mirroring one axis reverses the sense of the turn, so -90 degrees become 90.
    EXPECT_NEAR(canvas->quads[2].rotation, std::numbers::pi / 2, 1e-9);

    // Zero, negative and NaN scales are ignored, and the last good value stays.
    for (double refused : {0.0, -1.0, std::nan("")}) clip->setCustomRescale(refused);
    EXPECT_EQ(clip->getCustomRescale(), 2);
    clip->visible = false;
    canvas->quads.clear();
    clip->render();
    EXPECT_TRUE(canvas->quads.empty());
}

TEST_F(GClipTest, AdvancesWhileItPlaysAndShows) {
    // A fixed seed makes the random start times the same in each run, so the comparison of two
    // clips below can't fail by chance.
    Random::seed(1);
    GClip* clip = chest();
    double start = clip->getActiveAnimationState()->getCurrent()->time;
    // Seconds since the start, while onUpdate takes milliseconds: 16 gives 0.016.
    auto time = [&] { return clip->getActiveAnimationState()->getCurrent()->time - start; };
    EXPECT_GE(start, 0);
    EXPECT_LT(start, 1);
    EXPECT_NE(chest()->getActiveAnimationState()->getCurrent()->time, start);
    Engine::instance().onUpdate.dispatch(16);
    EXPECT_NEAR(time(), 0.016, 1e-9);
    // Neither the frame while paused nor the one while invisible may count, so the time stays at
    // 0.016.
    clip->pause();
    clip->pause();
    Engine::instance().onUpdate.dispatch(16);
    clip->play();
    clip->visible = false;
    Engine::instance().onUpdate.dispatch(16);
    EXPECT_NEAR(time(), 0.016, 1e-9);
    clip->visible = true;
    // The clip plays already. A second play must not make a frame count twice: 0.032 is expected,
    // not 0.048.
    clip->play();
    Engine::instance().onUpdate.dispatch(16);
    EXPECT_NEAR(time(), 0.032, 1e-9);
    EXPECT_GT(clip->getSymbolByName("lid")->x, 10);

    EXPECT_EQ(clip->setActiveStructure("nobody", "idle"), nullptr);
    EXPECT_EQ(clip->getAnimationType("chest", "opening"), "once");
    EXPECT_EQ(clip->getAnimationType("chest", "flying"), "loop");
    // No animation has this name, so the first in CHEST is taken, which is idle.
    EXPECT_EQ(chest("other", "flying")->getActiveAnimation(), "idle");
}

TEST_F(GClipTest, BoundsAndHits) {
    GClip* clip = chest();
    // The edges belong to the box: x runs from -50 to 50 and y from -100 to 0, both ends included.
    EXPECT_TRUE(clip->hitTest(-50, -100));
    EXPECT_TRUE(clip->hitTest(50, 0));
    EXPECT_FALSE(clip->hitTest(50.5, -10));
    // A box without width can still be hit: x 1 is inside, 2 no longer.
    clip->setBounds(0, 0, 0, 10);
    EXPECT_TRUE(clip->hitTest(1, 5));
    EXPECT_FALSE(clip->hitTest(2, 5));
    // The document would bring a height of 100 again, but bounds set by hand win.
    clip->addStructureLoaded("chest", CHEST);
    EXPECT_EQ(clip->bounds_h, 10);
    // CHEST brings one pivot at index 0, so the added one gets index 1.
    clip->addPivot(3, 4);
    EXPECT_EQ(clip->getPivot(1)->x, 3);
    EXPECT_EQ(clip->getPivot(2), nullptr);
    EXPECT_EQ(chest()->getPivot(1), nullptr); // the shared ones stay as they are
}

TEST_F(GClipTest, TheLastUserFreesWhatIsShared) {
    WeakRef<GTexture> texture = page();
    // Counts as one more user of the texture until it is reset below; from then on only the clips
    // hold it.
    auto loader = std::make_unique<GTextureShare>(texture.get()); // whoever loaded it
    GClip* first = chest();
    GClip* second = chest();
    loader = nullptr;
    first->disposeResources();
    first->getNode()->dispose();
    Object::sweep();
    second->render();
    EXPECT_EQ(canvas->quads.size(), 1u);
    second->getNode()->dispose(); // it was told to go while this one used it
    // The fixture's own references must go before the sweep, or they would keep the clips alive.
    clips.clear();
    Object::sweep();
    EXPECT_EQ(texture.get(), nullptr);
    EXPECT_FALSE(GClip::getStructures().contains("chest"));
    EXPECT_TRUE(ClipStructureParser::getKnownStructures().empty());

    // This time no GTextureShare is taken before the clip uses the page, so the texture must
    // outlive the clip.
    GClip* last = chest(); // over a texture that belongs to somebody else
    last->disposeResources();
    last->getNode()->dispose();
    clips.clear();
    Object::sweep();
    EXPECT_NE(GTextureManager::getTexture("clipTest"), nullptr);
}

TEST_F(GClipTest, MistakesAreNamed) {
    GClip* clip = GNode::createWithComponent<GClip>();
    // This clip isn't in the fixture's lists, so the test holds the node and disposes it itself.
    Ref<GNode> node = clip->getNode();
    clip->render(); // never set up: draws nothing
    EXPECT_THROW(clip->setup("", ATLAS, page()), Exception);
    // Static, because the handler below is a plain function pointer and its lambda can't capture
    // anything.
    static std::string warned;
    warned.clear();
    auto old = std::exchange(
        ClipReport::warning, +[](const std::string&, const std::string& text) { warned = text; });
    clip->addStructureLoaded("chest", CHEST);
    EXPECT_EQ(warned, "attachment loader is null chest");
    // With an id but no structure, render throws, whereas before any setup it silently drew
    // nothing.
    clip->setup("gone", ATLAS, page());
    try {
        clip->render();
        FAIL();
    } catch (const Exception& e) {
        EXPECT_EQ(e.msg, "Structures for gclip id: gone already disposed or not created well");
    }
    // Keeps the clip's memory past the end of its node, so that the frame and the play call after
    // it can be tried.
    Ref<GClip> held(clip);
    node->dispose();
    Engine::instance().onUpdate.dispatch(16);
    held->play();
    EXPECT_EQ(warned, "Already disposed! gone");
    // The handler is global and would otherwise stay in place for later tests.
    ClipReport::warning = old;
}
