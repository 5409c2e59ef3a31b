/*
 * Keeps the chosen kind of login with its credentials, and sends the matching request whenever a
 * try is due. The constructor takes the kind last written to the device's settings; after that the
 * setters change memory only. An attempt runs from `login()` through `LoginRequestState` back to
 * `loginConnect()`, which picks the form of `DataManager`. Afterwards `loginCommit()` writes kind
 * and credentials to the settings, or `loginRollback()` drops them and returns to the kind last
 * committed by this object.
 */
#include "game/backend/login/LoginManager.h"
#include "base/Numbers.h"
#include "client/Config.h"
#include "client/SystemUtil.h"
#include "client/capabilities/ICapabilities.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/Session.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/login/AppleManager.h"
#include "game/backend/login/LoginRequestState.h"
#include "host/services/StaticNativeExtension.h"

static PersistentStorageService& settings() { return PersistentStorageService::instance(); }

LoginManager::LoginManager(IBackendCore* core) : _core(core) {
    Session::local = true;
    Session::is_new = 0;
    // A tester's id wins over the configured one, and "0" stands in when there is neither.
    Session::setUid(!Session::testerFakeLogin.empty() ? Session::testerFakeLogin
                    : !Config::FAKE_PID.empty()       ? Config::FAKE_PID
                                                      : "0");
    Session::verification_key.clear(); // the former session's: nothing may leave with it any more
    _requestState = make<LoginRequestState>(core, bind(this, &LoginManager::loginConnect));
    // The kind is set before the attempt begins, because `loginConnect()` chooses the form by
    // `_loginType`.
    onFBSessionInitialized.add(bind(this, [this] {
        setLoginTypeFB();
        login();
    }));

    std::string lang = settings().getString("settings_lang");
    // A language saved in the settings wins; the device is asked only when none was saved.
    if (lang.empty() && Capabilities::instance()) lang = Capabilities::instance()->languageCode();
    LocalizationManager::changeLang(lang);

    // E-mail, password and token lie in the device's store for secrets.
    _loginType = settings().getInt("login_type", NONE);
    _storedLogin = settings().getString("login");
    _storedPass = settings().getString("password");
    bool isApple = Config::isPlatform(Config::PLATFORM_APPLE);
    std::string token = isApple ? settings().getString(ConfigValues::LOCAL_STORE_IOS_JWT_TOKEN) : "";
    // A kind whose credentials are incomplete can't be repeated, so it counts as no login: an
    // e-mail address without its password gives `NONE`.
    if ((_loginType == EMAIL_LOG && (_storedLogin.empty() || _storedPass.empty())) ||
        (_loginType == APPLE && token.empty()))
        _loginType = NONE;
    // An earlier login's address would only bar the way to the e-mail form.
    if (_loginType != EMAIL_LOG) _storedLogin = _storedPass = "";
    if (isApple) initializeAppleManager(token, settings().getString(ConfigValues::LOCAL_STORE_IOS_USER_ID));
}

void LoginManager::initializeAppleManager(const std::string& storedJwtToken, const std::string& storedIOSUserId) {
    _appleManager = AppleManager::getInstance(this);
    _appleManager->setToken(storedJwtToken);
    _appleManager->setUserId(storedIOSUserId);
    _appleManager->getOnLoginInvalid().add(bind(this, &LoginManager::callLoginRollback));
}

IFacebookExtension* LoginManager::getFacebookManager() const {
    return StaticNativeExtension::instance().facebookExtension();
}

void LoginManager::initializeFacebookManager(const Callback<>& callback) {
    // The callback is added before `init()`, so that an answer given within that call still
    // reaches it.
    onFBManagerInitialized.add(callback);
    getFacebookManager()->init();
}

void LoginManager::showLoginScreen() {
    // During a game the request is dropped, so a late answer from Facebook can't cover the game
    // with the login screen.
    if (_core && !_core->isInGame()) _core->showLoginScreen();
}

void LoginManager::login() { _requestState->start(); }

/// Until Facebook has answered he is who he was.
void LoginManager::loginWithFacebook() {
    // With a token at hand the signal is sent directly, and the constructor's listener sets the
    // kind and logs in. Otherwise that waits for the player's answer.
    if (getFacebookManager()->hasFacebookToken()) onFBSessionInitialized.dispatch();
    else getFacebookManager()->facebookConnectClick();
}

