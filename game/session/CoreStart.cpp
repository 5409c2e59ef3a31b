// From the shipped files to the static tables: a chain in which each step calls the next, or waits for what does.
#include "base/Text.h"
#include "client/Config.h"
#include "client/ReflectUtil.h"
#include "client/SystemUtil.h"
#include "client/log/DWHEvents.h"
#include "client/log/LogStorage.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/GDebug.h"
#include "engine/gui/GUIElement.h"
#include "engine/node/GNode.h"
#include "engine/text/GFontManager.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/http/ServerApiCall.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/login/LoginManager.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/backend/tracking/TimeTracking.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/DownloadManager.h"
#include "game/media/assets/QVTextureHelper.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/SpineManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/MouseLock.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/loading/LoadingNew.h"
#include "game/screens/loading/LoadingProgressCounterManager.h"
#include "game/screens/login/LoginScreenManager.h"
#include "game/session/ABTestManager.h"
#include "game/session/GameFacts.h"
#include "host/services/HostShareFriendsExtension.h"
#include "host/services/IDevConsole.h"
#include "host/services/INativeStage.h"
#include "host/services/IRateBoxExtension.h"
#include "host/services/IVideoManager.h"
#include "host/services/StaticNativeExtension.h"
#include "host/wrapper/HostEngineWrapper.h"

namespace {

// The number of tables that moves the loading bar one step on in loaderLoaded().
constexpr int TABLES_PER_STEP = 7;
constexpr int LAST_REGION = 8; // that this version knows

PersistentStorageService& settings() { return PersistentStorageService::instance(); }

/// A screen from a template that goes wrong is worth the error view only to those who can mend it.
void reportTemplateError(const std::string& message) {
    if (Session::isTester()) MurroError::error("HostWarpperException", message);
    else MurroError::warning("HostWarpperException", message);
}

} // namespace

// Returns long before the game is ready. The rest runs through callbacks: preloader assets, login
// services, loading screen, embedded assets, textures, tutorial assets and then the login screen.
// A step that fails reports an error and does not call the next.
Core* Core::init(GNode* gnode) {
    _restarting = false; // should this start hang, a long absence may begin another one
    // Weak devices keep no log, and so createLoginServices() does not start the resender for them
    // either.
    if (!SystemUtil::instance().isWeakDevice()) LogStorage::start();
    Session::logRequestsEnabled = settings().getBool("log_htttp_requests", false);
    GameFacts::install();
    HostEngineWrapper::Initialize();
    HostEngineWrapper::SetErrorLog(reportTemplateError);

    // Everything the game shows hangs below this node, which is why setMouseEnabled() can shut off
    // all input here.
    _coreNode = make<GNode>("coreNode");
    gnode->addChild(_coreNode);
    _container = make<GNode>();
    _coreNode->addChild(_container);
    _screenShape->createCameras(*_coreNode);
    // From here on whatever goes wrong has a view to show it, missing files of the first moment included.
    MurroError::onErrorSupport().addOnce(bind(_curtain.get(), &Curtain::errorSupport));
    // With addOnce() only the first error reaches this handler; later ones do not open the view
    // again through it.
    MurroError::onError().addOnce(bind(_curtain.get(), &Curtain::onMurroErrorHandler));

    DWHEvents::sender =
        bind(this, [](const std::string& event, const Dynamic& fields, const Callback<const Dynamic&>& callback) {
            // Events sent before the login have no player yet. The word "null" fills his place in
            // the path, so that the event name stays the last part.
            std::string player = Session::getUid().empty() ? "null" : Session::getUid();
            ServerApi::createServerApiCall("dwh/resend-event/" + player + "/" + event, true, fields)
                ->onComplete(callback)
                ->process();
        });

    GTween::enablePooling = false;
    EmbeddedData::instance()->loadPreloaderAssets(bind(this, &Core::onPreloaderAssetsLoaded));
    return this;
}

void Core::onPreloaderAssetsLoaded(bool success, const std::string& error) {
    // Comes before the check for success, because the error view needs fonts too. For the same
    // reason the atlas is made before the error is raised.
    createFonts();
    if (!success) {
        LoadingNew::createAtlas();
        return MurroError::error("Core.onPreloaderAssetsLoaded", "Embbeded assets load failed " + error);
    }
    initDevConsole();
    // Must precede createPreloader(), which logs the server address that is chosen in here.
    createLoginServices();
    _playerSettings->read();
    // Set before the stage signals are connected, so that the first of them finds a valid state.
    _isAppActive = true;
    if (INativeStage* stage = NativeStageWrapper::instance()) {
        stage->onActivateSignal.add(bind(this, &Core::onStageActivate));
        stage->onDeactivateSignal.add(bind(this, &Core::onStageDeactivate));
    }
    createPreloader();
}

