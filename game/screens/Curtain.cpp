#include "game/screens/Curtain.h"
#include "base/Text.h"
#include "client/SystemUtil.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/MurroError.h"
#include "engine/input/GPointer.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/screens/ErrorView.h"
#include "game/screens/MouseLock.h"
#include "game/screens/NoConnectionIndicator.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/loading/ILoadingSnapshot.h"
#include "game/screens/loading/LoadingNew.h"
#include "game/screens/loading/LoadingProgressCounterManager.h"
#include "game/screens/popups/LoadingPopup.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/CameraDragManager.h"
#include "host/services/IDevConsole.h"
#include "host/services/IRateBoxExtension.h"
#include "host/services/IVideoManager.h"
#include "host/services/StaticNativeExtension.h"

namespace {

constexpr double HIDE_DELAY = 0.1;
constexpr int STACK_LINES = 10;

std::string shortInfo() { return "UID: " + Session::getUid() + " | DID: " + AuthDeviceId::getDeviceId(); }

} // namespace

Curtain::Curtain(Core& core) : _core(core) {}

void Curtain::onDispose() {
    if (_initialLoading) _initialLoading->dispose();
    if (_loadingProgress) _loadingProgress->dispose();
    _initialLoading = nullptr;
    _loadingProgress = nullptr;
    _connectionIndicator = nullptr;
    Object::onDispose();
}

// The start

void Curtain::createInitialLoading(const Callback<>& created) {
    _initialLoading = make<LoadingNew>();
    _initialLoading->init(&_core, created);
    showLoading({}, true);
    _initialLoading->startPreloginProgress();
}

void Curtain::hideLoadingContent() {
    if (_initialLoading) _initialLoading->hideContent();
}

void Curtain::showLoadingContent() {
    if (_initialLoading) _initialLoading->showContent();
}

void Curtain::displayPidInLoading() {
    if (_initialLoading) _initialLoading->setPidText(Session::getUid());
}

void Curtain::initializeProgressCounter() {
    _mouseLock = make<MouseLock>();
    _loadingProgress = make<LoadingProgressCounterManager>();
    addProgress("loca_download", 12);
    if (SystemUtil::instance().isSessionFirst()) addProgress("loaders_zip", 15);
    addProgress("loaders_load1", 28);
    addProgress("loaders_load2", 40);
    addProgress("loaders_load3", 45);
    addProgress("loaders_load4", 48);
    addProgress("loaders_load5", 75);
    addProgress("loaders_parse", 80);
    for (int i = 0; i < 5; ++i) addProgress("game_init" + std::to_string(i), 81 + i);
    addProgress("game_init5", 89);
    addProgress("game_init6", 90);
    _loadingProgress->onProgress.add(bind(this, &Curtain::onLoadingProgress));
}

void Curtain::addProgress(const std::string& step, int percent) { _loadingProgress->addProgress(step, percent); }

void Curtain::setLoadingProgressStep(const std::string& step) {
    // Whoever logs in from the game leaves it: what he did meanwhile would belong to nobody.
    if (step == LoadingProgressCounterManager::LOGIN && _core.isInGame() && !isShowingLoading()) showLoading();
    // Over the login's screens nothing else shows that something goes on.
    PopupManager* login = step == LoadingProgressCounterManager::LOGIN && !_core.isInGame()
                              ? _core.getLoginScreenPopupManager()
                              : nullptr;
    if (login && login->getNode())
        login->showDialog<LoadingPopup>(Dynamic::object(), {.alwaysOnTop = true, .multiInstance = false});
    if (_loadingProgress) _loadingProgress->setStep(step);
}

void Curtain::onLoadingProgress(double value, const std::string& step) {
    if (_initialLoading) _initialLoading->setProgressWithText(value, step);
}

void Curtain::update(double delta) {
    if (_loadingProgress && _loadingProgress->isActive()) _loadingProgress->update(delta);
}

