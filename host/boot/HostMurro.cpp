/*
 * Brings the game up on this machine and runs it frame by frame. init() sets up the stage, the
 * adapters and the native services, then runGame() makes the session that `_core` holds; a restart
 * or lost graphics replace it through initCore(), while stage and services stay. An update() takes
 * input first, then requests, then the game, and saves preferences last. Sizes go from the stage
 * to `Screen` and `PageMemory` before the core hears of them, and low memory is remembered in the
 * settings for the next start.
 */
#include "host/boot/HostMurro.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "billing/HostInAppPurchase.h"
#include "client/Config.h"
#include "client/IGameFacts.h"
#include "client/Screen.h"
#include "client/SystemUtil.h"
#include "client/files/IFileSystem.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/Engine.h"
#include "engine/GDebug.h"
#include "engine/files/GFileSystem.h"
#include "engine/input/GFocusManager.h"
#include "engine/input/GPointer.h"
#include "engine/text/GFontManager.h"
#include "engine/textures/GTextureManager.h"
#include "engine/textures/PageMemory.h"
#include "engine/tween/GTween.h"
#include "gui/cameras/CameraDragManager.h"
#include "host/IGameSession.h"
#include "host/ads/HostOferWallExtension.h"
#include "host/ads/HostVideoRewardsExtension.h"
#include "host/ads/IronsourceAdImpression.h"
#include "host/boot/BrindleSplashScreen.h"
#include "host/boot/Tools.h"
#include "host/cameras/HostCameraController.h"
#include "host/capabilities/HostCapabilities.h"
#include "host/chat/HostChat.h"
#include "host/device/HostDevice.h"
#include "host/files/HostFileSystem.h"
#include "host/http/HostHttpClient.h"
#include "host/minigames/MiniGamesManager.h"
#include "host/services/DeviceLibraries.h"
#include "host/services/HostApple.h"
#include "host/services/HostAppsFlyer.h"
#include "host/services/HostAtTrackingExtension.h"
#include "host/services/HostFacebookExtension.h"
#include "host/services/HostFirebaseAnalytics.h"
#include "host/services/HostRateBoxExtension.h"
#include "host/services/HostShareFriendsExtension.h"
#include "host/services/IDevConsole.h"
#include "host/services/SoomlaAdQualityExtension.h"
#include "host/services/StaticNativeExtension.h"
#include "host/sound/AudioDevice.h"
#include "host/stage/HostNativeStage.h"
#include "host/storage/HostPersistentStorage.h"
#include "host/storage/HostPreferences.h"
#include "host/video/HostVideoManager.h"
#ifdef __GLIBC__
#include <malloc.h>
#endif

static const Register<HostMurro> registered("HostMurro");

namespace {

constexpr int STACK_LINES = 10;

PersistentStorageService& settings() { return PersistentStorageService::instance(); }

} // namespace

// Start

void HostMurro::init() {
    GDebug::info("platform " + Config::PLATFORM + " ver.:" + Config::VERSION_NUMBER +
                 " label:" + Config::VERSION_NUMBER + "\n            prod.:" + (Config::PRODUCTION ? "true" : "false"));
    // The stage hooks itself to the frame first, so the game hears of it before all others.
    _nativeStage = make<HostNativeStage>(Engine::instance().getNativeStage());
    NativeStageWrapper::setInstance(_nativeStage);
    _nativeStage->onUncaughtError.add(bind(this, &HostMurro::onUncaughtError));
    _nativeStage->onResize.add(bind(this, &HostMurro::onResize));
    DevConsoleFactory::getDevConsole()->setButtonActive(Config::isDev());
    // Before the next step, because isForcedWeakDevice() reads the settings, and those need the
    // storage that is set up here.
    installAdapters();
    if (isForcedWeakDevice()) SystemUtil::instance().setForcedWeakDevice();
    HostDevice::keepAwake(true);
    initializeNativeServices();
    BrindleSplashScreen::show();
    runGame();
}

/// What the client library reaches the machine through; once in a process.
void HostMurro::installAdapters() {
    if (!PersistentStorage::isInitialized())
        PersistentStorage::init(
            [](const std::string& prefix) -> Ref<IPersistentStorage> { return make<HostPersistentStorage>(prefix); });
    HostCapabilities::registerOnce();
    FileSystem::init(make<HostFileSystem>());
    if (!IHttpClient::instance()) IHttpClient::init(make<HostHttpClient>());
    // onDispose() sets the audio device back to null, so a later HostMurro makes a new one here,
    // while the storage and the HTTP client of the process are kept.
    if (!IAudioDevice::instance()) IAudioDevice::init(make<AudioDevice>(HostDevice::silent));
    SystemUtil::exitHandler = &HostDevice::quit;
    GetUrlUtil::opener = ::bind(&HostDevice::openUrl);
    VideoManagerFactory::setVideoManagerClass(
        [](const VideoSurroundings& game) -> Ref<IVideoManager> { return make<HostVideoManager>(game); });
    MurroCameraController::setInstanceClass(Class::of<HostCameraController>());
}

