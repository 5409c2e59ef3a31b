/*
 * Runs the host against a simulated device, a clock moved by hand and a game session that counts
 * its calls. A test puts touches, keys or screen changes into the device, runs a frame, and then
 * looks at what reached the session, the engine or the settings. The fixture puts the shared
 * static state back before and after each test, since device, clock, engine and preferences
 * outlive a single one. The camera tests build on the same fixture and add a camera with gesture
 * zoom.
 */
#include "base/Clock.h"
#include "client/Screen.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "client/timers/TimeUtils.h"
#include "engine/Engine.h"
#include "engine/context/TestContext.h"
#include "engine/files/BackgroundWork.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "engine/tilemap/GTileMap.h"
#include "gui/cameras/CameraDragManager.h"
#include "host/IGameSession.h"
#include "host/boot/MurroRoot.h"
#include "host/boot/Tools.h"
#include "host/cameras/HostCameraController.h"
#include "host/device/HostDevice.h"
#include "host/stage/HostNativeStage.h"
#include "host/storage/HostPreferences.h"
#include <cmath>
#include <gtest/gtest.h>

namespace {

/// A game that takes down what it is told.
class Session : public IGameSession {
public:
    // Counts across sessions, so that a test can tell whether a restart built another one.
    static int made;
    int updates = 0, backKeys = 0, resizes = 0;
    GPoint safePosition;
    bool left = false;
    GCallback0 restart, attach;

