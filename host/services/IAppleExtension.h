#pragma once
#include "base/Callback.h"
#include <string>

/// How a dialog of "Sign in with Apple" ended.
struct AppleSignInResponse {
    bool success = false;
    std::string userId, idToken, errorMessage;
};

/// Sign in with Apple.
class IAppleExtension : public Object {
public:
    virtual bool isSupported() const = 0;
    virtual void logIn(const Callback<const AppleSignInResponse&>& callback) = 0;
};

class DummyAppleExtension : public IAppleExtension {
public:
    bool isSupported() const override { return false; }
    void logIn(const Callback<const AppleSignInResponse&>&) override {}
};