/// What this device or its maker's build lacks stays absent: the registry answers for it.
void HostMurro::initializeNativeServices() {
    StaticNativeExtension& services = StaticNativeExtension::instance();
    const DeviceLibraries& libraries = DeviceLibraries::get();
    bool isHuawei = Config::isPlatform(Config::PLATFORM_HUAWEI), isEditor = Config::isPlatform(Config::PLATFORM_EDITOR);
    _facebook = make<HostFacebookExtension>();
    services.setFacebookExtension(_facebook);
    services.setAppleExtension(make<HostApple>());
    services.setAtTrackingExtension(make<HostAtTrackingExtension>(_facebook));
    services.setInappPurchaseServiceFactory(make<HostIAPServiceFactory>());
    services.setRateBoxExtension(make<HostRateBoxExtension>());
    services.setShareFriendExtension(make<HostShareFriendsExtension>());
    // Analytics may be null here: IronsourceAdImpression then drops what it hears. In the editor,
    // or without an advertising library, no video rewards are registered.
    if (!isEditor && libraries.advertising)
        services.setVideoRewardsExtension(
            make<HostVideoRewardsExtension>(libraries.advertising, make<IronsourceAdImpression>(libraries.analytics)));
    if (!isEditor && !isHuawei) services.setOfferWallExtension(make<HostOferWallExtension>());
    if (libraries.attribution) services.setAppsflyerExtension(make<HostAppsFlyer>(libraries.attribution));
    if (!isHuawei && libraries.analytics)
        services.setFirebaseAnalyticsExtension(make<HostFirebaseAnalytics>(libraries.analytics));
    if (libraries.adQuality) services.setSoomlaAdQualityExtension(make<SoomlaAdQualityExtension>(libraries.adQuality));
    if (!isHuawei) services.setChatExtension(make<HostChat>());
    _miniGames = make<MiniGamesManager>();
    services.setMiniGamesExtension(make<HostMiniGamesExtension>());
}

void HostMurro::runGame() {
    GDebug::info("runGame");
    GDebug::info(" applicationStorageDirectory:" + GFileSystem::storageDirectory);
    initCore();
    // A device that is forced weak has been saving memory since init(), so the handler isn't
    // hooked up for it.
    if (isMemoryHandlingAllowed() && !isForcedWeakDevice())
        HostDevice::onLowMemory().add(bind(this, &HostMurro::lowMemoryHandler));
    HostDevice::onGraphicsLost().add(bind(this, &HostMurro::onGraphicsLost));
    if (isForcedWeakDevice()) MurroError::info("HostMurro.runGame weak device was forced during init");
}

// Serves the first start as well as a restart, so it clears what the old session left: its
// touches, its last error and the core itself. Sizes and the picture divisor are set before the
// new core's init() can build anything from them.
void HostMurro::initCore() {
    resizeGenome();
    _touched.clear();
    _lastErrorStamp.clear(); // what failed before the restart is told again
    if (_core) _core->dispose();
    _core = nullptr;
    // Without a factory `_core` stays null and the frames go on without a game; resizeGame(),
    // readInput() and the getters check for that.
    if (!IGameSession::create) return;
    _core = IGameSession::create();
    // Hooked up before init(), so a signal sent from inside it is heard too.
    _core->onRestart().add(bind(this, &HostMurro::onCoreRestart));
    _core->onAttachConsole().add(bind(this, &HostMurro::onCoreAttachConsole));
    _core->init(Engine::instance().root());
    Logstash::increaseInitCount();
    DevConsoleFactory::getDevConsole()->init(_core);
    // The stage may have told its size before this core existed, so the core gets it now.
    resizeGame();
}

void HostMurro::onCoreRestart() {
    // A second signal from the same core would otherwise queue a second initCore(), which hooks up
    // the new core by itself.
    _core->onRestart().remove(bind(this, &HostMurro::onCoreRestart));
    GDebug::info("onCoreRestart");
    CameraDragManager::disposeInstance();
    GTween::delay(0, bind(this, &HostMurro::initCore)); // never inside the old core's own signal
}

void HostMurro::onCoreAttachConsole() {
    _core->onAttachConsole().remove(bind(this, &HostMurro::onCoreAttachConsole));
    DevConsoleFactory::getDevConsole()->setButtonActive(true);
}

// Frames

void HostMurro::update(double seconds) {
    // Input goes in ahead of GProject::update(), so the game can work with it in the same frame.
    readInput();
    DevConsoleFactory::getDevConsole()->update(seconds);
    bool running = Engine::instance().isAutoUpdateAndRender();
    // Requests go on while the game is away; it hears of them when it is back.
    if (auto* http = dynamic_cast<HostHttpClient*>(IHttpClient::instance())) http->poll(running);
    GProject::update(seconds);
    HostPreferences::flush();
}

