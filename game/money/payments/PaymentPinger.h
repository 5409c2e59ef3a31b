#pragma once
#include "engine/GCallback.h"
#include <functional>
#include <string>
#include <vector>

class HttpResponder;

/// Asks the game server which purchases it has recorded, until it names some or the patience is over.
class PaymentPinger : public Object {
public:
    static constexpr double REQUEST_TIMEOUT_SECONDS = 40;

    /// How many purchases the game has got. Each question says so: an answer may get lost, and of what it told the server
    /// tells again.
    std::function<int()> getCount = [] { return 0; };

    void sendRequest(int maxRetries); // during a run: only gives it new patience
    void stopRequest(); // tells nobody
    void update(double deltaMs);
    GCallback1<const std::string&>& getCompleted() { return _completed; } // with the confirmed ids, "P45,12"
    GCallback0& getFailed() { return _failed; }

protected:
    void onDispose() override;

private:
    void _sendRequest();
    void onResponseData(const std::string& text);
    void onRequestError(const std::string& text);
    void scheduleRetry();
    void stopResponders();
    void fail();

    GCallback1<const std::string&> _completed;
    GCallback0 _failed;
    std::vector<Ref<HttpResponder>> _httpResponders;
    bool _processing = false;
    int _maxRetryCount = 0, _retryCount = 0;
    double _secondsToRetry = 0, _secondsToTimeOut = 0; // 0: nothing is waited for
};