void Curtain::hideIntroLoading() {
    if (_loadingProgress) _loadingProgress->finish(bind(this, &Curtain::hideLoadingIntro_callback));
    else GTween::delay(HIDE_DELAY, bind(this, &Curtain::hideLoadingIntro_callback));
}

void Curtain::hideLoadingIntro_callback() {
    if (!_core.getCoreNode() || _isError) return;
    _core.getCointainer()->setVisible(true);
    if (_initialLoading) _initialLoading->hide();
}

// Between two screens

void Curtain::showLoading(const Dynamic& callback, bool isInitial, const Dynamic& wayBack) {
    MurroError::info("Core.showLoading");
    PopupManager* popups = _core.getPopupManager();
    if (isInitial && _initialLoading) return _initialLoading->show(callback);
    if (!popups) return callback();
    if (_switchScreenLoading) popups->hideDialog(_switchScreenLoading);
    else _waiting.clear();
    _waiting.push_back(callback);
    _switchScreenLoading = popups->showDialog<LoadingPopup>(
        Dynamic::object({{"callback", bind(this, &Curtain::covered)}, {"wayBack", wayBack}}), {.alwaysOnTop = true});
}

/// Also those hear of it whose own popup was replaced before it was up.
void Curtain::covered() {
    for (const Dynamic& callback : std::exchange(_waiting, {})) callback();
}

void Curtain::hideSwitchLoading() {
    if (_switchScreenLoading) GTween::create(_switchScreenLoading->getNode(), HIDE_DELAY)->to("alpha", 0);
    GTween::delay(HIDE_DELAY, bind(this, [this, shown = WeakRef<AbstractPopup>(_switchScreenLoading)] {
                      if (!shown || shown != _switchScreenLoading || !_core.getPopupManager())
                          return; // another one has taken its place
                      _core.getPopupManager()->hideDialog(shown);
                      _switchScreenLoading = nullptr;
                  }));
}

ILoadingSnapshot* Curtain::getLoadingSnapshot() {
    if (!_loadingSnapshot) _loadingSnapshot = LoadingSnapshotFactory::createLoadingSnapshot();
    return _loadingSnapshot;
}

// Errors

ErrorView* Curtain::showErrorView() {
    if (_isError) return _errorView->restartBtnVisible(true); // nobody is left without a way out
    _isError = true;
    if (_connectionIndicator) _connectionIndicator->getNode()->dispose();
    _connectionIndicator = nullptr;
    _core.giveUp();
    if (_switchScreenLoading && _core.getPopupManager()) _core.getPopupManager()->hideDialog(_switchScreenLoading);
    _switchScreenLoading = nullptr;
    if (PopupManager* login = _core.getLoginScreenPopupManager()) login->hideDialogsByClass(Class::of<LoadingPopup>());
    if (_initialLoading) _initialLoading->hide();
    _core.getCointainer()->setVisible(false);
    _core.getCoreNode()->setVisible(true);
    enableMouse(MouseLock::REMOVE_ALL_LOCKS);
    _errorView = GNode::createWithComponent<ErrorView>("error");
    _core.getCoreNode()->addChild(_errorView->getNode());
    if (_core.consoleAllowed()) DevConsoleFactory::getDevConsole()->showConsole();
    return _errorView;
}

void Curtain::error(const std::string& description, const std::string& errorKey, const std::string& developerMessage) {
    showErrorView()
        ->setTitle(LocalizationManager::trans("MOB166"))
        ->setDesc(description)
        ->setDeveloperMessage(developerMessage)
        ->setDeveloperInfo(shortInfo() + " | EID: " + errorKey)
        ->setCallback(bind(&_core, &Core::restart));
}

/// The connection is lost.
void Curtain::IOError_handler() {
    showErrorView()
        ->setTitle(LocalizationManager::trans("MOB204"))
        ->setDesc("")
        ->setDeveloperMessage("")
        ->showNoConnectionIcon()
        ->setDeveloperInfo(shortInfo())
        ->setCallback(bind(&_core, &Core::restart));
}

