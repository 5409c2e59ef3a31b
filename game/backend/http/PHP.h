#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include <map>
#include <string>

class DataManager;
class ExtendedLoaderLogic;

/// One form sent to a script of the game server. Fill `variables`, then `callPHP`; one of the three handlers hears how
/// it ended. It lives until then, or until its data manager ends, and sets the server's clock from the reply. Whoever
/// doesn't wait for it any more disposes it: its answer then counts for nothing.
class PHP : public AbstractGameObject {
public:
    // Codes of the server's refusals
    static constexpr int CLIENT_APPLICATION_OFFLINE = 1, CLIENT_PROFILE_DISABLED = 2, CLIENT_INVALID_SESSION = 3,
                         CLIENT_EXPIRED_SESSION = 4, CLIENT_INVALID_VERSION = 5, CLIENT_INCOMPATIBLE_CONTENT = 6,
                         CLIENT_FORBIDDEN_CONTENT = 7, CLIENT_ACCOUNT_CONFLICT = 8, CLIENT_INVALID_FB_SESSION = 9,
                         CLIENT_APPLE_INVALID_LOGIN = 10, CLIENT_TEAMS_SERVER_WARNING = 11, ERROR_INVALID_EMAIL = 101,
                         ERROR_SHORT_PASSWORD = 102, ERROR_USED_EMAIL = 103, ERROR_INVALID_INPUT = 104;
    static inline int lowest_ping = 999999; // milliseconds, of the run

    using ReplyHandler = Callback<const Dynamic&>;
    /// Without a handler for server errors the data manager shows them.
    PHP(DataManager* dataManager, const std::string& scriptName, const ReplyHandler& onFinish,
        const ReplyHandler& onErrorServer = {}, const Callback<>& onErrorConnection = {});
    void callPHP();
    void ioErrorHandler(); // whoever waits for its answer hears that there is no connection
    static void endAbandoned(); // whose data manager has ended

    std::map<std::string, std::string> variables; // the form

    static std::string getErrorMsgFromErrorCode(int code); // the key of the player's text
    static std::string getLimitedStringForTracking(const std::string& text);

protected:
    void dispose_protected() override;

private:
    void completeHandler(ExtendedLoaderLogic* loader, const std::string& data);
    void dropped(const std::string& why);
    bool parse(const std::string& text);
    void setClock();
    int readErrorCode(bool parsed, const std::string& text);
    void clearLoaderAndCallbacks();

    std::string _scriptName;
    WeakRef<DataManager> _dataManager;
    Ref<ExtendedLoaderLogic> _loader;
    Dynamic vars;
    ReplyHandler onFinish, onErrorServer;
    Callback<> onErrorConnection;
    double startlag = 0, lag = 0;
};
