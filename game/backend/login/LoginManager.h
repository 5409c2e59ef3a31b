#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "host/services/IFacebookExtension.h"
#include <string>

class AppleManager;
class IBackendCore;
class LoginRequestState;

/// Remembers how the player logs in, and starts the login of that kind. A changed kind counts only once the server has
/// accepted it: then it is committed, else rolled back.
class LoginManager : public AbstractGameObject, public IFacebookLogin {
public:
    static constexpr int NONE = 0, GUEST = 1, EMAIL_LOG = 2, FB = 4, APPLE = 5;

    explicit LoginManager(IBackendCore* core);
    void login(); // an attempt of several tries
    void loginWithFacebook(); // which may ask him first
    void giveUp(); // the attempt ends, whatever the server still says
    void logout(); // of the services, not of the game
    void loginCommit();
    void loginRollback() override;
    /// The server refused a remembered sign-in with Apple: asks for a fresh one.
    void renewAppleLogin();

    void initializeFacebookManager(const Callback<>& callback);
    IFacebookExtension* getFacebookManager() const;
    AppleManager* getAppleManager() const { return _appleManager.get(); } // null but on Apple's devices

    int getLoginType() const { return _loginType; }
    void setLoginType(int kind) { _loginType = kind; }
    void setLoginTypeNone() { setLoginType(NONE); }
    void setLoginTypeGuest() { setLoginType(GUEST); }
    void setLoginTypeEmailLogin() { setLoginType(EMAIL_LOG); }
    void setLoginTypeFB() { setLoginType(FB); }
    void setLoginTypeApple() { setLoginType(APPLE); }
    bool hasNoneLogin() const { return _loginType == NONE; }
    bool hasGuestLogin() const { return _loginType == GUEST; }
    bool hasPortalLogin() const { return _loginType == EMAIL_LOG; }
    bool hasFacebookLogin() const { return _loginType == FB; }
    bool hasAppleLogin() const { return _loginType == APPLE; }
    bool isFakeLogin() const { return _is_fake_login; }

    // Of the e-mail login
    const std::string& getStoredLogin() const { return _storedLogin; }
    void setStoredLogin(const std::string& value) { _storedLogin = value; }
    const std::string& getStoredPassword() const { return _storedPass; }
    void setStoredPassword(const std::string& value) { _storedPass = value; }
    /// The account that the player chose when there were two.
    const std::string& getLoginPrefPlayerId() const { return _loginPrefPlayerId; }
    void setLoginPrefPlayerId(const std::string& value) { _loginPrefPlayerId = value; }

    GCallback0& getOnFBManagerInitialized() override { return onFBManagerInitialized; }
    GCallback0& getOnFBSessionInitialized() override { return onFBSessionInitialized; }
    void showLoginScreen() override;

protected:
    void dispose_protected() override;

private:
    void loginConnect();
    void initializeAppleManager(const std::string& storedJwtToken, const std::string& storedIOSUserId);
    void storeEmailLogin();
    void storeAppleTokens();
    void callLoginRollback(const std::string&) { loginRollback(); }

    std::string _storedLogin, _storedPass, _loginPrefPlayerId;
    int _loginType = NONE, _backupLoginType = NONE;
    WeakRef<IBackendCore> _core;
    GCallback0 onFBManagerInitialized, onFBSessionInitialized;
    Ref<AppleManager> _appleManager;
    bool _is_fake_login = false;
    Ref<LoginRequestState> _requestState;
};