/// One tap a frame: what the first has changed is there before the next is judged, also after a frame that took long.
void HostMurro::readPointer() {
    // `event.action` is the index into this table, so its order has to match
    // HostDevice::PointerEvent.
    static constexpr GPointer::Action ACTIONS[] = {GPointer::PRESS, GPointer::MOVE, GPointer::RELEASE,
                                                   GPointer::CANCEL};
    IDevConsole* console = DevConsoleFactory::getDevConsole();
    // New events go behind those left over. With press, release, press, release in one long frame,
    // the first pair is handled now and the second pair opens the next call.
    _touched.insert(_touched.end(), HostDevice::pointer.begin(), HostDevice::pointer.end());
    for (bool isLifted = false; !isLifted && !_touched.empty();) {
        HostDevice::PointerEvent event = _touched.front();
        _touched.erase(_touched.begin());
        isLifted = event.action == HostDevice::PointerEvent::RELEASE;
        // Decided at the press and kept until the next one: a touch that starts on the console
        // button isn't passed to the game, and it switches the console only if it is lifted on the
        // button as well.
        if (event.action == HostDevice::PointerEvent::PRESS)
            _isConsoleButtonPressed = console->isOnButton(event.x, event.y);
        if (!_isConsoleButtonPressed) GPointer::handle(ACTIONS[event.action], event.x, event.y, event.finger);
        else if (isLifted && console->isOnButton(event.x, event.y)) console->switchActive();
    }
}

// An active console reads the input in place of readPointer(); touches, the escape key and the
// wheel go on to the stage in both cases.
void HostMurro::readInput() {
    IDevConsole* console = DevConsoleFactory::getDevConsole();
    bool typesThere = false;
    if (console->isActive()) typesThere = console->readInput();
    else readPointer();
    const std::vector<HostTouch>& touches = HostDevice::touches;
    // Counts only while the first touch has just begun, so three resting fingers don't switch the
    // console in each frame.
    bool threeFingers = touches.size() >= 3 && touches.front().phase == HostTouch::BEGAN;
    // "c" is also a letter: it does nothing while somebody types in the console or in a focused
    // field.
    if (threeFingers || (HostDevice::wasPressed("c") && !typesThere && !GFocusManager::getFocus()))
        console->switchActive();
    if (!touches.empty()) HostNativeStage::OnTouches(touches);
    if (HostDevice::wasPressed("escape") && !GFocusManager::getFocus()) { // the keyboard goes first
        HostNativeStage::OnEscapeKeyDown();
        if (_core) _core->onSystemBackButton();
    }
    if (HostDevice::wheelX != 0 || HostDevice::wheelY != 0)
        HostNativeStage::OnMouseScrollDelta(HostDevice::wheelX, HostDevice::wheelY);
}

// Screen

void HostMurro::resizeGenome() {
    GPoint size{double(_nativeStage->getWidth()), double(_nativeStage->getHeight())};
    GPoint safe{double(_nativeStage->getSafeWidth()), double(_nativeStage->getSafeHeight())};
    GPoint position{double(_nativeStage->getX()), double(_nativeStage->getY())};
    constexpr double SMALL = 800; // pixels in height; there large pictures are only shrunk
    const HostDevice::Screen& screen = HostDevice::screen;
    // The shorter side counts: 1280 by 720 gives 720 and is small. A screen with a dpi of 0 isn't
    // taken as small, whatever its size.
    bool isSmall = screen.dpi > 0 && std::min(screen.width, screen.height) <= SMALL; // a window may grow
    // The strongest reason wins: a weak device gets 4 even if its screen is small; a small screen
    // or a shortage of memory gives 2, and both together still 2.
    PageMemory::divisor = SystemUtil::instance().isWeakDevice() ? 4 : isSmall || _isShortOfMemory ? 2 : 1;
    Screen::screenWidth = roundHalfUp(size.x);
    Screen::screenHeight = roundHalfUp(size.y);
    Screen::screenSafeWidth = roundHalfUp(safe.x);
    Screen::screenSafeHeight = roundHalfUp(safe.y);
    Screen::screenSafeX = roundHalfUp(position.x);
    Screen::screenSafeY = roundHalfUp(position.y);
}

void HostMurro::resizeGame() {
    if (!_core) return;
    _core->refreshResolution({double(_nativeStage->getWidth()), double(_nativeStage->getHeight())},
                             {double(_nativeStage->getSafeWidth()), double(_nativeStage->getSafeHeight())},
                             {double(_nativeStage->getX()), double(_nativeStage->getY())},
                             _nativeStage->getOrientation() == INativeStage::ORIENTATION_LEFT_SIDE_UP);
}

