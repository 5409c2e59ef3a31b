#pragma once
#include "client/signals/BaseSignal.h"
#include <string>
#include <utility>
#include <vector>

class HttpRequest;

/// What is sent to the server's message script.
struct Message {
    std::string action;
    std::vector<std::pair<std::string, std::string>> params;
};

/// Tells how a message ended: the status first, then the reply or the error.
class HttpResponder : public Object {
public:
    Signal1<const std::string&> onData;
    Signal1<int> onStatus;
    Signal1<const std::string&> onError;
    void stop(); // whatever comes reaches nobody

private:
    friend class HttpConnectionService;
    Ref<HttpRequest> _request;
    Ref<HttpResponder> _self; // until the reply
};

/// Posts messages to the game server: one try, without a time limit.
class HttpConnectionService {
public:
    static HttpConnectionService& instance();
    Ref<HttpResponder> sendMessage(const Message& message);
};
