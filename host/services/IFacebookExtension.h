#pragma once
#include "engine/GCallback.h"
#include <string>

/// What the Facebook service wants of the login.
class IFacebookLogin {
public:
    virtual ~IFacebookLogin() = default;
    virtual GCallback0& getOnFBManagerInitialized() = 0; // the service is ready, or never will be: the start goes on
    virtual GCallback0& getOnFBSessionInitialized() = 0; // somebody is logged in there
    virtual void loginRollback() = 0;
    virtual void showLoginScreen() = 0; // unless the player is in the game
};

/// Logging in with Facebook.
class IFacebookExtension : public Object {
public:
    virtual std::string accessToken() const = 0; // "" when there is none
    virtual std::string userId() const = 0;
    virtual void init() = 0;
    virtual void facebookConnectClick() = 0;
    virtual void logout() = 0;
    virtual bool hasFacebookToken() const = 0;
    virtual IFacebookExtension* setCore(IFacebookLogin* login) = 0; // of the session that runs now; null at its end
};

class DummyFacebookExtension : public IFacebookExtension {
public:
    std::string accessToken() const override { return "jratk-xw-rnkxny-ffcci"; }
    std::string userId() const override { return "dummy-fb-id"; }
    void init() override {
        if (_login) _login->getOnFBManagerInitialized().dispatch();
    }
    void facebookConnectClick() override {}
    void logout() override {}
    bool hasFacebookToken() const override { return false; }
    IFacebookExtension* setCore(IFacebookLogin* login) override { return _login = login, this; }

private:
    IFacebookLogin* _login = nullptr;
};