// One of the three is enough. An ordinary player with a real login on a live build gets no
// console.
bool Core::consoleAllowed() const {
    return Session::isTester() || !Config::isLive() || SystemUtil::instance().isFakeLoginUsed();
}

/// Called at the start for who was a tester before, and when the profile has told that he is one.
void Core::initDevConsole() {
    // Someone who was a tester at the start passes here twice, so listeners to onAttachConsole
    // must bear a second dispatch.
    if (!consoleAllowed()) return;
    DevConsoleFactory::getDevConsole()->showStats();
    onAttachConsole.dispatch();
}

void Core::createFonts() {
    for (const char* name : {"oswald_bold", "murro_typeface", "murro_outline"}) loadFont(name);
}

/// Fonts live as long as the process: a restarted game finds them here.
void Core::loadFont(const std::string& p_fontName) {
    std::string file = "assets/fonts/" + p_fontName;
    // A font needs both its picture and its description. If either is missing it is left out
    // without an error, which lets createFonts() run even after a failed load.
    if (GFontManager::getFont(p_fontName) || !EmbeddedData::instance()->hasResource(file + ".png") ||
        !EmbeddedData::instance()->hasResource(file + ".fnt"))
        return;
    std::string textureId = "g2d_" + p_fontName;
    // A texture already registered under this id is used again instead of being made twice.
    GTexture* texture = GTextureManager::getTexture(textureId);
    if (!texture) texture = QVTextureHelper::createTexture(textureId, QVTextureHelper::getPicture(file + ".png"));
    if (!texture) return;
    GFontManager::createTextureFont(p_fontName, texture, EmbeddedData::instance()->getAsString(file + ".fnt"));
}

/// What the login needs, and what may play before the game stands.
void Core::createLoginServices() {
    // Captures nothing, so this static hook does not depend on the life of one core.
    HostShareFriendsExtension::translate = [](const std::string& key) { return LocalizationManager::trans(key); };
    _loadersManager = make<LoadersManager>();
    // Made before the extension below, which is handed this manager.
    _loginManager = make<LoginManager>(this);
    StaticNativeExtension::instance().facebookExtension()->setCore(_loginManager);
    _dataManager = make<DataManager>(this);
    // The video manager comes before sound and decals exist. The functions therefore look up
    // _soundManager and _decalManagerPopup at each call and do without them when they are null.
    _videoManager = VideoManagerFactory::createVideoManager({
        .lockInput =
            [this](bool lock) {
                // Goes through the curtain with a lock type of its own, so the end of a video does
                // not lift locks that others hold.
                if (lock) _curtain->disableMouse(MouseLock::VIDEO_MANAGER_LOCK);
                else _curtain->enableMouse(MouseLock::VIDEO_MANAGER_LOCK);
                if (!_soundManager) return;
                if (lock) _soundManager->hold();
                else _soundManager->release();
            },
        .showDarkScreen =
            [this](const Callback<>& callback) {
                // Without decals there is nothing to darken, but the callback must still run or
                // the one who waits for it would never go on.
                if (_decalManagerPopup) _decalManagerPopup->showDarkScreen(callback);
                else callback();
            },
        .hideDarkScreen =
            [this] {
                if (_decalManagerPopup) _decalManagerPopup->hideDarkScreen();
            },
    });
    _dataManager->onSuccessLoginRequest.addOnce(bind(_curtain.get(), &Curtain::displayPidInLoading));
    // Old logs are sent only after the first successful login request of this start.
    if (!SystemUtil::instance().isWeakDevice()) _dataManager->onSuccessLoginRequest.addOnce(bind(&LogResender::start));
    _downloadManager = make<DownloadManager>();
    Session::path_server =
        SystemUtil::instance().isFakeLoginUsed() ? Config::GATEWAY_URL_INTERNAL : Config::GATEWAY_URL;
}

void Core::createPreloader() {
    MurroError::info("Device ID: " + AuthDeviceId::getDeviceId());
    MurroError::info("Server: " + Session::path_server);
    _assetManager = AssetManager::getInstance();
    // The loading screen is given loadAssets() as its continuation, so the chain goes on from
    // there.
    _curtain->createInitialLoading(bind(this, &Core::loadAssets));
    if (SystemUtil::instance().isWeakDevice(true) && !Config::isPlatform(Config::PLATFORM_EDITOR))
        GDebug::useNativeTrace = false;
}

