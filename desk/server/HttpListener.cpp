#include "desk/server/HttpListener.h"
#include "base/Text.h"
#include "desk/server/GameServer.h"
#include <fstream>
#include <httplib.h>
#include <sstream>
#include <stdexcept>
#include <thread>

namespace {
constexpr const char* HOST = "127.0.0.1"; // never seen by other machines
constexpr const char* ROOT = "/miner/";

/// It promises all.
void sendHalf(httplib::Response& to, const std::string& body, const std::string& type) {
    size_t whole = body.size();
    to.set_content_provider(whole, type.c_str(), [body, whole](size_t offset, size_t, httplib::DataSink& sink) {
        if (offset >= whole / 2) return false;
        sink.write(body.data() + offset, whole / 2 - offset);
        return true;
    });
}
} // namespace

struct HttpListener::Running {
    httplib::Server http;
    std::thread thread;
    std::atomic<bool> stopping = false;
};

HttpListener::HttpListener(GameServer& server, std::vector<Folder> folders)
    : _server(server), _folders(std::move(folders)) {}
HttpListener::~HttpListener() {
    _server.stop();
    stop();
}

std::string HttpListener::getAddress() const {
    return "http://" + std::string(HOST) + ":" + std::to_string(_port) + ROOT;
}

std::string HttpListener::readFile(const std::string& path) const {
    std::stringstream text;
    for (const Folder& folder : _folders)
        if (path.starts_with(folder.address + "/") && !contains(path, "..") && text.str().empty())
            text << std::ifstream(folder.path + path.substr(folder.address.size()), std::ios::binary).rdbuf();
    return text.str();
}

void HttpListener::start(int port) {
    if (_running) return;
    if (port) _port = port;
    auto running = std::make_unique<Running>();
    Running* r = running.get();

    auto handle = [this, r](const httplib::Request& from, httplib::Response& to) {
        GameServer::Request request;
        request.method = from.method;
        request.path =
            from.path.starts_with(ROOT) ? from.path.substr(std::string_view(ROOT).size()) : from.path.substr(1);
        request.body = from.body;
        for (const auto& [name, value] : from.headers) request.headers[toLowerCase(name)] = value;
        bool isForm = contains(from.get_header_value("Content-Type"), "form-urlencoded");
        for (const auto& [name, value] : from.params) (isForm ? request.form : request.query)[name] = value;
        GameServer::Answer answer = _server.answer(request);
        while (answer.never && !r->stopping) std::this_thread::sleep_for(std::chrono::milliseconds(2));
        to.status = answer.status;
        if (!answer.cut) {
            to.set_content(answer.body, answer.type.c_str());
            return;
        }
        sendHalf(to, answer.body, answer.type);
    };
    r->http.set_pre_routing_handler([this, r](const httplib::Request& from, httplib::Response& to) {
        if (!from.path.starts_with(std::string(ROOT) + GameServer::FILES))
            return httplib::Server::HandlerResponse::Unhandled;
        GameServer::Answer answer = _server.answer({.path = GameServer::FILES});
        if (answer.body == GameServer::WHOLE && !answer.never && !answer.cut)
            answer =
                _server.answer({.path = std::string(GameServer::FILE) + from.path.substr(from.path.rfind('/') + 1)});
        while (answer.never && !r->stopping) std::this_thread::sleep_for(std::chrono::milliseconds(2));
        if (answer.status == 200 && answer.body == GameServer::WHOLE && !answer.cut)
            return httplib::Server::HandlerResponse::Unhandled;
        to.status = answer.status;
        if (answer.cut) sendHalf(to, readFile(from.path), "application/octet-stream");
        return httplib::Server::HandlerResponse::Handled;
    });
    r->http.new_task_queue = [] { return new httplib::ThreadPool(96); }; // replies that never come hold one each
    r->http.set_keep_alive_timeout(1);
    r->http.set_tcp_nodelay(true);
    // else the library packs the texts anew for each device
    r->http.set_file_extension_and_mimetype_mapping("csv", "application/octet-stream");
    for (const Folder& folder : _folders) r->http.set_mount_point(folder.address, folder.path);
    r->http.Get(".*", handle);
    // Read by hand: the library takes no more than 8 KB of a form, and a busy player sends more.
    r->http.Post(".*",
                 [handle](const httplib::Request& from, httplib::Response& to, const httplib::ContentReader& read) {
                     httplib::Request whole = from;
                     read([&whole](const char* data, size_t length) {
                         whole.body.append(data, length);
                         return true;
                     });
                     if (contains(from.get_header_value("Content-Type"), "form-urlencoded"))
                         httplib::detail::parse_query_text(whole.body, whole.params);
                     handle(whole, to);
                 });
    socket_t door = INVALID_SOCKET;
    r->http.set_socket_options([&door](socket_t socket) {
        int yes = 1; // the library's own options would let two servers share the port, and each its half of the players
        ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        door = socket;
    });
    if (_port == 0) _port = r->http.bind_to_any_port(HOST);
    else if (!r->http.bind_to_port(HOST, _port))
        throw std::runtime_error("Port " + std::to_string(_port) + " is taken");
    if (_port <= 0) throw std::runtime_error("No free port for the game server");
    // The library lets five connections wait; the game opens more at once, and one that is dropped tries again only
    // after a second.
    ::listen(door, 128);
    _server.setAddress(getAddress());
    r->thread = std::thread([r] { r->http.listen_after_bind(); });
    while (!r->http.is_running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    _running = std::move(running);
}

void HttpListener::stop() {
    if (!_running) return;
    _running->stopping = true;
    _server.hangUp();
    _running->http.stop();
    _running->thread.join();
    _running = nullptr;
}