void Curtain::errorNewServerVersion() {
    showErrorView()
        ->setTitle(LocalizationManager::trans("MOB167"))
        ->showGameUpdatedIcon()
        ->setCallback(bind(&_core, &Core::restart));
}

void Curtain::errorNewClientVersion() {
    LoadersManager* tables = _core.getLoadersManager();
    ConfigMobilesLoaderCSV* config = tables ? tables->getConfigMobileLoader() : nullptr;
    bool leadsToStore = config && config->getInappUpdate() == 1;
    showErrorView()
        ->setTitle(LocalizationManager::trans("MOB168"))
        ->showGameUpdatedIcon()
        ->setCallback(bind([] { StaticNativeExtension::instance().rateBoxExtension()->gotoAppstoreUpdate(); }), false)
        ->restartBtnVisible(leadsToStore);
}

void Curtain::errorSupport() {
    showErrorView()
        ->setTitle(LocalizationManager::trans("MOB165"))
        ->restartBtnDesc(LocalizationManager::trans("MOB169"))
        ->setCallback(bind(&Curtain::openSupport));
}

void Curtain::openSupport() {
    if (!Session::FRESHDESK_URL.empty()) GetUrlUtil::getUrl(Session::FRESHDESK_URL);
}

/// Somebody reported an error: the player learns that there was one, support gets its first lines.
void Curtain::onMurroErrorHandler(const std::string& errorKey, const std::string& text) {
    _wasError = true;
    if (_core.getScreenManager()) _core.getScreenManager()->onError();
    if (_core.getPopupManager()) _core.getPopupManager()->hideAllTextInputs();
    std::string message = GameHelper::trimStackMessage(text, STACK_LINES);
    std::vector<std::string> lines = split(message, "\n");
    if (lines.size() > 2) lines.resize(2);
    std::string brief = join(lines, "\n");
    MurroError::warning("Core.onMurroErrorHandler", brief, true, message);
    error(LocalizationManager::trans("CLMA09"), errorKey, brief);
}

void Curtain::showNoConnectionIndicator() {
    if (_isError || !_core.getCoreNode()) return;
    if (!_connectionIndicator) _connectionIndicator = GNode::createWithComponent<NoConnectionIndicator>("noConnection");
    _core.getCoreNode()->addChild(_connectionIndicator->getNode()); // above all that came meanwhile
    _connectionIndicator->showAnimation();
}

void Curtain::hideNoConnectionIndicator() {
    if (_connectionIndicator) _connectionIndicator->hideAnimation();
}

// Input

/// The error view's button must work, whatever still goes on behind it. While the game only rests he may look around: who
/// pulls the ground takes nothing.
void Curtain::disableMouse(int lockType) {
    if (_isError || !_mouseLock || !_mouseLock->addLock(lockType)) return;
    letTap(false);
    if (lockType != MouseLock::REST_LOCK) CameraDragManager::enabled = false;
}

void Curtain::enableMouse(int lockType) {
    if (!_mouseLock) return;
    _mouseLock->removeLock(lockType);
    IVideoManager* video = _core.getVideoManager();
    if (video && video->isVideoPlaying()) return;
    if (!_mouseLock->isLocked()) letTap(true);
    if (lockType != MouseLock::REST_LOCK && (!_mouseLock->isLocked() || _mouseLock->isOnlyResting()))
        CameraDragManager::enabled = true;
}

bool Curtain::takesInput() const { return !_mouseLock || !_mouseLock->isLocked(); }

void Curtain::rest() {
    constexpr double REST = 0.25;
    GPointer::forgetPress();
    if (!_mouseLock) return;
    disableMouse(MouseLock::REST_LOCK);
    _rest = GTween::delay(REST, bind(this, [this] { enableMouse(MouseLock::REST_LOCK); }));
}

void Curtain::letTap(bool value) {
    GNode* game = _core.getCoreNode();
    if (!game) return;
    game->setMouseEnabled(value);
    game->setMouseChildren(value);
}
