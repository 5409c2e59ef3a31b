/*
 * Decides around videos and interstitials whether to ask for tracking permission, and holds the
 * caller's continuation until there is an answer. The display methods pass through
 * isFreeToDisplayByDefault, which tests the platform, the player's row, the time since the last
 * answer and the native service. displayPopup then opens the game's own question or goes straight
 * to the native dialog; both ways lead to executeDisplayPopupCallbacks. The chosen row is cached
 * in `_idfaPopupDefId`, which later steps read directly, so getIdfaPopupDefId has to run before
 * them. Answers and their time lie in persistent settings.
 */
#include "game/backend/login/AppTrackingTransparencyPopupManager.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/Config.h"
#include "client/ReflectUtil.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/tween/GTween.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/csv_loaders/IdfaPopupLoaderCSV.h"
#include "host/services/IAtTrackingExtension.h"
#include "host/services/StaticNativeExtension.h"

static const Register<AppTrackingTransparencyPopupManager> registered("AppTrackingTransparencyPopupManager");

namespace {

constexpr double NEXT_MOMENT = 0.01, AFTER_DIALOG = 0.1; // seconds

PersistentStorageService& settings() { return PersistentStorageService::instance(); }
IAtTrackingExtension* service() { return StaticNativeExtension::instance().attrackingExtension(); }

} // namespace

bool AppTrackingTransparencyState::isAlreadyAuthorizatitonSuccess() { return settings().getInt("att_success") == 1; }
void AppTrackingTransparencyState::setAuthorizatitonSuccess() { settings().setInt("att_success", 1); }
bool AppTrackingTransparencyState::isAlreadyAuthorizatitonFailed() { return settings().getInt("att_failed") == 1; }
void AppTrackingTransparencyState::setAuthorizatitonFailed() { settings().setInt("att_failed", 1); }

// A time or a count of 0 means that no question was answered yet. The comparison is strict: asked
// at 1000 with a delay of 600, 1600 is still too early and 1601 is free.
bool AppTrackingTransparencyState::hasDelayPassed(int now, int delay) {
    int asked = settings().getInt("att_ask_timestamp");
    return !asked || !settings().getInt("att_ask_count") || asked + delay < now;
}

void AppTrackingTransparencyState::saveInGameDialogDisplayed(int now) {
    settings().setInt("att_ask_count", settings().getInt("att_ask_count") + 1);
    settings().setInt("att_ask_timestamp", now);
}

using Remembered = AppTrackingTransparencyState;

// Until this has run on iOS, `_enabled` is false and no question is ever shown; callbacks are then
// merely passed on.
void AppTrackingTransparencyPopupManager::init(IdfaPopupLoaderCSV* loader, int (*getLevel)(), Opener openPopup) {
    _loader = loader;
    _getLevel = getLevel;
    _openPopup = openPopup;
    _enabled = Config::isOperationSystem(Config::OS_IOS);
}

// Continuations that still wait are dropped here without being called.
void AppTrackingTransparencyPopupManager::dispose_protected() {
    _enabled = false;
    _displayPopupCallbacks.clear();
    GameManagerInstance::dispose_protected();
}

// The callback runs in either case: after the answer, or a hundredth of a second later when
// nothing is asked.
void AppTrackingTransparencyPopupManager::displayPreVideo(const Callback<>& callback) {
    if (isFreeToDisplay(true)) displayPopup(true, callback);
    else GTween::delay(NEXT_MOMENT, callback);
}

void AppTrackingTransparencyPopupManager::displayPostVideo() {
    if (isFreeToDisplay(false)) displayPopup(false, {});
}

// Takes the default test, so the row's switches for before and after a video have no say here.
bool AppTrackingTransparencyPopupManager::displayPreInterstitial(const Callback<>& callback) {
    bool asks = isFreeToDisplayByDefault();
    if (asks) displayPopup(true, callback);
    else GTween::delay(NEXT_MOMENT, callback);
    return asks;
}

int AppTrackingTransparencyPopupManager::getIdfaPopupDefId() {
    const char* place = "AppTrackingTransparencyPopupManager.getIdfaPopupDefId";
    // A row, or the 0 of a player outside all shares, is kept from then on. The two failures below
    // return 0 without storing it, so a later call tries again.
    if (_idfaPopupDefId >= 0) return _idfaPopupDefId;
    int player = ReflectUtil::stringToIntDef(Session::getUid(), 0);
    if (!player) {
        MurroError::warning(place, "Invalid PID: " + Session::getUid());
        return 0;
    }
    if (!_loader) {
        MurroError::warning(place, "loader is null");
        return 0;
    }
    _idfaPopupDefId = 0;
    int sum = 0;
    // The shares are added up in the order of the keys and compared with the last two digits of
    // the player's number. With rows of 20 and 30 percent, a player ending in 35 is past 20 but
    // below 50 and gets the second row; one ending in 67 gets none and stays at 0.
    for (int id : _loader->getKeys()) {
        sum += _loader->getPercentOfPlayers(id);
        if (player % 100 >= sum) continue;
        _idfaPopupDefId = id;
        break;
    }
    return _idfaPopupDefId;
}

