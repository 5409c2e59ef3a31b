#pragma once
#include "base/Callback.h"
#include <string>

/// The system's dialog "Sign in with Apple". One at a time: whoever asks while it is open has made a mistake.
class SignInWithApple {
public:
    struct UserInfo {
        std::string userId, idToken;
    };
    struct CallbackArgs {
        UserInfo userInfo;
        std::string error; // "" when he has signed in
    };
    using Callback = ::Callback<const CallbackArgs&>;

    static bool IsSupported();
    static void Login(const Callback& callback);

    /// What opens it, on devices that have it. It answers once, on the main thread and never at once.
    static void install(const ::Callback<const Callback&>& dialog);
};
