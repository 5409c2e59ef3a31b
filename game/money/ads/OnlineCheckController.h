#pragma once
#include "base/Callback.h"
#include "engine/tween/RunningTween.h"
#include <vector>

class DataManager;

/// Tells whether the server can be reached: it has answered lately, or it answers a question now.
class OnlineCheckController : public Object {
public:
    static constexpr int MAX_SYNC_AGE_TO_EVALUATE_AS_ONLINE = 5, PING_TIMEOUT = 30; // seconds
    explicit OnlineCheckController(DataManager* dataManager) : _dataManager(dataManager) {}
    bool isOnline();
    /// One of the two is called: at once, or when that is clear.
    void checkOnlineStatus(const Callback<>& onOnline, const Callback<>& onOffline);

private:
    void callPing();
    void pingResponse();
    void pingTimeout();
    void decide(bool online);
    WeakRef<DataManager> _dataManager;
    RunningTween _pingTimeoutActuator;
    std::vector<Callback<>> _onlineCallbacks, _offlineCallbacks;
    int _pingResponseTimeStamp = 0, _pingStartTimestamp = 0; // 0: nobody waits for an answer
};
