#pragma once
#include "client/AbstractGameObject.h"
#include "game/backend/DataStackTask.h"
#include <limits>
#include <set>
#include <string>
#include <vector>

class DataManager;
class GTweenStep;
class IBackendCore;
class PHP;

/// All that the player does, on its way to the server and back:
///
///     `addTask`                 an action of `DataManager` comes here, with who waits for its answer
///     `_stack`                  it waits for others, some seconds at most
///     `flush`, `sendStack`      all that waits leaves as one packet, once the one before it is done
///     `fireAway`                the packet is posted, and again until there is an answer
///     `stackResponseHandler`    each action's own `onReply` hears its result
///
/// Each packet lies on the device until it is answered, and else leaves with the next start (`UnsentPackets`).
class ActionQueue : public AbstractGameObject {
public:
    static constexpr int DELAY = 6; // seconds that an action may wait for others
    static constexpr double RESEND_BASE_DELAY = 2.0;
    static constexpr int RESEND_MAX_TRIES_Int = 3;
    static constexpr double NO_REPLY_DELAY = 25;

    ActionQueue(DataManager& data, IBackendCore* core);

    void addTask(DataStackTask task, int sendTime);
    void initSendingTime(int seconds);
    void start(); // from now on it looks each frame whether something is due
    void flush(bool force = false);
    void sendEverything(double seconds);
    bool hasUnsent() const { return !_stack.empty() || _waiting_response > 0; }
    int getLastSyncResponseTimestamp() const { return _lastSyncResponseTimestamp; }
    bool switchServerFlush();
    void endFollowUps() { _hasFollowUps = false; }
    void kill();

    /// For a login from within the game, which may end the old player's session at the server: first all that he did
    /// arrives, then this is called, and what he does meanwhile is held.
    void finishThen(const Callback<>& login);
    void release(); // he stays who he was
    bool isLoggingIn() const { return _holdsActions; }

    /// The server can't read the packet under way, or won't. Refused: it isn't sent again.
    void stop(bool isRefused);
    bool sendAgain(); // false: no packet is under way

protected:
    void dispose_protected() override;

private:
    // There
    void sendStack();
    void fireAway();
    void endPosts(); // of the packet under way: it is done with
    void keepStack();
    void handOver();
    void resendHandler();
    void pauseBeforeResend();
    void callFireAway();
    void resendHandlerAfterTimeout();
    void disposeTimers();
    void flushTicker(bool) { flush(); }

    // And back
    void stackResponseHandler(const Dynamic& data);
    void stackErrorHandler();
    bool handleTasks(const Dynamic& data);
    void handleTaskAction(const Dynamic& task, const std::string& action);

    DataManager& _data;
    WeakRef<IBackendCore> _core;
    std::vector<DataStackTask> _stack; // not sent yet
    double _time_to_send = std::numeric_limits<double>::infinity();
    double _keepTime = 0; // what is due and can't leave is kept anew then
    bool _serverFlush = true, _killed = false, _ignoreFlush = false;
    bool _isLeaving = false, _hasFollowUps = true;
    Callback<> _login; // waits until all that the old player did has arrived
    bool _holdsActions = false; // the login is asked for: the old player's session may have ended

    int _waiting_response = 0; // the packet under way; 0: none, -1: killed
    int _tasks_id = 0;
    std::string _tasks; // the packet under way, for the next try
    std::vector<DataStackTask> _awaited; // its actions whose results are still to come, in their order
    int _resend_count = 0;
    bool _isRefused = false;
    std::vector<Ref<PHP>> _posts; // of that packet: any answer counts, but only the newest one's failure
    int _postNumber = 0;
    WeakRef<GTweenStep> _timer, _resendTimer;
    bool _calledWhileGemsDirty = false;
    std::set<int> _answered; // packets whose commands have come
    int _lastSyncResponseTimestamp = 0;
};
