#pragma once
#include "base/Callback.h"
#include "client/http/IHttpClient.h"
#include <string>
#include <vector>

class ExtendedLoaderLogic;

/// What the server hasn't confirmed when the game ends: a phone without a network, that the system closes. It lies on the
/// device, among its secrets, and leaves right before the next login, which ends the session that it belongs to.
class UnsentPackets : public Object {
public:
    static void keep(const std::vector<HttpPairs>& forms); // in place of earlier ones
    /// Sends what is kept, one after the other, and then goes on; also when there is nothing, or nobody answers.
    static void send(const Callback<>& then);

protected:
    void onDispose() override;

private:
    void sendNext();
    void end();

    Callback<> _then;
    Ref<ExtendedLoaderLogic> _request;
    int _strangeAnswers = 0; // that weren't the server's
};