int AppTrackingTransparencyPopupManager::getDelay() {
    int id = getIdfaPopupDefId();
    if (!id) return 0;
    // A level equal to the threshold already counts as high. Without a level function the low
    // level's delay is used.
    return _getLevel && _getLevel() >= _loader->getLowLevelThreshold(id) ? _loader->getHighLevelDelay(id)
                                                                         : _loader->getLowLevelDelay(id);
}

bool AppTrackingTransparencyPopupManager::isFreeToDisplayByDefault() {
    // This call also fills the cache that the next line reads as `variant`.
    if (!_enabled || getIdfaPopupDefId() <= 0) return false;
    int delay = getDelay(), variant = _idfaPopupDefId;
    if (delay < 1) {
        MurroError::warning("AppTransparencyPopupManager.delay",
                            "invalid delay " + formatNumber(delay) + " defId: " + formatNumber(variant));
        return false;
    }
    // It stands before the questions to the service, so a settled state too is reported only once
    // the delay has passed.
    if (!Remembered::hasDelayPassed(ServerTime::now(), delay)) return false;
    if (service()->isFreeToDisplay()) return true;
    // The player has settled it in the system; it is told once.
    if (service()->isAuthorized()) {
        if (!Remembered::isAlreadyAuthorizatitonSuccess()) {
            DWHEvents::sendTrackingAuthorization("already_determined", variant);
            Remembered::setAuthorizatitonSuccess();
        }
    } else if (service()->isDenied()) {
        if (!Remembered::isAlreadyAuthorizatitonFailed()) {
            DWHEvents::sendTrackingAuthorization("already_determined", variant);
            Remembered::setAuthorizatitonFailed();
        }
    } else if (service()->isRstricted()) DWHEvents::sendTrackingAuthorization("restricted", variant);
    else if (service()->isError()) DWHEvents::sendTrackingAuthorization("error", variant);
    return false;
}

// The default test has to come first: it makes sure that a row above 0 is chosen before the loader
// is asked about it.
bool AppTrackingTransparencyPopupManager::isFreeToDisplay(bool beforeVideo) {
    return isFreeToDisplayByDefault() &&
           (beforeVideo ? _loader->isBeforeVideo(_idfaPopupDefId) : _loader->isAfterVideo(_idfaPopupDefId));
}

void AppTrackingTransparencyPopupManager::displayPopup(bool alwaysOnTop, const Callback<>& callback) {
    // Stored before anything opens, so that an answer finds the callback in the list.
    addDisplayPopupCallback(callback);
    if (!_loader->isIngameDialogDisplayed(_idfaPopupDefId)) return displayNativeDialog();
    Dynamic data =
        Dynamic::object({{"callbackConfirm", bind(this, &AppTrackingTransparencyPopupManager::displayNativeDialog)},
                         {"callbackCancel", bind(this, &AppTrackingTransparencyPopupManager::handlePopupCancel)}});
    // If the question could not be opened, nobody will answer it; the waiting callbacks are then
    // released so that the video is not held up.
    if (_openPopup && _openPopup(data, alwaysOnTop)) DWHEvents::sendTrackingAuthorization("presented", _idfaPopupDefId);
    else GTween::delay(NEXT_MOMENT, bind(this, &AppTrackingTransparencyPopupManager::executeDisplayPopupCallbacks));
}

void AppTrackingTransparencyPopupManager::addDisplayPopupCallback(const Callback<>& callback) {
    auto& list = _displayPopupCallbacks;
    // An empty callback, as displayPostVideo passes it, must stay out, since
    // executeDisplayPopupCallbacks calls whatever is in the list.
    if (callback) addUnique(list, callback);
}

void AppTrackingTransparencyPopupManager::executeDisplayPopupCallbacks() {
    // The last one added runs first. Each is taken out before its call, so a callback that leads
    // back here is not run twice, and one added meanwhile is still handled by this loop.
    while (!_displayPopupCallbacks.empty()) {
        Callback<> last = _displayPopupCallbacks.back();
        _displayPopupCallbacks.pop_back();
        last();
    }
}

void AppTrackingTransparencyPopupManager::displayNativeDialog() {
    service()->requestTrackingAuthorization(bind(this, &AppTrackingTransparencyPopupManager::handleNativeDialogResult));
}

// Both answers start the delay anew; the marks set here also keep isFreeToDisplayByDefault from
// reporting the same outcome again as "already_determined".
void AppTrackingTransparencyPopupManager::handleNativeDialogResult(bool success) {
    Remembered::saveInGameDialogDisplayed(ServerTime::now());
    DWHEvents::sendTrackingAuthorization(success ? "authorized" : "denied", _idfaPopupDefId);
    if (success) Remembered::setAuthorizatitonSuccess();
    else Remembered::setAuthorizatitonFailed();
    GTween::delay(AFTER_DIALOG, bind(this, &AppTrackingTransparencyPopupManager::executeDisplayPopupCallbacks));
}

// The native dialog was not reached, so neither mark is set; only the delay starts again, after
// which the question may return.
void AppTrackingTransparencyPopupManager::handlePopupCancel() {
    DWHEvents::sendTrackingAuthorization("postponed", _idfaPopupDefId);
    Remembered::saveInGameDialogDisplayed(ServerTime::now());
    executeDisplayPopupCallbacks();
}
