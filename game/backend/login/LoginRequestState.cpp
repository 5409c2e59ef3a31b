/*
 * Drives one login attempt by two timers: one limits how long a try may take, the other delays the
 * next try after a lost connection. Each try calls the callback given at construction, and both
 * kinds of failure meet in `handleError()`, which counts them. `_requesting` is the switch for all
 * of it: once it is false, late failures change nothing.
 */
#include "game/backend/login/LoginRequestState.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include <cmath>

LoginRequestState::LoginRequestState(IBackendCore* core, const Callback<>& loginConnectCallback)
    : _core(core), _loginConnectCallback(loginConnectCallback) {}

void LoginRequestState::start() {
    _requesting = true;
    _loginRetryCount = 0;
    DataManager* data = _core ? _core->getDataManager() : nullptr;
    // The object serves many attempts, so the listeners are added once, at the first start that
    // finds a `DataManager`.
    if (data && !std::exchange(_listenersInitialized, true)) {
        data->onSuccessLoginRequest.add(bind(this, &LoginRequestState::end));
        data->onInvalidLogin.add(bind(this, &LoginRequestState::end));
        data->onLoginConflict.add(bind(this, &LoginRequestState::end));
    }
    request();
}

void LoginRequestState::request() {
    _retryTween = nullptr;
    disposeTimeoutTween();
    // The limit is set before the request goes out, so that a failure reported within the callback
    // finds a timer to stop.
    _timeoutTween = GTween::delay(getTimeoutSeconds(), bind(this, &LoginRequestState::timeoutOccurred));
    _loginConnectCallback();
}

int LoginRequestState::getTimeoutSeconds() const {
    // The count is of failures so far: 0 and 1 give 20 seconds, 2 gives 40, 3 gives 60. Four
    // silent tries thus end after 140 seconds.
    return _loginRetryCount <= 1   ? LOGIN_TIMEOUT_SECONDS1
           : _loginRetryCount == 2 ? LOGIN_TIMEOUT_SECONDS2
                                   : LOGIN_TIMEOUT_SECONDS3;
}

// The failure is already counted when this is asked, so the pauses are 2, 4 and 8 seconds.
double LoginRequestState::getRetrySeconds() const { return std::pow(LOGIN_RETRY_SECONDS, _loginRetryCount); }

void LoginRequestState::timeoutOccurred() {
    _timeoutTween = nullptr;
    disposeRetryTween();
    handleError(true);
}

void LoginRequestState::onLoginIOError() {
    disposeTimeoutTween();
    disposeRetryTween();
    handleError(false);
}

void LoginRequestState::handleError(bool retryInstantly) {
    if (isDisposed() || !_requesting || !_core) return;
    _core->showNoConnectionIndicator();
    // Three failures lead to another try, the fourth ends the attempt. A timeout retries at once,
    // as it has done its waiting.
    if (++_loginRetryCount <= LOGIN_RETRY_COUNT) {
        if (retryInstantly) request();
        else _retryTween = GTween::delay(getRetrySeconds(), bind(this, &LoginRequestState::request));
        return;
    }
    MurroError::warning("LoginRequestState.handleError", "failed _loginRetryCount = " + formatNumber(_loginRetryCount));
    // Cleared before the signal is sent, so a listener may start a new attempt at once without
    // having it undone here.
    _requesting = false;
    DataManager* data = _core->getDataManager();
    if (!data) return;
    data->endLogin();
    data->onIOError.dispatch();
}

void LoginRequestState::end() {
    if (!_requesting) return;
    _requesting = false;
    disposeTimeoutTween();
    disposeRetryTween();
}

void LoginRequestState::disposeTimeoutTween() { _timeoutTween.stop(); }

void LoginRequestState::disposeRetryTween() { _retryTween.stop(); }

void LoginRequestState::onDispose() {
    disposeTimeoutTween();
    disposeRetryTween();
    _core = nullptr;
    _loginConnectCallback = {};
    Object::onDispose();
}
