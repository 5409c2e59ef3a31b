#pragma once
#include "desk/server/CdnFolder.h"
#include "desk/server/GameServer.h"
#include "desk/server/HttpListener.h"

/// The outside world on this machine: starts the server and points the game at it. Make it before the game starts, and
/// let it go after the game has ended.
class LocalServer {
public:
    /// Where players are kept, the folder that the content delivery network hands out, and the port.
    LocalServer(const std::string& players, const std::string& cdn, int port = 0);
    ~LocalServer();
    GameServer& getServer() { return _server; }
    HttpListener& getListener() { return _listener; }
    static LocalServer* instance(); // null: the game plays on another one

    /// Points the game at a server that runs on its own; throws std::runtime_error when that isn't possible.
    static void join(const std::string& address);

private:
    CdnFolder _content;
    GameServer _server;
    HttpListener _listener;
};
