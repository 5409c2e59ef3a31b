#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include <string>
#include <vector>

class ActionQueue;
class DataManager;
class IBackendCore;
class PHP;

/// The forms by which the game logs in, and what follows from their answers: the session is filled, and the signals of
/// `DataManager` tell how it went. `LoginManager` knows which form it is, and what comes when nobody answers.
class Login : public AbstractGameObject {
public:
    static const std::vector<std::string> LOGIN_MANDATORY_PARAMETERS;

    Login(DataManager& data, ActionQueue& queue, IBackendCore* core);

    void guestLogin(const Callback<>& connectionErrorHandler);
    void portalLogin(const Callback<>& connectionErrorHandler, const std::string& login, const std::string& password,
                     const std::string& preferredLogin);
    void facebookLogin(const Callback<>& connectionErrorHandler, const std::string& preferredLogin);
    void appleLogin(const Callback<>& connectionErrorHandler, const std::string& jwtToken,
                    const std::string& preferredLogin);
    void fakeLogin(const Callback<>& connectionErrorHandler);
    void endLogin(); // nobody waits for its answer any more

    /// Warns of those that are missing, and goes on.
    static bool checkMandatoryParameters(const std::vector<std::string>& names, const Dynamic& reply,
                                         const std::string& action);

protected:
    void dispose_protected() override;

private:
    Ref<PHP> loginRequest(const std::string& action, const Callback<>& connectionErrorHandler);
    void sendLogin(PHP& php);
    void askLogin(PHP& php);
    void addLoginVariables(PHP& php);
    void addDeviceIds(PHP& php);
    void trackLoginVariables(PHP& php);

    void mobileLoginResponse_handler(const Dynamic& reply);
    void fakeLoginResponse_handler(const Dynamic& reply);
    void loginFailedHandler(const Dynamic& reply);
    void checkUserAgreements(const Dynamic& reply);

    DataManager& _data;
    ActionQueue& _queue;
    WeakRef<IBackendCore> _core;
    Ref<PHP> _login; // the one that counts
};
