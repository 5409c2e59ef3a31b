#include "base/Clock.h"
#include "client/timers/IdTimer.h"
#include "engine/Engine.h"
#include "engine/files/BackgroundWork.h"
#include "engine/files/GFileSystem.h"
#include "engine/input/GPointer.h"
#include "engine/testing/OffscreenStage.h"
#include "host/device/HostDevice.h"
#include "host/video/HostVideoManager.h"
#include <cstdlib>
#include <gtest/gtest.h>

namespace {

struct Video : testing::Test {
    OffscreenStage stage{640, 270};
    std::string folder = testing::TempDir() + "/video";
    Ref<HostVideoManager> videos;
    int locked = 0, ended = 0;
    void SetUp() override {
        if (!stage.works()) GTEST_SKIP() << "this machine has no GL";
        GFileSystem::applicationDirectory = folder;
        GFileSystem::createDirectory(folder + "/assets");
        // One second of red, then one of blue.
        std::string command =
            "ffmpeg -v error -y -f lavfi -i color=red:s=320x180:r=25:d=1 -f lavfi -i color=blue:s=320x180:r=25:d=1 -f "
            "lavfi "
            "-i sine=d=2 -filter_complex '[0][1]concat[v]' -map '[v]' -map 2 -c:v mpeg4 -q:v 2 -c:a aac '" +
            folder + "/assets/film.mp4'";
        if (!GFileSystem::exists(folder + "/assets/film.mp4") && std::system(command.c_str()))
            GTEST_SKIP() << "ffmpeg makes no film here";
        Clock::useSteps(1'700'000'000'000);
        Engine::instance().onUpdate.add(bind(&IdTimer::processTick));
        videos = make<HostVideoManager>(VideoSurroundings{[this](bool lock) { locked += lock ? 1 : -1; }, {}, {}});
    }
    void TearDown() override {
        if (videos) videos->dispose();
        EXPECT_EQ(locked, 0);
        Clock::useSystem();
    }
    Ref<GBitmap> pass(double seconds) {
        Ref<GBitmap> picture;
        for (double t = 0; t < seconds; t += 0.02) {
            BackgroundWork::finish();
            Clock::step(20);
            picture = stage.frame(20);
        }
        return picture;
    }
    void play(const std::string& file, int offset = 0) {
        videos->playVideo(file, false, false, offset, bind([this] { ++ended; }));
    }
};

TEST_F(Video, PlaysToItsEndWithTheInputLocked) {
    play("embedded_assets/app_assets/film.mp4");
    Ref<GBitmap> picture = pass(0.5);
    EXPECT_GT(picture->getPixel(320, 135) >> 16 & 255, 250u);
    EXPECT_EQ(picture->getPixel(20, 135) & 0xFFFFFF, 0u); // a wide screen is dark at both sides
    EXPECT_TRUE(videos->isVideoPlaying());
    EXPECT_EQ(locked, 1);
    EXPECT_GT(pass(1)->getPixel(320, 135) & 255, 250u);
    pass(0.7);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(locked, 0);
    play("film.mp4", 1);
    EXPECT_GT(pass(0.2)->getPixel(320, 135) & 255, 250u);
}

TEST_F(Video, ItsButtonKeepsOffANotchThatComesWithATurn) {
    play("film.mp4");
    pass(0.1);
    HostDevice::screen.safeArea = {0, 0, 540, 270};
    pass(0.3);
    for (double x : {620.0, 520.0}) {
        EXPECT_EQ(ended, 0);
        GPointer::handle(GPointer::PRESS, x, 20);
        GPointer::handle(GPointer::RELEASE, x, 20);
    }
    EXPECT_EQ(ended, 1);
    HostDevice::screen = {};
}

TEST_F(Video, EveryFilmEndsOnceHoweverItEnds) {
    play("missing.mp4");
    pass(0.1);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(locked, 0);
    play("film.mp4");
    pass(0.1);
    // the first one's end is nobody's any more
    videos->playVideo("film.mp4", true, false, 0, bind([this] { ended += 10; }));
    pass(0.3);
    EXPECT_EQ(locked, 1);
    GPointer::handle(GPointer::PRESS, 640 - 20, 20);
    GPointer::handle(GPointer::RELEASE, 640 - 20, 20);
    pass(0.1);
    EXPECT_EQ(ended, 11);
    play("film.mp4");
    pass(0.1);
    videos->finishVideo();
    videos->finishVideo();
    EXPECT_EQ(ended, 12);
    play("film.mp4");
    videos->stopVideo();
    pass(3);
    EXPECT_EQ(ended, 12);
}

} // namespace
