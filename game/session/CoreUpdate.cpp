// The running side: each frame, the app's coming and going, the back key, and the way to a new session.
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "client/timers/TimeUtils.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/IVideoRewardsManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/login/LoginManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/DownloadManager.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/money/payments/PaymentManager.h"
#include "game/people/notifications/PushNotificationsManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/TopMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/OpenPanel.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/login/LoginScreenManager.h"
#include "game/screens/popups/ExitGamePopup.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/templates/HostPopup.h"
#include "game/session/Presence.h"
#include "game/story/tutorial/TutorialManager.h"
#include "game/world/hero/OnStartSkinSelectionManager.h"
#include "host/services/IChatExtension.h"
#include "host/services/IVideoManager.h"
#include "host/services/IVideoRewardsExtension.h"
#include "host/services/StaticNativeExtension.h"
#include <exception>

static constexpr double LOGIC_STEP = 500; // milliseconds

/// Whoever has been away hears from the server what time it is, and it gets what has waited.
static void synchronize(DataManager* data) {
    if (!data || readInt(data->getMainXml()["config_campswitch_recipe_force"]) & 2) return;
    try {
        data->flush(true);
    } catch (const std::exception& error) {
        MurroError::warning("Core.onAppActivate", std::string("error: ") + error.what(), false);
    }
}

// Frames

void Core::update(double p_delta) {
    if (isDisposed()) return;
    ServerTime::update();
    // A closed lid tells nobody, and a puzzle stops these frames: it is a return all the same.
    if (double missing = ServerTime::takeMissing(); missing > 0 && isInGame()) {
        MurroError::info("Back after " + formatNumber(missing) + " seconds without frames");
        if (missing > Presence::LONGEST_PAUSE) return restart();
        synchronize(_dataManager);
    }
    if (!isError()) _onUpdate.dispatch();
    if (isError() || isDisposed()) return;
    _updateOncePerSecond += _canUpdateLogic ? p_delta : 0;
    if (_updateOncePerSecond >= LOGIC_STEP) {
        _updateOncePerSecond = 0;
        if (_storiesManager) _storiesManager->update();
        if (_energyManager) _energyManager->update();
        if (_inventoryManager) _inventoryManager->update();
        if (_gameManagers) _gameManagers->update();
        if (_downloadManager) _downloadManager->update(p_delta);
    }
    if (_canUpdateLogic && _paymentManager) _paymentManager->update(p_delta);
    if (_loginScreenManager) _loginScreenManager->update(p_delta);
    if (_onStartSkinSelectionManager) _onStartSkinSelectionManager->update(p_delta);
    if (_canUpdateLogic) {
        _screenManager->update(p_delta);
        _popupManager->update(p_delta);
        _tutorialManager->update();
        _topMenu->update(p_delta);
    }
    if (_canUpdateLogic) _dataManager->processClientCommands();
    _curtain->update(p_delta);
    StaticNativeExtension::instance().chatExtension()->update(ServerTime::getTimestamp());
}

void Core::addUpdateListener(const Callback<>& p_callback) {
    _onUpdate.remove(p_callback);
    _onUpdate.add(p_callback);
}

void Core::removeUpdateListener(const Callback<>& p_callback) { _onUpdate.remove(p_callback); }

// Coming and going

/// The system may end an app that isn't on the screen, without another word.
void Core::sayGoodbye() {
    _owedRewards->payAll();
    onLastMoment.dispatch();
    if (_inventoryManager) _inventoryManager->tellSpent(); // also what has just been given away in a talk
    _owedRewards->payAll(); // .. which may have finished a quest
    if (_dataManager) _dataManager->sendEverything();
}

/// The reminders are for the time that begins now, in which no frame runs.
void Core::onStageDeactivate() {
    if (isDisposed()) return;
    sayGoodbye();
    if (_gameManagers && _gameManagers->getPushNotificationsManager() && !getActiveScreen().empty())
        _gameManagers->getPushNotificationsManager()->scheduleAll();
    onAppActivateChange(false);
}
void Core::onStageActivate() { onAppActivateChange(true); }

