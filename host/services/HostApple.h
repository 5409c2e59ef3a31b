#pragma once
#include "host/services/IAppleExtension.h"
#include "host/services/SignInWithApple.h"

/// Signs the player in with Apple by the system's own dialog.
class HostApple : public IAppleExtension {
public:
    bool isSupported() const override { return SignInWithApple::IsSupported(); }
    /// Who asks while the dialog is open gets its answer in place of the one before.
    void logIn(const Callback<const AppleSignInResponse&>& callback) override;

private:
    void onLogin(const SignInWithApple::CallbackArgs& answer);
    Callback<const AppleSignInResponse&> _callback;
};
