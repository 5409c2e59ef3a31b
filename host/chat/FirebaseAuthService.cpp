/*
 * Signs a player in to the cloud database and tells listeners how it went. State goes from
 * Unsigned through SignInProcess to Signed, either by the answer to SignIn or by the database's
 * own report of a changed user. Both paths meet in _user, the user already reported, so that a
 * report which brings nothing new is ignored. Init must run for those reports to be heard.
 */
#include "host/chat/FirebaseAuthService.h"
#include "engine/GDebug.h"
#include "host/chat/ChatDocuments.h"
#include "host/chat/CloudDatabase.h"

namespace chat {

// Raising the shared counter ends every earlier session: objects that copied the old value find it
// changed. Those of this session must therefore be made after this service.
FirebaseAuthService::FirebaseAuthService() : _sessionToken(++SessionCounter::ValidatorToken) {}

void FirebaseAuthService::Init() {
    State = FirebaseAuthState::Unsigned;
    if (CloudDatabase* database = CloudDatabase::instance())
        database->onUserChanged.add(bind(this, &FirebaseAuthService::AuthStateChanged));
}

void FirebaseAuthService::SignIn(const std::string& token) {
    CloudDatabase* database = CloudDatabase::instance();
    // Already signed: the caller gets his event at once and the token isn't used. While a sign-in
    // is under way, a further call does nothing and its token is dropped.
    if (State == FirebaseAuthState::Signed) {
        Authenticated.dispatch();
    } else if (State == FirebaseAuthState::Unsigned && !token.empty() && database && !isDisposed()) {
        State = FirebaseAuthState::SignInProcess;
        database->signInWithCustomToken(token, bind(this, &FirebaseAuthService::signedIn));
    }
}

void FirebaseAuthService::signedIn(const std::string& error) {
    State = FirebaseAuthState::Unsigned;
    // An answer that belongs to an older session raises neither event.
    if (_sessionToken != SessionCounter::ValidatorToken) {
        GDebug::warning("FirebaseAuth SignInWithCustomTokenAsync - disposed or invalid session.");
    } else if (!error.empty()) {
        GDebug::warning("FirebaseAuth SignInWithCustomTokenAsync encountered an error: " + error);
        AuthenticateFailed.dispatch();
    } else {
        State = FirebaseAuthState::Signed;
        // With _user set here, a later report of the same user stops early in AuthStateChanged. If
        // the report comes first, Authenticated is dispatched twice.
        Uid = _user = CloudDatabase::instance()->getCurrentUser();
        Authenticated.dispatch();
    }
}

/// The next one may sign in before the database has said that this one is gone.
void FirebaseAuthService::SignOut() {
    if (State != FirebaseAuthState::Signed) return;
    State = FirebaseAuthState::Unsigned;
    // Must be empty before the database reports the sign-out: that report then equals _user and is
    // ignored, instead of setting the next sign-in back from SignInProcess to Unsigned.
    _user.clear();
    CloudDatabase::instance()->signOut();
}

/// The database remembers its user from one start to the next, so he may be there before anybody signs in.
void FirebaseAuthService::AuthStateChanged() {
    std::string user = CloudDatabase::instance()->getCurrentUser();
    if (user == _user) return;
    if (user.empty()) {
        GDebug::info("FirebaseAuthService: Signed out " + Uid);
        State = FirebaseAuthState::Unsigned;
    }
    _user = user;
    if (user.empty()) return;
    GDebug::info("FirebaseAuthService: Signed in " + user);
    State = FirebaseAuthState::Signed;
    Uid = user;
    Authenticated.dispatch();
}

void FirebaseAuthService::onDispose() {
    Authenticated.removeAll();
    AuthenticateFailed.removeAll();
    State = FirebaseAuthState::Unsigned;
    Object::onDispose();
}

} // namespace chat