/// No frame runs while the app is away, so what a departure asks for happens at the return, or with it.
void Core::onAppActivateChange(bool p_active) {
    if (isDisposed()) return;
    _isAppActive = p_active;
    GTween::delay(0, bind(this, &Core::handleAppActivateChange));
}

void Core::handleAppActivateChange() {
    if (_isAppActive) ServerTime::takeMissing(); // it is dealt with here
    int away = GetTimer::getLastInactiveDuration();
    std::string after = "APP_ACTIVATED after " + formatNumber(away) + " seconds";
    if (_isAppActive && away > Presence::LONGEST_PAUSE) {
        if (_restarting) return MurroError::info(after + " but already restarting. Nothing happens");
        MurroError::info(after + ". Restarting");
        return restart();
    }
    MurroError::info(_isAppActive ? after : "APP_DEACTIVATED");
    if (_isAppActive) synchronize(_dataManager);
    IVideoRewardsManager* videos = _backendManagers ? _backendManagers->getVideoRewardsManager() : nullptr;
    if (_isAppActive) {
        if (_soundManager) _soundManager->onAppActivate();
        if (videos) videos->onAppActivate();
    } else {
        if (_soundManager) _soundManager->onAppDeactivate();
        if (videos) videos->onAppDeactivate();
    }
}

// The back key

bool Core::onSystemBackButton() {
    if (StaticNativeExtension::instance().videoRewardsExtension()->isShowing()) return true;
    if (_videoManager && _videoManager->isVideoPlaying()) {
        _videoManager->finishVideo();
        return true;
    }
    // Whoever holds back the taps holds back this key, too. What is just coming isn't meant by it.
    if (isError() || !_curtain->takesInput() || (_popupManager && _popupManager->isChanging())) return true;
    if (_onStartSkinSelectionManager && _onStartSkinSelectionManager->back()) return true;
    AbstractPopup* front = _popupManager ? _popupManager->getFrontPopup() : nullptr;
    // A login that was opened from the game lies over all of it but popups from templates.
    PopupManager* logins = getLoginScreenPopupManager();
    if (logins && logins->isVisiblePopup() && !dynamic_cast<HostPopupHolder*>(front))
        return _loginScreenManager->back();
    if (front) { // one that waits until somebody has spoken isn't meant
        _popupManager->onSystemBackButton();
        rest(); // a second press isn't meant for what lies behind
        return true;
    }
    if (OpenPanel::ask(&OpenPanel::closePanel) || (_screenManager && _screenManager->onSystemBackButton())) {
        rest();
        return true;
    }
    if (_popupManager) {
        _popupManager->showDialog<ExitGamePopup>({}, {.alwaysOnTop = true});
        return true;
    }
    return _loginScreenManager && _loginScreenManager->back();
}

void Core::hideAllDialogs() {
    if (_popupManager) _popupManager->hideAllDialogs();
    if (_loginScreenManager) _loginScreenManager->hideAllDialogs();
    if (_onStartSkinSelectionManager) _onStartSkinSelectionManager->hideAllDialogs();
}

// A new session

void Core::giveUp() {
    _restarting = false; // it ended here: the next long absence may try again
    if (_loginManager) _loginManager->giveUp();
    hideLoginScreen();
    hideAllDialogs();
    if (_loadersManager) _loadersManager->stopLoading();
    if (!_soundManager) return;
    _soundManager->hold(); // whatever comes to its end now
    _soundManager->stopMusic();
    _soundManager->stopSounds();
}

/// The host listens: it disposes this core and builds another one.
void Core::restart() {
    if (_screenManager) _screenManager->hideAllTextInputs();
    if (_popupManager) _popupManager->hideAllTextInputs();
    if (VideoRewardsManager* videos = VideoRewardsManager::of(this))
        videos->addDebugLog(_restarting ? "Core.restart + Already restarting!" : "Core.restart");
    if (_restarting) MurroError::warning("Core.restart", "Already restarting!");
    else MurroError::info("Core.restart");
    _curtain->forgetError();
    _restarting = true;
    onRestart.dispatch();
}
