#pragma once
#include "engine/GCallback.h"
#include <string>

namespace chat {

enum class FirebaseAuthState { Unsigned, SignInProcess, Signed };

/// Signs the player in to the chat's database, with a token from the game server.
class FirebaseAuthService : public Object {
public:
    FirebaseAuthService(); // begins a session
    void Init();
    void SetTokenAndSignIn(const std::string& token) { SignIn(token); }
    void SignIn(const std::string& token);
    void SignOut();
    FirebaseAuthState getState() const { return State; }
    const std::string& getUid() const { return Uid; } // stays after signing out

    // Either may come more than once.
    GCallback0 Authenticated;
    GCallback0 AuthenticateFailed;

protected:
    void onDispose() override;

private:
    void signedIn(const std::string& error);
    void AuthStateChanged();

    int _sessionToken;
    FirebaseAuthState State = FirebaseAuthState::Unsigned;
    std::string _user, Uid;
};

} // namespace chat