void LoginManager::giveUp() {
    // The attempt ends first: from then on `handleError()` ignores lost connections, and no
    // further try is started.
    _requestState->end();
    if (DataManager* data = _core ? _core->getDataManager() : nullptr) data->endLogin();
}

void LoginManager::logout() {
    getFacebookManager()->logout();
    if (_appleManager) _appleManager->logout();
}

void LoginManager::loginConnect() {
    DataManager* data = _core ? _core->getDataManager() : nullptr;
    // Retries are started by timers, so by then this object may be disposed or the core gone.
    if (isDisposed() || !data) return;
    MurroError::info("LoginManager.loginConnect", "_loginType: " + formatNumber(_loginType));
    // Without a stored Apple sign-in the try goes out as a guest's. The kind itself changes, so a
    // commit would then remember `GUEST`.
    if (_loginType == APPLE && (!_appleManager || !_appleManager->hasStoredLogin())) _loginType = GUEST;
    auto lost = bind(_requestState, &LoginRequestState::onLoginIOError);
    _is_fake_login = SystemUtil::instance().isFakeLoginUsed();
    // A fake login goes before every kind, but leaves `_loginType` as it is.
    if (_is_fake_login) return data->fakeLogin(lost);
    switch (_loginType) {
    case GUEST: return data->guestLogin(lost);
    case EMAIL_LOG: return data->portalLogin(lost, _storedLogin, _storedPass, _loginPrefPlayerId);
    case FB: return data->facebookLogin(lost, _loginPrefPlayerId);
    case APPLE: return data->appleLogin(lost, _appleManager->getToken(), _loginPrefPlayerId);
    // `NONE` ends here as well: it uses the Facebook form, without a preferred player.
    default: return data->facebookLogin(lost);
    }
}

void LoginManager::loginCommit() {
    MurroError::info("LoginManager.loginCommit", "_loginType: " + formatNumber(_loginType));
    // Credentials go with the kind they belong to, since the constructor discards an e-mail or
    // Apple kind that lacks them.
    if (_loginType == EMAIL_LOG) storeEmailLogin();
    if (_loginType == APPLE) storeAppleTokens();
    settings().setInt("login_type", _loginType);
    _backupLoginType = _loginType;
    _loginPrefPlayerId.clear();
}

void LoginManager::storeEmailLogin() {
    settings().setString("login", _storedLogin);
    settings().setString("password", _storedPass);
}

void LoginManager::storeAppleTokens() {
    if (!_appleManager) return;
    settings().setString(ConfigValues::LOCAL_STORE_IOS_USER_ID, _appleManager->getUserId());
    settings().setString(ConfigValues::LOCAL_STORE_IOS_JWT_TOKEN, _appleManager->getToken());
}

void LoginManager::loginRollback() {
    MurroError::info("LoginManager.loginRollback",
                     std::string("(_appleManager != null) ") + (_appleManager ? "true" : "false") + " _loginType: " +
                         formatNumber(_loginType) + " _backupLoginType: " + formatNumber(_backupLoginType));
    Session::testerFakeLogin.clear();
    _storedLogin.clear();
    _storedPass.clear();
    _loginPrefPlayerId.clear();
    // This must compare the refused kind, so it comes before the backup is put back. Storing after
    // `logout()` writes what the manager holds then, not what it held when it was refused.
    if (_appleManager && _loginType == APPLE) {
        _appleManager->logout();
        storeAppleTokens();
    }
    // The backup is filled by `loginCommit()` alone, not from the settings: before the first
    // commit a rollback leads to `NONE`, even if the settings named another kind.
    _loginType = _backupLoginType;
}

void LoginManager::renewAppleLogin() {
    if (!_appleManager) return;
    MurroError::info("Retrying apple login, clearing saved credentials");
    // The remembered sign-in has to go first, or `login()` would send the refused token again
    // instead of opening the dialog.
    _appleManager->logout();
    setLoginTypeApple(); // the rollback has put another kind in its place
    _appleManager->login();
}

void LoginManager::dispose_protected() {
    // The listener is found by an equal binding, so this one must name the same object and method
    // as in `initializeAppleManager()`.
    if (_appleManager) _appleManager->getOnLoginInvalid().remove(bind(this, &LoginManager::callLoginRollback));
    _appleManager = nullptr;
    _requestState->dispose();
    AbstractGameObject::dispose_protected();
}
