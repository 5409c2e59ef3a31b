#pragma once
#include "host/services/IFacebookSdk.h"

/// Facebook on the desk: asks whether to log in, and remembers that for this device. Its owner has one account.
class DeskFacebook : public IFacebookSdk {
public:
    explicit DeskFacebook(const std::string& folder); // of its file
    bool isInitialized() const override { return _isInitialized; }
    void initialize(const Callback<>& done) override;
    bool isLoggedIn() const override { return !_token.empty(); }
    void logIn(const Callback<bool, const std::string&>& done) override;
    void logOut() override { keep(""); }
    std::string getToken() const override { return _token; }
    std::string getUserId() const override;
    void activateApp() override {}
    void enableAdvertiserTracking() override {}

private:
    void keep(const std::string& token);
    std::string _file, _token;
    bool _isInitialized = false;
};
