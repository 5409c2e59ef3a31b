/*
 * Checks the particle system by the number of living particles and by the quads it draws on a test
 * canvas. The fixture sets 10 particles a second that live for 1 s and leaves the variances at 0,
 * so counts and places can be worked out by hand.
 */
#include "base/Class.h"
#include "engine/Engine.h"
#include "engine/context/TestContext.h"
#include "engine/gui/GPrototype.h"
#include "engine/node/GNode.h"
#include "engine/particles/GParticleSystem.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include <gtest/gtest.h>

namespace {
struct GParticleSystemTest : testing::Test {
    void SetUp() override {
        Engine::instance().initialize(canvas);
        system->setTexture(GTextureManager::createTexture("spark", *make<GBitmap>(4, 4)));
        system->emission = 10;
        system->energy = 1;
    }
    void TearDown() override {
        node->dispose();
        GTextureManager::disposeTexture("spark");
        Engine::instance().disposeAll();
        Engine::instance().initialize(nullptr);
    }
    const std::vector<TestContext::Quad>& drawn() {
        // Each call renders anew, so the old quads have to go first or the sizes would add up.
        canvas->quads.clear();
        GCamera camera;
        system->render(camera, false);
        return canvas->quads;
    }
    Ref<TestContext> canvas = make<TestContext>();
    GParticleSystem* system = GNode::createWithComponent<GParticleSystem>();
    // Declared after `system`, since members are initialised in this order.
    Ref<GNode> node = system->getNode();
};
} // namespace

TEST_F(GParticleSystemTest, EmitsEvenlyAndLetsTheLivingFinish) {
    system->update(1000);
    EXPECT_EQ(system->getParticleCount(), 0); // off at first
    system->emit = true;
    system->initialVelocity = 100;
    system->endAlpha = 0;
    // Births fall at 0.1 to 0.5 s, so the first is 0.45 s old: 100 x 0.45 = 45 pixels, alpha 1 -
    // 0.45 = 0.55. The odd half interval keeps the later counts off the exact moment of a birth or
    // death.
    system->update(550);
    ASSERT_EQ(drawn().size(), 5u);
    EXPECT_NEAR(drawn()[0].x, 45, 1e-6); // born after 0.1 s
    EXPECT_NEAR(drawn()[0].color.alpha, 0.55, 1e-6);
    EXPECT_NEAR(drawn()[4].x, 5, 1e-6);
    for (int i = 0; i < 50; ++i) system->update(400);
    EXPECT_EQ(system->getParticleCount(), 10);
    system->emit = false;
    system->update(500);
    EXPECT_EQ(system->getParticleCount(), 5);
    system->update(600);
    EXPECT_EQ(system->getParticleCount(), 0);
}

TEST_F(GParticleSystemTest, RestsBelowANodeThatIsSwitchedOff) {
    Ref<GNode> popup = make<GNode>("popup");
    popup->addChild(node);
    system->emit = true;
    popup->setActive(false);
    // Goes through the engine's event, because `frame` looks at the node's activity and a direct
    // `update` does not.
    Engine::instance().onUpdate.dispatch(500);
    EXPECT_EQ(system->getParticleCount(), 0);
    popup->setActive(true);
    Engine::instance().onUpdate.dispatch(500);
    EXPECT_EQ(system->getParticleCount(), 5);
}

TEST_F(GParticleSystemTest, BurstsAndRests) {
    system->emit = system->burst = true;
    system->emissionDelay = 1;
    system->update(10);
    EXPECT_EQ(system->getParticleCount(), 10);
    // Now at 1.51 s, within the rest, with the burst used up. The next 600 ms cross the end of the
    // cycle at 2 s and start a second burst.
    system->update(1500);
    EXPECT_EQ(system->getParticleCount(), 0);
    system->update(600);
    EXPECT_EQ(system->getParticleCount(), 10);
}

TEST_F(GParticleSystemTest, WorldSpaceStaysWhereItWasEmitted) {
    for (bool world : {false, true}) {
        system->reset();
        system->useWorldSpace = world;
        node->setPosition(100, 50);
        node->setScale(2, 2);
        system->emit = true;
        // Exactly one particle falls due at 0.1 s, with age 0. The scale of 2 reaches it at birth
        // in world space and at drawing otherwise.
        system->update(100);
        system->emit = false;
        node->setPosition(300, 50);
        ASSERT_EQ(drawn().size(), 1u);
        EXPECT_EQ(drawn()[0].x, world ? 100 : 300);
        EXPECT_EQ(drawn()[0].scaleX, 2);
    }
}

TEST_F(GParticleSystemTest, ReadsAPrototype) {
    GTextureManager::createTexture("star", *make<GBitmap>(4, 4));
    Ref<GPrototype> prototype = make<GPrototype>();
    prototype->set("texture", "@star");
    prototype->set("blendMode", "screen");
    prototype->set("emission", "2.5");
    prototype->set("emit", "true");
    system->bindPrototype(*prototype);
    EXPECT_EQ(system->getTexture()->getId(), "star");
    EXPECT_EQ(system->blendMode, GBlendMode::SCREEN);
    EXPECT_EQ(system->emission, 2.5);
    EXPECT_TRUE(system->emit);
    EXPECT_EQ(Class::find("particle_system"), Class::find("GParticleSystem"));
    GTextureManager::disposeTexture("star");
}
