#pragma once
#include "base/Callback.h"
#include "base/Dynamic.h"
#include "client/http/IHttpClient.h"
#include <string>

/// What the game has told and the server hasn't confirmed. It lies on the device from the moment it is told, among its
/// secrets, whatever becomes of the network, the battery or the app. The start has one rule: nobody logs in while any of it is
/// left, since his profile's question ends the session that it belongs to. Who has gone on elsewhere meanwhile has lost it, and
/// reads so.
class UnsentPackets {
public:
    /// In place of an earlier one with its number. `isMissed`: the player would ask where it is.
    static void keep(const HttpPairs& form, bool isMissed);
    static void confirmed(int packet); // it needn't leave again, nor those before it
    /// Sends what is kept, one after the other, and then goes on. `failed`: the network is away, or the server. Where that fails
    /// again and again it goes on as well: whoever gets a login from it sends once more, and then is in without the rest.
    static void send(const Callback<>& then, const Callback<>& failed);
    static void endFormerSessions(); // the profile has: what is left of them is lost
    static bool isTaken(const Dynamic& answer); // one action that the server refuses takes its whole packet with it
    static bool isRead(int errorCode); // by the server that refuses it so: it may be closed, or too new for this game
    static std::string takeLost(); // the key of the text that says why something is: once
};
