#pragma once
#include "base/Dynamic.h"
#include <string>

class DataManager;
class IUserAgreements;

/// What the road to the server asks of the game around it: signs of trouble, error views, a restart. `Core` is one;
/// tests put a small one in its place.
class IBackendCore {
public:
    virtual ~IBackendCore() = default;

    // Trouble
    virtual void showNoConnectionIndicator() = 0;
    virtual void hideNoConnectionIndicator() = 0;
    virtual void serverError(const std::string& p_msg_for_player, const std::string& p_msg_for_console,
                             const Dynamic& p_error = {}, const std::string& p_errorKey = "",
                             const std::string& p_overridenLogName = "") = 0;
    virtual void errorNewServerVersion() = 0;
    virtual void errorTeamsServerWarning() = 0;
    virtual void restart() = 0;

    // While playing
    virtual bool getGemsDirty() const { return false; }
    virtual void setGemsDirty(bool) {}
    virtual void changeLang(const std::string&) {}

    // Login and profile
    virtual DataManager* getDataManager() const { return nullptr; }
    virtual bool isInGame() const { return false; } // logged in, and the profile is here
    virtual void showLoginScreen() {} // the player chooses how to go on
    virtual std::string getText(const std::string& key) { return key; } // in the player's language
    virtual std::string getLoginScreenLanguage() const { return ""; }
    virtual void setLoadingProgressStep(const std::string&) {}
    virtual std::string getSocialAccessToken() { return ""; }
    virtual std::string getCdnVersion(const std::string& /*contentVersion*/) { return "0"; }
    virtual IUserAgreements* getUserAgreements() { return nullptr; } // null: nothing to agree to
    virtual void setLoginLanguage(const std::string& /*two capital letters*/) {}
    /// The session is filled; the others take from the login's reply what is theirs.
    virtual void loginAccepted(const Dynamic& reply) = 0;
    /// The same for the profile, before the data manager tells that it is complete.
    virtual void profileArrived(const Dynamic& /*profile*/) {}
    /// The server has logged this device out: chat and login forget the player.
    virtual void deviceLoggedOut() {}
};
