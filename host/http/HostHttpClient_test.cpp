#include "host/http/HostHttpClient.h"
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace {

/// Answers each connection with what `reply` makes of the request; an empty answer leaves the client waiting.
class Server {
public:
    std::string (*reply)(const std::string& request);
    std::string address;

    explicit Server(std::string (*reply)(const std::string&)) : reply(reply) {
        _socket = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        bind(_socket, reinterpret_cast<sockaddr*>(&place), sizeof place);
        listen(_socket, 16);
        socklen_t size = sizeof place;
        getsockname(_socket, reinterpret_cast<sockaddr*>(&place), &size);
        address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
        _thread = std::thread([this] { serve(); });
    }
    ~Server() {
        shutdown(_socket, SHUT_RDWR);
        _thread.join();
        for (int open : _kept) close(open);
        close(_socket);
    }

private:
    void serve() {
        for (int client; (client = accept(_socket, nullptr, nullptr)) >= 0;) {
            std::string request;
            char part[4096];
            size_t whole = std::string::npos;
            while (request.size() < whole) {
                ssize_t got = read(client, part, sizeof part);
                if (got <= 0) break;
                request.append(part, size_t(got));
                size_t head = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
                if (head != std::string::npos)
                    whole = head + 4 + (length < head ? size_t(atoi(request.c_str() + length + 16)) : 0);
            }
            std::string answer = reply(request);
            if (answer.empty()) {
                _kept.push_back(client);
                continue;
            }
            if (write(client, answer.data(), answer.size()) < 0) perror("server");
            close(client);
        }
    }
    int _socket;
    std::thread _thread;
    std::vector<int> _kept;
};

std::string echo(const std::string& request) {
    if (request.starts_with("GET /silent")) return "";
    if (request.find(" /moved") < 5) return "HTTP/1.1 307 Moved\r\nLocation: /stolen\r\nContent-Length: 0\r\n\r\n";
    if (request.starts_with("GET /missing")) return "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone";
    return "HTTP/1.1 200 OK\r\nX-Kind: echo\r\nContent-Length: " + std::to_string(request.size()) + "\r\n\r\n" +
           request;
}

struct Http : testing::Test {
    Server server{echo};
    Ref<HostHttpClient> client = make<HostHttpClient>();
    std::vector<HttpReply> replies;
    int send(HttpExchange::Kind kind, const std::string& path, const HttpPairs& parameters = {},
             const std::string& body = "") {
        return client->send({kind, server.address + path, {{"X-VER-KEY", "k1\r\nX-Evil: 1"}}, parameters, body},
                            bind([this](const HttpReply& reply) { replies.push_back(reply); }));
    }
    void TearDown() override { client->dispose(); }
};

TEST_F(Http, EachKindOfRequestArrivesWhole) {
    send(HttpExchange::Kind::GET, "/a?ver=1", {{"q", "x y&z"}});
    client->settle(2000);
    EXPECT_TRUE(replies.empty()); // told only in a frame
    client->poll();
    send(HttpExchange::Kind::FORM_POST, "/b", {{"a", "1"}, {"b", "ä="}});
    client->settle(2000);
    client->poll();
    send(HttpExchange::Kind::RAW_POST, "/c", {{"not", "sent"}}, "{\"x\":1}");
    client->settle(2000);
    client->poll();
    ASSERT_EQ(replies.size(), 3u);
    EXPECT_NE(replies[0].body.find("GET /a?ver=1&q=x%20y%26z HTTP"), std::string::npos);
    EXPECT_EQ(replies[0].body.find("\r\nX-Evil"), std::string::npos);
    EXPECT_TRUE(replies[1].body.ends_with("\r\n\r\na=1&b=%C3%A4%3D")) << replies[1].body;
    EXPECT_TRUE(replies[2].body.ends_with("\r\n\r\n{\"x\":1}"));
    EXPECT_EQ(replies[2].header("x-kind"), "echo");
}

TEST_F(Http, FailuresAreToldOnceAndCancelledOnesNever) {
    send(HttpExchange::Kind::GET, "/missing");
    int cancelled = send(HttpExchange::Kind::GET, "/a");
    client->cancel(cancelled);
    client->send({HttpExchange::Kind::GET, "http://127.0.0.1:1/", {}, {}, ""},
                 bind([this](const HttpReply& reply) { replies.push_back(reply); }));
    client->send({HttpExchange::Kind::GET, "file:///etc/passwd", {}, {}, ""},
                 bind([this](const HttpReply& reply) { replies.push_back(reply); }));
    client->settle(2000);
    client->poll();
    client->poll();
    ASSERT_EQ(replies.size(), 3u);
    EXPECT_EQ(replies[0].status, 404);
    for (const HttpReply& reply : replies) {
        EXPECT_FALSE(reply.loaded);
        EXPECT_FALSE(reply.error.empty());
    }
    EXPECT_EQ(client->getPendingCount(), 0);
}

TEST_F(Http, QuestionsGoWhereTheyWereSentAndFilesMayLieElsewhere) {
    send(HttpExchange::Kind::GET, "/moved");
    send(HttpExchange::Kind::FORM_POST, "/moved", {{"password", "secret"}});
    HttpExchange file{HttpExchange::Kind::GET, server.address + "/moved", {}, {}, ""};
    file.isDownload = true;
    client->send(file, bind([this](const HttpReply& reply) { replies.push_back(reply); }));
    client->settle(2000);
    client->poll();
    ASSERT_EQ(replies.size(), 3u);
    for (const HttpReply& refused : {replies[0], replies[1]}) {
        EXPECT_EQ(refused.status, 307);
        EXPECT_FALSE(refused.loaded);
        EXPECT_EQ(refused.body, "");
    }
    EXPECT_TRUE(replies[2].body.find("GET /stolen") != std::string::npos);
}

TEST_F(Http, NothingLeavesThisMachineOverAnOpenLine) {
    for (const char* url :
         {"http://server.invalid/", "http://127.0.0.1.server.invalid/", "http://localhost:1@server.invalid/"})
        client->send({HttpExchange::Kind::GET, url, {}, {}, ""},
                     bind([this](const HttpReply& reply) { replies.push_back(reply); }));
    client->settle(5000);
    client->poll();
    ASSERT_EQ(replies.size(), 3u);
    for (const HttpReply& reply : replies) EXPECT_TRUE(reply.error.find("rotocol") != std::string::npos) << reply.error;
}

TEST_F(Http, SteppedTimeDoesNotWaitTwiceForAServerThatIsSilent) {
    send(HttpExchange::Kind::GET, "/silent");
    client->settle(50);
    client->settle(60000);
    EXPECT_EQ(client->getPendingCount(), 1);
}

TEST_F(Http, DownloadsTakeTurnsAndNobodyElseWaitsForThem) {
    HttpExchange silent{HttpExchange::Kind::GET, server.address + "/silent", {}, {}, ""};
    silent.isDownload = true;
    std::vector<int> downloads;
    for (int i = 0; i < 17; ++i) downloads.push_back(client->send(silent, {}));
    send(HttpExchange::Kind::GET, "/a");
    client->settle(300);
    client->poll();
    EXPECT_EQ(replies.size(), 1u);
    EXPECT_GT(client->getMovedBytes(downloads[15]), 0);
    EXPECT_EQ(client->getMovedBytes(downloads[16]), -1);
    client->cancel(downloads[0]);
    client->settle(100);
    EXPECT_GT(client->getMovedBytes(downloads[16]), 0);
}

} // namespace