void Core::loadAssets() {
    // In the next frame, so that the loading screen stands before anything heavier begins.
    GTween::delay(
        0, bind(this, [this] { EmbeddedData::instance()->loadAssets(bind(this, &Core::onEmbeddedAssetsLoaded)); }));
}

void Core::onEmbeddedAssetsLoaded(bool success, const std::string& error) {
    // Ends the chain: neither setup() nor the textures follow after a failed load.
    if (!success) return MurroError::error("Core.onAssetsLoader", "Embbeded assets load failed " + error);
    setup();
    initializeAssets();
}

void Core::setup() {
    _updateOncePerSecond = 0;
    GUIElement::setModelHook(&Core::dataModelCallback);
    StaticNativeExtension::instance().rateBoxExtension()->initRatingBox();
    // What counts is whether the key is there, not its value, so the check has to come before the
    // line that stores it.
    if (settings().getString("firstRun").empty()) MurroError::info("_Core.setup(): firstRun NOT Saved yet");
    settings().setBool("firstRun", false);
}

void Core::initializeAssets() {
    _curtain->initializeProgressCounter();
    setLoadingInfo(Curtain::LOAD_PROGRESS_INIT_ASSETS);
    // Made before the textures are requested, because loadEmbeddedNpcs() uses it at the end of
    // this part of the chain.
    _spineManager = make<SpineManager>();
    _assetManager->initializeTextures(bind(this, &Core::initializeTutorialAssets));
}

void Core::initializeTutorialAssets() {
    EmbeddedData::instance()->loadTutorialAssets(bind(this, &Core::loadEmbeddedNpcs));
}

void Core::loadEmbeddedNpcs(bool success, const std::string& error) {
    if (!success)
        return MurroError::error("Core.initializeLoginScreen", "Embbeded tutorial assets load failed " + error);
    // The figures are loaded before the login screen is set up, so they are at hand when it
    // appears.
    _spineManager->loadEmbeddedNpcs();
    initializeLoginScreen();
}

// The login is through and the profile is here: texts and tables

void Core::initializeLoaders() {
    // The answer to a login can arrive after the core has been disposed, when the managers used
    // below may be gone.
    if (isDisposed()) return;
    // One track ends where the next begins, so the time for the definitions starts with the
    // profile's arrival.
    TimeTracking::stopTrack(TimeTracking::TRACK_GENERATOR, _dataManager);
    TimeTracking::startTrack(TimeTracking::TRACK_DEFINITIONS, _dataManager);
    initDevConsole();
    if (consoleAllowed()) DevConsoleFactory::getDevConsole()->showConsole();
    setLoadingInfo(Curtain::LOAD_PROGRESS_LANG);
    // Built from the profile's main data, so it cannot be made any earlier than this.
    _abTestManager = make<ABTestManager>(_dataManager->getMainXml());
    _loginManager->loginCommit();
    // Whoever logs in from now on does so from within the game.
    _dataManager->onSuccessLogin.remove(bind(this, &Core::loginInitialized_handler));
    _dataManager->onSuccessLogin.add(bind(this, &Core::inGameLoginSuccessful_handler));
    // A language picked on the login screen must be taken over before loaderManagerInit() asks for
    // the texts in it.
    if (_loginScreenManager) LocalizationManager::changeLang(LoginScreenManager::getLang());
    if (LoadingNew* loading = _curtain->getInitialLoading()) loading->stopPreloginProgress();
    setLoadingProgressStep(LoadingProgressCounterManager::PROGRESS_LOCA_DOWNLOAD);
    loaderManagerInit();
}

