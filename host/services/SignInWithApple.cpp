#include "host/services/SignInWithApple.h"
#include <stdexcept>
#include <utility>

namespace {
SignInWithApple::Callback loginCompletedCallback;
Callback<const SignInWithApple::Callback&> openDialog;
} // namespace

void SignInWithApple::install(const ::Callback<const Callback&>& dialog) { openDialog = dialog; }
bool SignInWithApple::IsSupported() { return bool(openDialog); }

void SignInWithApple::Login(const Callback& callback) {
    if (loginCompletedCallback) throw std::logic_error("Login called while another login is in progress");
    if (!openDialog) return;
    loginCompletedCallback = callback;
    openDialog(::bind([](const CallbackArgs& answer) { std::exchange(loginCompletedCallback, {})(answer); }));
}