    Session() { ++made; }
    void init(GNode*) override {}
    void update(double) override { ++updates; }
    void refreshResolution(const GPoint&, const GPoint&, const GPoint& position, bool isOrientationLeft) override {
        ++resizes;
        safePosition = position;
        left = isOrientationLeft;
    }
    // The raised count is never 0 here, so it converts to true.
    bool onSystemBackButton() override { return ++backKeys; }
    GCallback0& onRestart() override { return restart; }
    GCallback0& onAttachConsole() override { return attach; }
};
int Session::made = 0;

// Tests call `start` themselves, because some have to set up the screen or expect the start to
// fail.
struct Host : testing::Test {
    std::string folder = testing::TempDir() + "/host";
    Ref<MurroRoot> root;
    void SetUp() override {
        GFileSystem::deleteDirectory(folder);
        // Set before the preferences are reloaded, so that they come from the empty test folder
        // and not from a former run.
        GFileSystem::storageDirectory = folder;
        HostPreferences::reload();
        HostDevice::reset();
        Clock::useSteps(1'700'000'000'000);
        Engine::instance().initialize(make<TestContext>());
        Engine::instance().setAutoUpdateAndRender(true);
        // The root makes its session through this, so it must be installed before `start`.
        IGameSession::create = []() -> Ref<IGameSession> { return make<Session>(); };
        Session::made = 0;
    }
    void TearDown() override {
        // A test that never called `start` has no root. Where there is one, it goes before the
        // engine it works with.
        if (root) root->dispose();
        root = nullptr;
        Engine::instance().disposeAll();
        Engine::instance().setAutoUpdateAndRender(true);
        IGameSession::create = nullptr;
        HostDevice::reset();
        GFileSystem::deleteDirectory(folder);
        Clock::useSystem();
    }
    // May be called again within a test, as after a program's restart; the old root should be
    // disposed first.
    void start() {
        root = make<MurroRoot>();
        root->start();
    }
    void frame() {
        // The clock counts milliseconds and the root takes seconds: both move on by the same 16
        // ms.
        Clock::step(16);
        root->update(0.016);
        HostDevice::endFrame();
    }
    // The cast holds because the fixture's maker makes nothing but this class. There must be a
    // session already, so `start` comes first.
    Session& session() { return static_cast<Session&>(*IGameSession::instance()); }
};

// The same root is tried with a blank name, an unknown one, and that of a component which exists
// but can't be a root. Each start has to throw, and the text must tell the cases apart.
TEST_F(Host, AnUnknownRootComponentIsNamed) {
    Ref<MurroRoot> broken = make<MurroRoot>();
    for (const auto& [name, reason] : std::vector<std::pair<std::string, std::string>>{
             {" ", "LogicHostGate.LogicRootComponentName not defined!"},
             {"Nobody", "LogicHostGate Nobody assembly not found!"},
             {"GCameraController", "LogicHostGate GCameraController have to implement ILogicRootComponent!"}}) {
        broken->LogicComponentTypeName = name;
        try {
            broken->start();
            ADD_FAILURE() << name;
        } catch (const std::runtime_error& error) {
            EXPECT_EQ(error.what(), reason);
        }
    }
}

TEST_F(Host, WithoutTheFocusTheGameStandsStill) {
    start();
    frame();
    EXPECT_EQ(session().updates, 1);
    int timeouts = 0;
    // Due after 20 ms. The five frames without focus step the clock by 80 ms, so it would fire if
    // timers went on.
    TimeUtils::setTimeout(bind([&timeouts] { ++timeouts; }), 20);
    HostDevice::onFocusChanged().dispatch(false);
    root->OnApplicationStateChanged(true); // phones tell it twice
    for (int i = 0; i < 5; ++i) frame();
    EXPECT_EQ(session().updates, 1);
    EXPECT_EQ(timeouts, 0);
    Clock::step(3'601'000);
    HostDevice::onFocusChanged().dispatch(true);
    // In seconds: 80 ms of frames and 3,601,000 ms of waiting come to 3601 whole ones.
    EXPECT_EQ(GetTimer::getLastInactiveDuration(), 3601);
    for (int i = 0; i < 3; ++i) frame();
    EXPECT_EQ(session().updates, 4);
    // Three frames are 48 ms, enough for the timeout that was held back, and it fires once.
    EXPECT_EQ(timeouts, 1);
}

TEST_F(Host, ARestartBuildsTheNextSessionInALaterFrame) {
    start();
    // Holds on to the old session, so that it can still be asked after the root has let it go.
    Ref<Session> first = &session();
    first->restart.dispatch();
    // The restart comes from within the session itself, so it must survive the call and go in the
    // next frame.
    EXPECT_FALSE(first->isDisposed());
    frame();
    EXPECT_TRUE(first->isDisposed());
    EXPECT_EQ(Session::made, 2);
    // Asked of the second session, which shows that the root listens to the new one as well.
    session().restart.dispatch();
    frame();
    EXPECT_EQ(Session::made, 3);
}

TEST_F(Host, TheScreenIsAlwaysLandscapeAndKnowsItsNotch) {
    HostDevice::setSize(2400, 1080);
    // 80 pixels on the left are lost to the notch, and 80 + 2320 is the full width. The session is
    // told the offset with its sign turned.
    HostDevice::screen.safeArea = {80, 0, 2320, 1080};
    start();
    EXPECT_EQ(session().safePosition, (GPoint{-80, 0}));
    HostDevice::screen.orientation = HostDevice::LANDSCAPE_LEFT_UP; // turned round: the notch is on the right now
    HostDevice::screen.safeArea.x = 0;
    frame();
    EXPECT_TRUE(session().left);
    EXPECT_EQ(session().safePosition, (GPoint{0, 0}));
    int resizes = session().resizes;
    frame();
    // A frame in which size, safe area and orientation stay the same tells the session nothing.
    EXPECT_EQ(session().resizes, resizes);
    // An upright size reaches `Screen` as it is, with 60 pixels lost at either end: 1920 - 60 - 60
    // = 1800.
    HostDevice::setSize(1080, 1920);
    HostDevice::screen.safeArea = {0, 60, 1080, 1800};
    frame();
    EXPECT_EQ(Screen::screenWidth, 1080);
    EXPECT_EQ(Screen::screenHeight, 1920);
    EXPECT_EQ(Screen::screenSafeHeight, 1800);
    // Leaves the sign open; just the distance counts here.
    EXPECT_EQ(std::abs(Screen::screenSafeY), 60);
}

TEST_F(Host, LowMemoryMakesTheNextStartAWeakDevice) {
    start();
    HostDevice::onLowMemory().dispatch();
    HostDevice::onLowMemory().dispatch();
    EXPECT_EQ(PersistentStorageService::instance().getInt("low_memory"), 1);
    // The first warning is enough: the listener is gone after it, so the second changes nothing.
    EXPECT_FALSE(HostDevice::onLowMemory().hasListeners());
    root->dispose();
    start();
    // The stored flag outlives the root, and with it set the next start doesn't listen at all.
    EXPECT_FALSE(HostDevice::onLowMemory().hasListeners());
}

// A long write and a short one go to the same path in the background. The size of 5 proves that
// "later" came last and that nothing of the 400,000 bytes remained. Fifty rounds, because a wrong
// order would depend on timing.
TEST_F(Host, OfTwoWritesTheLaterOneStays) {
    for (int i = 0; i < 50; ++i) {
        std::string path = folder + "/twice" + std::to_string(i);
        for (const std::string& text : {std::string(400'000, 'a'), std::string("later")}) {
            Ref<GFileOutput> file = make<GFileOutput>(path);
            file->writeBytes(text);
            file->flushAsync({});
        }
        // Waits for the writes; before this the file may be missing or half done.
        BackgroundWork::finish();
        Ref<GFileInput> written = make<GFileInput>(path);
        ASSERT_TRUE(written->open());
        ASSERT_EQ(written->getBytes().size(), 5);
    }
}

TEST_F(Host, TheSameErrorInARowIsReportedOnce) {
    start();
    int errors = 0;
    auto listener = bind([&errors](const std::string&, const std::string&) { ++errors; });
    MurroError::onError().add(listener);
    // Counted are A, B and the A after B. The second A repeats its predecessor, and the message
    // with "firebase" in it isn't reported.
    for (const char* message : {"A", "A", "B", "A", "the firebase of it"}) root->OnUncaughtException(message, "");
    // The signal is static and the listener refers to a local counter, so it must not stay behind.
    MurroError::onError().remove(listener);
    EXPECT_EQ(errors, 3);
}

TEST_F(Host, BackKeyAndTapsReachTheGame) {
    start();
    std::string events;
    auto listener = bind([&events](const GMouseInput& input) { events += input.type + " "; });
    Engine::instance().getContext()->onMouseInput.add(listener);
    // Press and release arrive before the host looks at its touches, and neither may get lost.
    HostDevice::touch(0, HostTouch::BEGAN, 10, 10);
    HostDevice::touch(0, HostTouch::ENDED, 10, 10); // within one frame
    HostDevice::keys.push_back({"escape", ""});
    frame();
    EXPECT_EQ(events, "mouseDown mouseUp ");
    EXPECT_EQ(session().backKeys, 1);
    EXPECT_TRUE(HostDevice::touches.empty());
}

TEST_F(Host, ThePointerBelongsToTheFingerThatPressed) {
    start();
    std::string events;
    auto listener = bind([&events](const GMouseInput& input) {
        // Cuts "mouse" off the type, so "mouseDown" at 10 becomes "Down10".
        events += (input.cancelled ? "cancelled" : input.type.substr(5)) + std::to_string(int(input.contextX)) + " ";
    });
    Engine::instance().getContext()->onMouseInput.add(listener);
    auto touch = [&](int finger, HostTouch::Phase phase, double x) { HostDevice::touch(finger, phase, x, 10); };
    // Runs one frame and hands over what was heard in it, leaving the string empty for the next.
    auto told = [&] { return frame(), std::exchange(events, ""); };
    touch(0, HostTouch::BEGAN, 10);
    touch(1, HostTouch::BEGAN, 90);
    // The second finger comes while the first holds the pointer. It stays unheard, even when it
    // lifts after the first one.
    EXPECT_EQ(told(), "Down10 ");
    touch(0, HostTouch::ENDED, 10);
    EXPECT_EQ(told(), "Up10 ");
    touch(1, HostTouch::ENDED, 90);
    EXPECT_EQ(told(), "");
    for (int finger : {0, 1}) touch(finger, HostTouch::BEGAN, 10 + 80 * finger);
    touch(1, HostTouch::MOVED, 70); // they pinch
    touch(0, HostTouch::ENDED, 10);
    touch(1, HostTouch::ENDED, 70);
    // A pinch takes the press back: it ends as cancelled at 10, so that nothing gets clicked by
    // it.
    EXPECT_EQ(told(), "Down10 cancelled10 ");
    for (double x : {20, 30}) touch(0, HostTouch::BEGAN, x), touch(0, HostTouch::ENDED, x);
    // The second tap waits for the next frame instead of being merged or dropped.
    EXPECT_EQ(told(), "Down20 Up20 "); // one tap a frame
    EXPECT_EQ(told(), "Down30 Up30 ");
    touch(0, HostTouch::BEGAN, 10), touch(0, HostTouch::ENDED, 10); // a slow frame: no pinch with the lifted one
    touch(1, HostTouch::BEGAN, 80), touch(1, HostTouch::MOVED, 50), touch(1, HostTouch::ENDED, 50);
    EXPECT_EQ(told(), "Down10 Up10 ");
    // The second finger came down after the first had lifted, so it gets a press, a move and a
    // release of its own, one frame later.
    EXPECT_EQ(told(), "Down80 Move50 Up50 ");
    touch(0, HostTouch::BEGAN, 40);
    told();
    HostDevice::onFocusChanged().dispatch(false);
    // The finger is still down when the focus goes, so the press is cancelled where it was last
    // seen.
    EXPECT_EQ(told(), "cancelled40 ");
}

// Settings

TEST_F(Host, SettingsOutliveTheRunAndSecretsCantBeReadInTheFile) {
    start();
    PersistentStorageService& settings = PersistentStorageService::instance();
    EXPECT_EQ(settings.getInt("fresh", 7), 7);
    settings.setInt("number", -3);
    settings.setString("word", "locked: äöü \"x\"");
    settings.setString("password", "open sesame");
    settings.setString("flag", "1");
    // This value stands for a missing one: reading it gives the caller's default.
    settings.setString("gone", "__NOT_SET__");
    // Writing and then reloading makes the following reads come from the file and not from memory.
    HostPreferences::flushNow();
    HostPreferences::reload();
    EXPECT_EQ(settings.getInt("number", 7), -3);
    EXPECT_EQ(settings.getString("word"), "locked: äöü \"x\"");
    EXPECT_EQ(settings.getString("password"), "open sesame");
    EXPECT_TRUE(settings.getBool("flag", false));
    EXPECT_EQ(settings.getString("gone", "default"), "default");
    Ref<GFileInput> file = make<GFileInput>(folder + "/preferences.json");
    ASSERT_TRUE(file->open());
    EXPECT_EQ(file->getBytes().find("sesame"), std::string::npos);

    GFileSystem::deleteFile(folder + "/preferences.key"); // as after moving the file to another machine
    HostPreferences::reload();
    // Without its key the password can't be read and counts as missing, while the number, stored
    // without it, is still there.
    EXPECT_EQ(settings.getString("password", "none"), "none");
    EXPECT_EQ(settings.getInt("number"), -3);
    Ref<GFileOutput> damaged = make<GFileOutput>(folder + "/preferences.json");
    // Breaks off in the middle of an object. The reload has to survive that and give defaults.
    damaged->writeBytes("{\"QV__number\": ");
    damaged->flush();
    HostPreferences::reload();
    EXPECT_EQ(settings.getInt("number", 5), 5);
}

// Cameras

struct Cameras : Host {
    HostCameraController* camera = nullptr;
    Ref<GNode> node;
    void SetUp() override {
        Host::SetUp();
        start();
        camera = GNode::createWithComponent<HostCameraController>();
        node = camera->getNode();
        Engine::instance().root()->addChild(node);
        camera->enable();
        // Zoom is kept within these bounds, which is why asking for 50 further below ends at 3.
        camera->enableGestureZoom(0.4, 3);
    }
    // The first finger rests at 100 and the second lies `distance` to its right, so the distance
    // alone makes the pinch. Each call takes one frame.
    void fingers(HostTouch::Phase phase, double distance) {
        HostDevice::touch(0, phase, 100, 100);
        HostDevice::touch(1, phase, 100 + distance, 100);
        frame();
    }
};

// The fingers double their distance and the wheel turns, and either would change the zoom if no
// popup were open.
TEST_F(Cameras, NobodyZoomsBehindAPopup) {
    camera->setZoom(1, false);
    CameraDragManager::isPopupVisible = [] { return true; };
    fingers(HostTouch::BEGAN, 100);
    fingers(HostTouch::MOVED, 200);
    HostNativeStage::instance()->onMouseScrollDelta.dispatch(2);
    // The question is static, so it has to be taken back or later tests would find a popup open.
    CameraDragManager::isPopupVisible = {};
    EXPECT_DOUBLE_EQ(camera->getZoom(), 1);
}

TEST_F(Cameras, APinchAddsItsRelativeChange) {
    camera->setZoom(1, false);
    fingers(HostTouch::BEGAN, 100);
    fingers(HostTouch::MOVED, 200);
    // From 100 to 200 the distance grows by its whole self, which adds 1 to the zoom.
    EXPECT_DOUBLE_EQ(camera->getZoom(), 2);
    fingers(HostTouch::MOVED, 220);
    // From 200 to 220 is a tenth more, and 0.1 is added: 2.1, where multiplying would give 2.2.
    EXPECT_NEAR(camera->getZoom(), 2.1, 1e-9);
    EXPECT_FALSE(camera->isGestureZoomingInProgress());
    fingers(HostTouch::ENDED, 220);
    // The flag is raised when the fingers lift, not while they pinch, and falls again within the
    // next eight frames.
    EXPECT_TRUE(camera->isGestureZoomingInProgress());
    for (int i = 0; i < 8; ++i) frame();
    EXPECT_FALSE(camera->isGestureZoomingInProgress());
    EXPECT_EQ(PersistentStorageService::instance().getInt("zoom_in_mine", 0), 0);
    for (int i = 0; i < 130; ++i) frame();
    // Saved with a delay, in thousandths: nothing after nine frames, 2100 for 2.1 after some two
    // seconds.
    EXPECT_EQ(PersistentStorageService::instance().getInt("zoom_in_mine", 0), 2100);

    // A distance of 0 can't serve as a divisor for the relative change; the zoom must stay a
    // finite number.
    fingers(HostTouch::BEGAN, 0); // both on one point
    fingers(HostTouch::MOVED, 0);
    fingers(HostTouch::MOVED, 50);
    EXPECT_TRUE(std::isfinite(camera->getZoom()));
    fingers(HostTouch::ENDED, 50);
    camera->setZoom(50, false);
    EXPECT_DOUBLE_EQ(camera->getZoom(), 3);
    camera->setZoomForce(NAN);
    // A zoom that is no number is ignored and the last one stays.
    EXPECT_DOUBLE_EQ(camera->getZoom(), 3);
}

TEST_F(Cameras, ADragBeginsAfter32PixelsAndItsReleaseIsNoTap) {
    CameraDragManager* drag = CameraDragManager::apply(camera, {0, 0, 1000, 1000}, 500, 2000);
    // The wanted 2000 lies outside the land, so the camera stops at its edge.
    EXPECT_EQ(node->getY(), 1000);
    camera->setZoomForce(2);
    drag->setAutoPan(true);
    auto finger = [this](HostTouch::Phase phase, double x) {
        HostDevice::touch(0, phase, x, 100);
        // No time passes in this frame, so a released drag can't glide yet and positions stay
        // exact.
        root->update(0);
        HostDevice::endFrame();
    };
    auto* ground = GNode::createWithComponent<GTileMap>(); // takes taps everywhere, as in a mine
    ground->getNode()->setMouseEnabled(true);
    Engine::instance().root()->addChild(ground->getNode());
    int taps = 0;
    ground->getNode()->onMouseUp().add(bind([&taps](const GMouseInput&) { ++taps; }));
    finger(HostTouch::BEGAN, 100);
    finger(HostTouch::MOVED, 132);
    finger(HostTouch::ENDED, 132);
    // Exactly 32 pixels are still a tap, and the land hasn't moved.
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(node->getX(), 500);

    finger(HostTouch::BEGAN, 100);
    finger(HostTouch::MOVED, 130);
    finger(HostTouch::MOVED, 140);
    // The drag begins with the step to 140, 40 pixels from the start. Just that step of 10 moves
    // the land, and zoom 2 halves it: 500 - 5 = 495.
    EXPECT_EQ(node->getX(), 495);
    HostDevice::touch(0, HostTouch::ENDED, 140, 100);
    // A whole frame this time, because the glide needs time to pass.
    frame();
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(node->getX(), 490); // it glides on in the same direction
    finger(HostTouch::BEGAN, 140);
    finger(HostTouch::ENDED, 140);
    EXPECT_EQ(taps, 1); // this touch has stopped it
    finger(HostTouch::BEGAN, 140);
    finger(HostTouch::ENDED, 140);
    EXPECT_EQ(taps, 2);
    finger(HostTouch::BEGAN, 100);
    finger(HostTouch::MOVED, 140);
    finger(HostTouch::ENDED, 140);
    // Long enough for the glide to run out; after it a further frame must not move the land.
    for (int i = 0; i < 100; ++i) frame();
    double rest = node->getX();
    frame();
    EXPECT_EQ(node->getX(), rest);
    drag->setPosition(NAN, 5000);
    // No number becomes the lower edge, and 5000 is brought back to the upper one.
    EXPECT_EQ(node->getX(), 0);
    EXPECT_EQ(node->getY(), 1000);
    finger(HostTouch::BEGAN, 100);
    // At x = 0 a pull to the right would lead off the land, so it neither moves nor gathers speed.
    finger(HostTouch::MOVED, 160);
    finger(HostTouch::ENDED, 160);
    frame();
    finger(HostTouch::BEGAN, 140);
    finger(HostTouch::ENDED, 140);
    EXPECT_EQ(taps, 3); // at its edge the land didn't glide: nothing was stopped

    finger(HostTouch::BEGAN, 100); // nor is the end of a pinch
    // The zoom changes between press and release, which is enough to make the release no tap.
    camera->setZoomForce(1);
    finger(HostTouch::ENDED, 100);
    EXPECT_EQ(taps, 3);
    // The manager is a static instance and would otherwise outlast the camera of this test.
    CameraDragManager::disposeInstance();
}

// Without a stack the message stands alone. With one, function and place of the frame come first
// and the argument types are left out.
TEST(UncaughtErrors, SayWhereAndWhat) {
    EXPECT_EQ(Tools::parseMessageFromUncaughtError(AbstractError::create("0", "broke", "")), "broke");
    EXPECT_EQ(
        Tools::parseMessageFromUncaughtError(AbstractError::create("0", "broke", "at Mine::dig (int) Mine.cpp:12")),
        "Mine::dig (Mine.cpp:12) : broke");
    // Two lines are kept, without what stands in parentheses, and the dots tell that more
    // followed.
    EXPECT_EQ(Tools::trimStack("a(b)\nc\nd", 2), "a\nc\n...");
}

} // namespace
