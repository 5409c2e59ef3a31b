/*
 * Obtains a token and a user id from the native Apple service and passes control to the login
 * manager once both are held. login uses a held pair at once or opens the system's dialog, whose
 * reply arrives in loginSuccess; an unusable reply is dispatched to the invalid-login callback
 * instead.
 */
#include "game/backend/login/AppleManager.h"
#include "base/Dynamic.h"
#include "client/Config.h"
#include "client/log/MurroError.h"
#include "game/backend/login/LoginManager.h"
#include "host/services/IAppleExtension.h"
#include "host/services/StaticNativeExtension.h"

static const char* const PLACE = "AppleManager.loginSuccess";

AppleManager* AppleManager::getInstance(LoginManager* login) {
    // The reference is allocated once and not released, so token and user id survive a change of
    // login manager.
    static auto* held = new Ref<AppleManager>(make<AppleManager>());
    (*held)->_login = login;
    return *held;
}

bool AppleManager::loginAvailable() const {
    if (!Config::isPlatform(Config::PLATFORM_APPLE)) {
        MurroError::info("AppleManager.loginAvailable - device is not iOS");
        return false;
    }
    bool supported = StaticNativeExtension::instance().appleExtension()->isSupported();
    MurroError::info(std::string("AppleManager.loginAvailable - ") + (supported ? "true" : "false"));
    return supported;
}

void AppleManager::login() {
    IAppleExtension* service = StaticNativeExtension::instance().appleExtension();
    if (!service->isSupported()) return;
    // Set before the login manager is called, so that it can already ask where the credentials
    // came from.
    _loginFromSavedCredentials = hasStoredLogin();
    if (!_loginFromSavedCredentials) service->logIn(bind(this, &AppleManager::loginSuccess));
    else if (_login) _login->login();
}

// Failures arrive here too. A reply that succeeds but lacks the token or the id is stored with its
// gap, fails hasStoredLogin and ends in the same dispatch as a refusal.
void AppleManager::loginSuccess(const AppleSignInResponse& response) {
    // Name and address of the player stay out of the log.
    std::string told =
        Dynamic::object({{"success", response.success}, {"errorMessage", response.errorMessage}}).toJson();
    if (!response.success) {
        MurroError::warning(PLACE, "Login failed: " + told);
    } else {
        _jwtToken = response.idToken;
        _userId = response.userId;
        if (_jwtToken.empty()) MurroError::warning(PLACE, "Missing token: " + told);
        if (_userId.empty()) MurroError::warning(PLACE, "Missing User ID: " + told);
        if (hasStoredLogin()) {
            MurroError::info(PLACE, "Login success");
            if (_login) _login->login();
            return;
        }
    }
    MurroError::info(PLACE, "Invalid login dispatch");
    _onInvalidLogin.dispatch(told);
}

void AppleManager::logout() {
    _jwtToken.clear();
    _userId.clear();
}
