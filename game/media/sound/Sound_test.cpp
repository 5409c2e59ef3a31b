/*
 * Tests the SoundManager with a silent audio device and a clock moved by hand. The Speaker
 * remembers each source it creates, and heard() turns those now playing into one string that the
 * tests compare. The Sounds fixture sets up clock, storage, device and timers before it makes the
 * manager, because the manager uses them from its constructor on. Time moves only through pass(),
 * so whatever happens between two calls of it happens in the same millisecond.
 */
#include "base/Clock.h"
#include "client/testing/MemoryStorage.h"
#include "client/timers/IdTimer.h"
#include "engine/Engine.h"
#include "game/media/sound/MusicController.h"
#include "game/media/sound/SoundManager.h"
#include <gtest/gtest.h>

namespace {

struct Clip : IAudioClip {
    std::string path;
    // Seconds; the times in the tests below rest on this length.
    double getLength() const override { return 2; }
};

/// Plays without a sound, and knows what can be heard.
struct Speaker : IAudioDevice {
    // A source does not stop at the end of its clip. It falls silent only when it is paused or
    // disposed, so a finished sound leaves heard() only if the code under test lets go of it.
    struct Source : IAudioSource {
        Speaker* speaker;
        Ref<IAudioClip> clip;
        double volume = 1, position = 0, startedAt = 0;
        bool playing = false;
        IAudioClip* getClip() const override { return clip; }
        void play(double from) override { playing = true, position = from, startedAt = Clock::sinceStart(); }
        // The position is read before playing is cleared, as getPosition counts the time since
        // startedAt only while playing.
        void pause() override { position = getPosition(), playing = false; }
        void unpause() override { playing = true, startedAt = Clock::sinceStart(); }
        bool isPlaying() const override { return playing; }
        // Played from 0 at second 10, it stands at 5 at second 15. Paused then and resumed at
        // second 24, it goes on from 5.
        double getPosition() const override { return playing ? position + Clock::sinceStart() - startedAt : position; }
        double getVolume() const override { return volume; }
        void setVolume(double value) override { volume = value; }
        double getPan() const override { return 0; }
        void onDispose() override { playing = false, IAudioSource::onDispose(); }
    };
    // Weak, so that the list keeps no source alive. Its order is that of creation, and so is the
    // order of names in heard().
    std::vector<WeakRef<Source>> sources;
    void load(const std::string& path, const Loaded& loaded) override {
        Ref<Clip> clip = make<Clip>();
        // Keeps the name after the last slash: "music/floor.ogg" becomes "floor.ogg". Without a
        // slash rfind gives npos, which plus 1 is 0, and the whole path stays.
        clip->path = path.substr(path.rfind('/') + 1);
        // The answer comes before load returns, so the tests need not wait for assets.
        if (clip->path == "broken.ogg") loaded(nullptr, "broken");
        else loaded(clip, "");
    }
    Ref<IAudioSource> createSource(IAudioClip* clip) override {
        Ref<Source> source = make<Source>();
        source->speaker = this;
        source->clip = clip;
        sources.push_back(source);
        return source;
    }
    std::string heard() const {
        std::string names;
        for (const auto& source : sources)
            if (source && source->playing)
                names += static_cast<Clip*>(source->clip.get())->path + (source->volume == 1 ? " " : "~ ");
        return names;
    }
};

struct Sounds : testing::Test {
    Ref<Speaker> speaker = make<Speaker>();
    Ref<SoundManager> sounds;
    std::string screen = "campUpperScreen";
    void SetUp() override {
        Clock::useSteps(1'700'000'000'000);
        PersistentStorage::reset();
        PersistentStorage::init([](const std::string&) -> Ref<IPersistentStorage> { return make<MemoryStorage>(); });
        IAudioDevice::init(speaker);
        // Timers advance with the engine's frames, which pass() runs.
        Engine::instance().onUpdate.add(bind(&IdTimer::processTick));
        // The region is always 3, so the music asked for is "camp3" and "city3".
        MusicSurroundings around{[this] { return screen; }, [] { return 3; },
                                 [](int region) { return std::vector<std::string>{"camp" + std::to_string(region)}; },
                                 [](int region) { return std::vector<std::string>{"city" + std::to_string(region)}; }};
        sounds = make<SoundManager>(1, 1, around);
    }
    void TearDown() override {
        sounds->dispose();
        // Disposing the manager must silence everything a test left playing.
        EXPECT_EQ(speaker->heard(), "");
        IAudioDevice::init(nullptr);
        Engine::instance().disposeAll();
        IdTimer::clearAll();
        PersistentStorage::reset();
        Clock::useSystem();
    }
    void pass(double seconds) {
        // The small margin keeps rounding in the sum of 0.05 steps from adding a frame, so
        // pass(1.5) makes 30. The clock moves first, so each frame sees the new time.
        for (double t = 0; t < seconds - 1e-9; t += 0.05) {
            Clock::step(50);
            Engine::instance().frame(50);
        }
    }
    // The id must be new, since createMusicAsset gives null for one that exists.
    void addMusic(const std::string& id) { sounds->createMusicAsset(id)->createFromEmbedded("music/" + id + ".ogg"); }
};

TEST_F(Sounds, PlayAsOftenAsAskedThoughNobodyKeepsThem) {
    EXPECT_FALSE(sounds->playSound("unknown"));
    sounds->playSound(SoundManager::SND_BTN);
    // Two plays of 2 seconds last until second 4. The button ends at 2, and the map, begun at 1,
    // ends at 3.
    sounds->playSound(SoundManager::SND_TAB, 0, 2);
    sounds->playSound(SoundManager::SND_MAP, 1);
    pass(1.5);
    EXPECT_EQ(speaker->heard(), "ui_button.ogg~ ui_tab.ogg~ ui_map.ogg~ ");
    pass(1);
    EXPECT_EQ(speaker->heard(), "ui_tab.ogg~ ui_map.ogg~ ");
    pass(2);
    EXPECT_EQ(speaker->heard(), "");
    Ref<SoundTask> early = sounds->playSound(SoundManager::SND_MAP, 1);
    // Stopped within its delay, the sound must never begin.
    sounds->stopSound(early);
    pass(1.5);
    EXPECT_EQ(speaker->heard(), "");
    for (int i = 0; i < 50; ++i) EXPECT_TRUE(SoundManager::getRandomClaimSound().starts_with("SND_CLAIM"));
}

TEST_F(Sounds, ADragSilencesNoStepsButComesFirst) {
    sounds->playWalkSound(SoundManager::SND_CAMP_WALK);
    sounds->playDragSound(SoundManager::SND_DEBRIS);
    sounds->playDragSound(SoundManager::SND_DEBRIS);
    sounds->playWalkSound(SoundManager::SND_MAP);
    // Longer than a clip, so only loops are still heard. They have no tilde because balance leaves
    // them out.
    pass(5);
    EXPECT_EQ(speaker->heard(), "walk_solid.ogg tile_basic.ogg ");
    sounds->stopDragSound();
    sounds->playWalkSound(SoundManager::SND_MAP);
    EXPECT_EQ(speaker->heard(), "ui_map.ogg ");
    sounds->stopWalkSound();
}

TEST_F(Sounds, MusicFollowsThePlayerAndPausesInPlace) {
    for (const char* id : {"camp3", "city3", "floor"}) addMusic(id);
    sounds->showScreen("campUpperScreen");
    EXPECT_EQ(speaker->heard(), ""); // not before the first screen has stood a while
    sounds->onGameInitialized();
    EXPECT_EQ(speaker->heard(), "camp3.ogg~ ");
    pass(5);
    sounds->showScreen("mapScreen");
    EXPECT_EQ(speaker->heard(), "camp3.ogg~ ");
    WeakRef<Speaker::Source> playing = speaker->sources.back();
    double before = playing->getPosition();
    sounds->pauseMusic();
    EXPECT_EQ(speaker->heard(), "");
    // Longer than the clip too, yet a paused piece must not move on.
    pass(9);
    sounds->playMusic();
    EXPECT_DOUBLE_EQ(playing->getPosition(), before);
    sounds->showScreen("cityScreen");
    EXPECT_EQ(speaker->heard(), "city3.ogg~ ");
    sounds->showScreen("mineScreen");
    sounds->setFloorMusic({"floor"});
    EXPECT_EQ(speaker->heard(), "floor.ogg~ ");
    sounds->setSoundOn(false);
    EXPECT_EQ(speaker->heard(), "floor.ogg~ ");
    EXPECT_FALSE(sounds->playSound(SoundManager::SND_BTN));
    sounds->setMusicOn(false);
    EXPECT_EQ(speaker->heard(), "");
    sounds->onAppDeactivate();
    // Coming back to the game must not override the player's switch.
    sounds->onAppActivate();
    EXPECT_EQ(speaker->heard(), "");
    sounds->setMusicOn(true);
    EXPECT_EQ(speaker->heard(), "floor.ogg~ ");
}

TEST_F(Sounds, ManyAtOnceAreNoLouderThanALoudspeaker) {
    // The clock stands still over all 210 requests, so each id can start only once, and the
    // seventh id meets the limit of six.
    for (int i = 0; i < 30; ++i)
        for (const std::string& id : SoundManager::SNDS_CLAIMS_ALL) sounds->playSound(id);
    double loudness = 0;
    int heard = 0;
    for (const auto& source : speaker->sources)
        if (source) loudness += source->getVolume(), ++heard;
    EXPECT_EQ(heard, 6);
    // Six sounds at 1.4 / 6 each add up to 1.4; the margin covers rounding.
    EXPECT_LE(loudness, 1.5);
    EXPECT_TRUE(sounds->playSound(SoundManager::SND_BTN)) << "a tap is heard all the same";
}

TEST_F(Sounds, NoMusicPlaysWhileAFilmHoldsIt) {
    addMusic("camp3");
    sounds->showScreen("campUpperScreen");
    sounds->hold();
    sounds->onGameInitialized();
    // A second hold, so the first release must still leave the music silent.
    sounds->hold();
    sounds->release();
    sounds->onAppActivate();
    EXPECT_EQ(speaker->heard(), "");
    sounds->release();
    EXPECT_EQ(speaker->heard(), "camp3.ogg~ ");
}

TEST_F(Sounds, EachWaitingCallerHearsOnceThatHisSoundsAreThere) {
    int first = 0, second = 0;
    // The button's sound is loaded already and null is skipped, so the callback comes at once.
    sounds->loadAssets({sounds->getSoundAsset(SoundManager::SND_BTN), nullptr}, bind([&first] { ++first; }));
    EXPECT_EQ(first, 1);
    SoundAsset* broken = sounds->createSoundAsset("broken", "broken.ogg");
    EXPECT_TRUE(broken->isFailed());
    EXPECT_EQ(broken->play(), nullptr);
    sounds->loadAssets({}, bind([&second] { ++second; }));
    EXPECT_EQ(second, 1);
    // A failed asset keeps its id.
    EXPECT_EQ(sounds->createSoundAsset("broken"), nullptr);
}

} // namespace
