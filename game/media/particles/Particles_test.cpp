/*
 * Tests the shared loading through ParticlesManager and the ready-made effects, with files in a
 * temporary folder, a fake HTTP client and time that moves by hand. A test ships files, starts a
 * load and calls settle, which runs background work, tweens and timers. The text in heard then
 * shows who was called back, in which order and with which texture.
 */
#include "client/testing/FakeHttpClient.h"
#include "client/timers/IdTimer.h"
#include "engine/Engine.h"
#include "engine/files/BackgroundWork.h"
#include "engine/files/GFileSystem.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/backend/storage/LocalStorageService.h"
#include "game/media/particles/ParticleBase.h"
#include "game/media/particles/ParticlesManager.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace {

struct Particles : testing::Test {
    // The process id keeps test runs at the same time out of each other's folder.
    std::string folder = std::filesystem::temp_directory_path() / ("murro-particles-" + std::to_string(getpid()));
    Ref<FakeHttpClient> http = make<FakeHttpClient>();
    Ref<ParticlesManager> manager = make<ParticlesManager>();
    std::string heard;
    Particles() {
        std::filesystem::remove_all(folder);
        GFileSystem::storageDirectory = folder;
        IHttpClient::init(http);
        LocalStorageService::cdnRoot = [] { return std::string("http://cdn/"); };
    }
    ~Particles() override {
        // Goes first, so that the effects release their textures while the engine's parts they use
        // are still set up.
        manager->dispose();
        IHttpClient::init(nullptr);
        GTween::disposeAll();
        IdTimer::clearAll();
        std::filesystem::remove_all(folder);
    }
    void settle(double seconds = 0.5) {
        // Half a second makes five rounds of 100 ms. Work finished in one round can start a timer
        // or further work for the next, as the picture follows the prototype.
        for (double t = 0; t < seconds; t += 0.1) {
            BackgroundWork::finish();
            GTween::update(100);
            IdTimer::processTick(100);
        }
        // Catches what the last tick began.
        BackgroundWork::finish();
    }
    void ship(const std::string& id, const std::string& bytes) {
        // Settles right away, so that whatever the write left for later is done before the test
        // goes on.
        LocalStorageService::assets()->writeBytes("fx/" + id, bytes);
        settle();
    }
    Callback<ParticlesInstance*> hear(const char* who) {
        return bind(manager.get(),
                    [this, who](ParticlesInstance* instance) { heard += who + instance->texture + ";"; });
    }
};

TEST_F(Particles, AnEffectLoadsOnceForAll) {
    ship("snow", R"(<particle_system texture="@flake" emission="30" energy="2" emit="true"/>)");
    ship("flake", make<GBitmap>(4, 4)->encodePng());
    ParticlesInstance* snow = manager->load("fx/", "snow", hear("a"));
    // The first load is still running here, so the second request must join it and get the same
    // instance.
    EXPECT_EQ(manager->load("fx/", "snow", hear("b")), snow);
    settle();
    EXPECT_EQ(heard, "aflake;bflake;");
    manager->load("fx/", "snow", hear("c"));
    // There is no settle before this check: a loaded effect calls back within load itself.
    EXPECT_EQ(heard, "aflake;bflake;cflake;");
    EXPECT_EQ(GPrototypeFactory::create<GParticleSystem>(*snow->particle_prototype)->getTexture()->getId(), "flake");
    manager->disposeParticles(snow);
    // The instance made this texture and takes it along. The load that follows must therefore
    // build a new instance and a new texture.
    EXPECT_EQ(GTextureManager::getTexture("flake"), nullptr);
    manager->load("fx/", "snow", hear("d"));
    settle();
    EXPECT_EQ(heard, "aflake;bflake;cflake;dflake;");
}

TEST_F(Particles, AFailedLoadIsTriedAgainAndOthersKeepTheirTextures) {
    ship("rain", "<broken");
    // Made by the test and not by the effect, so it must outlive the effect's disposal below.
    GTextureManager::createTexture("drop", *make<GBitmap>(4, 4));
    ParticlesInstance* rain = manager->load("fx/", "rain", hear("a"));
    settle();
    http->answer(0, "<broken"); // fetched once more, and no better
    settle();
    // Once the second copy fails too, the load has to end, or the manager would never start
    // another.
    EXPECT_FALSE(rain->loading);
    ship("rain", R"(<particle_system texture="drop"/>)");
    ship("drop", make<GBitmap>(4, 4)->encodePng());
    manager->load("fx/", "rain", hear("b"));
    settle();
    // The first listener is heard although its own load failed: it stayed registered and is served
    // ahead of the second.
    EXPECT_EQ(heard, "adrop;bdrop;");
    manager->disposeParticles(rain);
    EXPECT_NE(GTextureManager::getTexture("drop"), nullptr);
    // Textures are kept statically, so this one would otherwise remain for the tests that follow.
    GTextureManager::disposeTexture("drop");
}

TEST_F(Particles, AFixedEffectStopsButItsParticlesLiveOn) {
    Ref<GNode> node = make<GNode>();
    auto* impact = node->addComponent<ParticleLootImpact>();
    EXPECT_EQ(impact->getParticleEnergy(), 2);
    EXPECT_EQ(node->addComponent<ParticleFirework>()->getParticleEnergy(), 0);
    impact->getParticleSystem()->update(1000);
    impact->stop();
    impact->getParticleSystem()->update(500);
    // One second at 4 a second gives 4 particles. Without the stop there would be 6 after 1.5
    // seconds, and as each lives 2 seconds, none has died yet.
    EXPECT_EQ(impact->getParticleSystem()->getParticleCount(), 4);
    node->dispose();
}

} // namespace
