#pragma once
#include "base/Callback.h"
#include "engine/tween/RunningTween.h"

class DataManager;
class IBackendCore;

/// One attempt to log in: up to four tries, each with a time limit, and growing pauses after lost connections.
class LoginRequestState : public Object {
public:
    static constexpr int LOGIN_TIMEOUT_SECONDS1 = 20, LOGIN_TIMEOUT_SECONDS2 = 40, LOGIN_TIMEOUT_SECONDS3 = 60;
    static constexpr int LOGIN_RETRY_SECONDS = 2, LOGIN_RETRY_COUNT = 3;

    LoginRequestState(IBackendCore* core, const Callback<>& loginConnectCallback);
    void start();
    void onLoginIOError(); // the try lost its connection
    void end(); // there is an answer, or nobody waits for it any more

protected:
    void onDispose() override;

private:
    void request();
    void timeoutOccurred();
    void handleError(bool retryInstantly);
    int getTimeoutSeconds() const;
    double getRetrySeconds() const;
    void disposeTimeoutTween();
    void disposeRetryTween();

    WeakRef<IBackendCore> _core;
    Callback<> _loginConnectCallback;
    int _loginRetryCount = 0; // failures of this attempt
    bool _listenersInitialized = false, _requesting = false;
    RunningTween _timeoutTween, _retryTween;
};
