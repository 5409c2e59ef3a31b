#pragma once
#include <string>

/// What the client library wants to know of the game, for reports and requests. The game installs it; until then
/// everything reads as "no player yet".
class IGameFacts {
public:
    static IGameFacts* instance;

    virtual ~IGameFacts() = default;
    virtual std::string playerId() { return ""; } // "" before the login
    virtual bool isTester() { return false; }
    virtual bool isFakeLogin() { return false; } // a developer's login
    virtual bool areRequestsLogged() { return false; }
    virtual double serverTimestamp() { return 0; } // seconds
    virtual std::string loginType() { return "fake_login"; } // "apple", "fb", "portal", "guest"
    virtual int lastMine() { return 0; }
    virtual std::string videoDebugLog() { return ""; }
    virtual void connectionWorks() {} // a reply came: the no-connection sign may go

    /// The installed ones, or those of a game that hasn't begun.
    static IGameFacts& get();
};
