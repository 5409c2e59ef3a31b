#pragma once
#include "desk/server/GameServer.h"
#include "desk/server/HttpListener.h"

/// The outside world in the game's own process: starts the server and points the game at it. Make it before the game
/// starts, and let it go after the game has ended.
class LocalServer {
public:
    /// Where players are kept ("": nowhere) and the folder that the content delivery network hands out.
    LocalServer(const std::string& players, const std::string& cdn);
    GameServer& getServer() { return _server; }
    HttpListener& getListener() { return _listener; }

private:
    GameServer _server;
    HttpListener _listener;
};