// The sizes passed in are ignored, since both steps ask the stage itself. `Screen` is filled
// first, so the core finds the new values there when it refreshes.
void HostMurro::onResize(const GPoint&, const GPoint&, const GPoint&) {
    resizeGenome();
    resizeGame();
}

// Errors and memory

void HostMurro::onUncaughtError(const Dynamic& error) {
    std::string id = AbstractError::id(error).value_or(""), message = AbstractError::message(error);
    std::string stamp = AbstractError::toString(error) + id + message;
    // Only repeats in a row are dropped, such as an error thrown anew in each frame: A, A, B, A is
    // told as A, B, A.
    if (stamp == _lastErrorStamp) return;
    _lastErrorStamp = stamp;
    std::string stack = Tools::trimStack(AbstractError::getStackTrace(error).value_or(""), STACK_LINES);
    // Trouble that names Firebase is told as a warning and doesn't go through processError().
    if (contains(message, "Firebase") || contains(message, "firebase"))
        return MurroError::warning("skipped uncaughtErrorHandler", "message: " + message, true, stack);
    MurroError::processError(id, "uncaughtErrorHandler", Tools::parseMessageFromUncaughtError(error), stack);
}

void HostMurro::lowMemoryHandler() {
    HostDevice::onLowMemory().remove(bind(this, &HostMurro::lowMemoryHandler));
    settings().setInt("low_memory", 1); // the next start goes easier on it from the beginning
    _isShortOfMemory = true;
    // This takes the divisor from 1 to 2, and shrink() has to run after it. On a small screen it
    // is 2 already.
    resizeGenome();
    PageMemory::shrink();
#ifdef __GLIBC__
    // Hands freed heap back to the system, which free() alone need not do. It comes after
    // shrink(), since only what is freed by then can go.
    malloc_trim(0);
#endif
    MurroError::warning("HostMurro.lowMemoryHandler", "Low memory occurred!");
}

/// It happens while the app is away, when all that the player did has been sent: he comes back as after a long pause.
void HostMurro::onGraphicsLost() {
    MurroError::warning("HostMurro.onGraphicsLost", "The system has taken all textures", false);
    if (_core) _core->dispose();
    CameraDragManager::disposeInstance();
    GFontManager::disposeAll();
    GTextureManager::disposeAll();
    GTextureManager::disposeTexture("g2d_white");
    // Called directly, unlike in onCoreRestart(): the signal comes from the device and not from
    // the core that is being replaced.
    initCore();
}

bool HostMurro::isForcedWeakDevice() {
    // Below 0 means not asked yet. The answer is kept, so when lowMemoryHandler() writes
    // "low_memory", the current run isn't treated as forced weak; the next start is.
    if (_forcedWeak < 0) _forcedWeak = isMemoryHandlingAllowed() && settings().getInt("low_memory", 0) == 1;
    return _forcedWeak == 1;
}

bool HostMurro::isMemoryHandlingAllowed() {
    // A "low_memory_handling_denied" other than 0 switches off both the handler and the forced
    // weak mode, even if "low_memory" is still 1.
    if (_memoryHandlingAllowed < 0) _memoryHandlingAllowed = settings().getInt("low_memory_handling_denied", 0) == 0;
    return _memoryHandlingAllowed == 1;
}

// What the boot script forwards

int HostMurro::getDrawCalls() const { return Engine::instance().getDrawCalls(); }
std::string HostMurro::getConfigVersion() const { return Config::VERSION_NUMBER; }
std::string HostMurro::getPID() const { return IGameFacts::get().playerId(); }
int HostMurro::getLastMine() const { return _core ? _core->getLastMine() : 0; }
int HostMurro::getLastRegion() const { return _core ? _core->getLastRegion() : 0; }
void HostMurro::OnEscapeKeyDown() { HostNativeStage::OnEscapeKeyDown(); }
void HostMurro::OnUncaughtException(const std::string& logString, const std::string& stackTrace) {
    HostNativeStage::OnUncaughtException(logString, stackTrace);
}
void HostMurro::OnLogWarning(const std::string& name, const std::string& msg) { MurroError::warning(name, msg, false); }

void HostMurro::OnApplicationStateChanged(bool paused) { HostNativeStage::OnApplicationPauseChanged(paused); }

// The core goes first, while the stage and the sound are still there for it.
void HostMurro::onDispose() {
    if (_core) _core->dispose();
    if (_nativeStage) _nativeStage->dispose();
    if (_miniGames) _miniGames->dispose();
    if (IAudioDevice* audio = IAudioDevice::instance()) audio->dispose();
    IAudioDevice::init(nullptr);
    // After the others, so what they have set while closing is saved too, without waiting for
    // another update().
    HostPreferences::flushNow();
    GProject::onDispose();
}
