#pragma once
#include "base/Callback.h"
#include "client/http/IHttpClient.h"
#include <string>
#include <vector>

class ExtendedLoaderLogic;

/// What the server hasn't confirmed when the game ends: a phone without a network, that the system closes. It lies on the
/// device, among its secrets, and leaves right before the next login; where the network came back only with that, right before
/// the profile is asked for, which ends the session that it belongs to. Who has gone on elsewhere meanwhile has lost it, and
/// reads so.
class UnsentPackets : public Object {
public:
    /// In place of earlier ones. `areMissed`: the player would ask where they are.
    static void keep(const std::vector<HttpPairs>& forms, bool areMissed);
    static void confirmed(int packet); // it needn't leave again, nor those before it
    static void lost(); // the server takes it no more, and he would miss it
    static bool takeLost(); // whether something is: once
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
