#include "host/services/HostApple.h"
#include "base/Dynamic.h"
#include "client/log/MurroError.h"
#include <utility>

void HostApple::logIn(const Callback<const AppleSignInResponse&>& callback) {
    bool isOpen = bool(_callback);
    _callback = callback;
    if (!isOpen) SignInWithApple::Login(bind(this, &HostApple::onLogin));
}

void HostApple::onLogin(const SignInWithApple::CallbackArgs& answer) {
    // The token is as good as a password: no log sees it.
    MurroError::warning("HostApple onLogin",
                        Dynamic::object({{"userId", answer.userInfo.userId}, {"error", answer.error}}).toJson());
    std::exchange(_callback, {})({.success = answer.error.empty(),
                                  .userId = answer.userInfo.userId,
                                  .idToken = answer.userInfo.idToken,
                                  .errorMessage = answer.error});
}
