#pragma once
#include "base/Dynamic.h"
#include "engine/GCallback.h"
#include <string>

/// The server ends a session when its player begins on another device. Any request may learn that first: whoever gets a
/// refusal shows it here, and the game tells the player.
class SessionEnd {
public:
    static bool isMeant(int code); // by this refusal
    /// `key` is the one that the request was sent under: a session that is over for this device, too, is no news.
    static void check(const std::string& key, int code, const Dynamic& reply);
    static GCallback2<int, const Dynamic&>& onEnded(); // code and refusal
};
