#pragma once
#include <memory>
#include <string>
#include <vector>

class GameServer;

/// Puts the game server on this machine's network, together with folders of files: the content delivery network.
class HttpListener {
public:
    struct Folder {
        std::string address; // below the root, "/cdn"
        std::string path;
    };
    HttpListener(GameServer& server, std::vector<Folder> folders = {});
    ~HttpListener();

    void start(int port = 0); // 0: any free one, and from then on the same; throws std::runtime_error
    void stop(); // who comes now is turned away
    std::string getAddress() const; // "http://127.0.0.1:port/miner/"

private:
    struct Running;
    std::string readFile(const std::string& path) const; // as it is asked for
    GameServer& _server;
    std::vector<Folder> _folders;
    std::unique_ptr<Running> _running;
    int _port = 0;
};
