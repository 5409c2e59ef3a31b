#pragma once
#include "base/Callback.h"
#include <string>

/// What the game uses of Facebook's own library. Phones bring it, the desk has a stand-in (`desk/phone/`).
class IFacebookSdk : public Object {
public:
    virtual bool isInitialized() const = 0;
    virtual void initialize(const Callback<>& done) = 0; // `done` comes once, also when it has failed
    virtual bool isLoggedIn() const = 0;
    /// Asks the player. The answer: whether he has cancelled, and what the dialog said.
    virtual void logIn(const Callback<bool, const std::string&>& done) = 0;
    virtual void logOut() = 0;
    virtual std::string getToken() const = 0; // "" when nobody is logged in
    virtual std::string getUserId() const = 0;
    virtual void activateApp() = 0; // reports that somebody plays
    virtual void enableAdvertiserTracking() = 0;

    static void install(Ref<IFacebookSdk> sdk); // before the host starts
    static IFacebookSdk& instance(); // without one nobody can log in there
};
