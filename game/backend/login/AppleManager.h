#pragma once
#include "engine/GCallback.h"
#include <string>

class LoginManager;
struct AppleSignInResponse;

/// Signs the player in with Apple, where the device offers it. It outlives sessions; each new login manager takes it over.
class AppleManager : public Object {
public:
    static AppleManager* getInstance(LoginManager* login);

    bool loginAvailable() const;
    /// With a stored sign-in at once, else by the system's dialog.
    void login();
    bool hasStoredLogin() const { return !_jwtToken.empty() && !_userId.empty(); }
    bool isLoginFromSavedCredentials() const { return _loginFromSavedCredentials; }
    void logout(); // the next login opens the dialog
    const std::string& getToken() const { return _jwtToken; }
    void setToken(const std::string& value) { _jwtToken = value; }
    const std::string& getUserId() const { return _userId; }
    void setUserId(const std::string& value) { _userId = value; }
    GCallback1<const std::string&>& getOnLoginInvalid() { return _onInvalidLogin; }

private:
    void loginSuccess(const AppleSignInResponse& response);
    WeakRef<LoginManager> _login;
    std::string _jwtToken, _userId;
    bool _loginFromSavedCredentials = false;
    GCallback1<const std::string&> _onInvalidLogin;
};