// Connects the progress signals, then sends for texts and tables. The order matters: a table that
// came in before its listener was added would not move the bar.
void Core::loaderManagerInit() {
    if (isDisposed()) return;
    // Only warns, and the chain stops here since nothing else would call initializeGame().
    if (!_loadersManager) return MurroError::warning("Core.loaderManagerInit", "_loadersManager == null");
    setLoadingInfo(Curtain::LOAD_PROGRESS_XML);
    _loadersManager->init(readInt(_dataManager->getMainXml()["config_disable_strict_flag"]));
    _loadersManager->onLoaderLoaded().add(bind(this, &Core::loaderLoaded));
    _loadersManager->onAllLoadersLoaded().addOnce(bind(this, &Core::allLoaderLoaded));
    // In a first session the bar waits for the archive at a step of its own; otherwise that step
    // is passed over at once.
    if (SystemUtil::instance().isSessionFirst()) {
        _loadersManager->onZipLoaded.addOnce(bind(this, &Core::onZipLoaded));
        setLoadingProgressStep(LoadingProgressCounterManager::PROGRESS_LOADERS_ZIP);
    } else {
        onZipLoaded();
    }
    // Texts and tables travel side by side: on a slow network each answer is waited for.
    auto left = std::make_shared<int>(2);
    Callback<> isHere = bind(this, [this, left] {
        if (--*left == 0) initializeGame();
    });
    // The skin is chosen before the texts are counted as here, so it always comes ahead of
    // initializeGame().
    Callback<> textsAreHere = bind(this, [this, isHere] {
        if (Session::isEligibleForFreeSkinOnStartup) chooseSkin();
        isHere();
    });
    LocalizationManager::load(_loadersManager->getLocalizationLoaders(), LocalizationManager::getLang(), textsAreHere,
                              false);
    _loadersManager->load(isHere);
}

void Core::onZipLoaded() { setLoadingProgressStep("loaders_load1"); }
void Core::allLoaderLoaded() { setLoadingProgressStep(LoadingProgressCounterManager::PROGRESS_LOADERS_PARSE); }

void Core::loaderLoaded(IBaseLoader*) {
    // The division drops the remainder: 6 tables give step 1, 7 give step 2 and 28 give step 5.
    // From 35 on it would be 6, and the limit holds it at 5, the last step.
    int step = std::min(_loadersManager->getLoadersLoadedCnt() / TABLES_PER_STEP + 1, 5);
    setLoadingProgressStep("loaders_load" + std::to_string(step));
}

// May this version play?

bool Core::checkClientVersion() {
    if (SystemUtil::instance().isFakeLoginUsed() || Session::isTester()) return true;
    const std::string& local = Config::VERSION_NUMBER;
    // A config that did not load gives an empty text, which is refused below rather than taken as
    // version 0.
    std::string remote =
        _loadersManager->getConfigMobileLoader() ? _loadersManager->getConfigMobileLoader()->getMobileVersion() : "";
    std::vector<std::string> parsedLocal = split(local, "."), parsedRemote = split(remote, ".");
    auto refuse = [](const std::string& reason) {
        MurroError::error("Core.checkClientVersion", reason);
        return false;
    };
    if (remote.empty()) return refuse("!parsedRemote");
    // Different lengths are accepted as long as the local version has three parts: local 1.2.3
    // against remote 1.2 goes on, with the missing part taken as 0. Local 1.2 against remote 1.2.3
    // is refused.
    if (parsedRemote.size() != parsedLocal.size() && parsedLocal.size() != 3)
        return refuse("parsedRemote: " + remote + ", parsedLocal: " + local);
    // Turns a version into one number that can be compared: 1.9.0 becomes 100090000 and 1.10.0
    // becomes 100100000, so 1.10.0 is the newer, which a comparison of the texts would get wrong.
    // The order holds while the second and third parts stay below 10000. Parts that are not
    // numbers count as 0, and a fourth is ignored.
    auto rank = [](const std::vector<std::string>& parts) {
        // In 64 bits, since a first part of 22 would already be too large for a 32-bit int.
        auto part = [&](size_t i) { return int64_t(i < parts.size() ? ReflectUtil::stringToIntDef(parts[i], 0) : 0); };
        return part(0) * 100000000 + part(1) * 10000 + part(2);
    };
    // Only an older client is stopped; an equal or newer one goes on to the region check.
    if (rank(parsedLocal) < rank(parsedRemote)) {
        // Stored rather than kept in memory, so that the mark outlives this run and is found after
        // the update.
        if (_loginManager->hasGuestLogin()) settings().setBool("link_account_popup", true);
        DWHEvents::sendEventForceUpdate(local, remote);
        _curtain->errorNewClientVersion();
        return false;
    }
    // The version may be new enough and the player still further than its content reaches. He gets
    // the same view, but no update event is sent.
    if (checkRegionContent()) return true;
    _curtain->errorNewClientVersion();
    return false;
}

// With LAST_REGION at 8, regions 0 to 8 pass, while 9 or a negative number does not.
bool Core::checkRegionContent() const {
    return _dataManager->getLastRegion() >= 0 && _dataManager->getLastRegion() <= LAST_REGION;
}
