#include "host/http/HostHttpClient.h"
#include "base/Clock.h"
#include "base/Pattern.h"
#include "base/Text.h"
#include "client/Config.h"
#include <algorithm>
#include <chrono>
#include <curl/curl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

namespace {

constexpr long CONNECT_SECONDS = 30;
constexpr long PROBE_SECONDS = 20; // a connection that rests is asked whether it still stands
constexpr int MOST_DOWNLOADS = 16; // side by side; the game's questions to its server never wait for them
constexpr size_t MOST_BYTES = 256u << 20; // no file of the game comes near it

std::string encode(const HttpPairs& pairs) {
    std::string text;
    for (const auto& [name, value] : pairs)
        text += (text.empty() ? "" : "&") + urlEncode(name) + "=" + urlEncode(value);
    return text;
}

bool isOnThisMachine(const std::string& url) {
    static const Pattern own(R"(^https?://(127\.[0-9.]+|localhost|\[::1\])(:[0-9]+)?([/?#]|$))", true);
    return own.matches(url);
}

/// Passwords and keys go over no open line, and nobody sends the game back to one.
void setProtocols(CURL* easy, const std::string& url) {
    bool mayBeOpen = url.starts_with("http:") && (!Config::isLive() || isOnThisMachine(url));
#if LIBCURL_VERSION_NUM >= 0x075500
    const char* protocols = mayBeOpen ? "http,https" : "https";
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, protocols);
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, protocols);
#else
    long protocols = CURLPROTO_HTTPS | (mayBeOpen ? CURLPROTO_HTTP : 0);
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS, protocols);
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS, protocols);
#endif
}

/// Many requests may share one connection, and it outlives those that were given up. Once nobody confirms what is sent
/// over it, it has to end, or all that follow go the same way into nothing.
int endUnheard([[maybe_unused]] void* client, [[maybe_unused]] curl_socket_t handle, curlsocktype) {
#ifdef TCP_USER_TIMEOUT
    constexpr unsigned MILLISECONDS = 45'000;
    setsockopt(handle, IPPROTO_TCP, TCP_USER_TIMEOUT, &MILLISECONDS, sizeof MILLISECONDS);
#endif
    return CURL_SOCKOPT_OK;
}

using Watch = std::chrono::steady_clock; // of the machine's own waiting, never of the game's time
double millisecondsSince(Watch::time_point start) {
    return std::chrono::duration<double, std::milli>(Watch::now() - start).count();
}

} // namespace

struct HostHttpClient::Exchange {
    int id = 0;
    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    std::string body; // sent
    HttpReply reply;
    Callback<const HttpReply&> onComplete;
    bool isDownload = false, started = false, ended = false, givenUpWaiting = false;
    char error[CURL_ERROR_SIZE] = {};
};

HostHttpClient::HostHttpClient() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    _multi = curl_multi_init();
}

size_t HostHttpClient::takeBody(char* bytes, size_t size, size_t count, void* exchange) {
    std::string& body = static_cast<Exchange*>(exchange)->reply.body;
    if (body.size() + size * count > MOST_BYTES) return 0;
    body.append(bytes, size * count);
    return size * count;
}

size_t HostHttpClient::takeHeader(char* bytes, size_t size, size_t count, void* exchange) {
    std::string_view line(bytes, size * count);
    HttpPairs& headers = static_cast<Exchange*>(exchange)->reply.headers;
    if (line.starts_with("HTTP/")) headers.clear(); // of the last reply on a redirected road
    else if (size_t colon = line.find(':'); colon != std::string_view::npos)
        headers.emplace_back(trim(line.substr(0, colon)), trim(line.substr(colon + 1)));
    return size * count;
}

int HostHttpClient::send(const HttpExchange& request, const Callback<const HttpReply&>& onComplete) {
    auto* exchange = new Exchange;
    exchange->id = ++_lastId;
    exchange->onComplete = onComplete;
    exchange->easy = curl_easy_init();
    CURL* easy = exchange->easy;

    std::string url = request.url;
    bool hasType = false;
    for (const auto& [name, value] : request.headers) {
        // A line break in a value would begin a header of its own.
        std::string line = replaceAll(replaceAll(name + (value.empty() ? ";" : ": " + value), "\r", ""), "\n", " ");
        exchange->headers = curl_slist_append(exchange->headers, line.c_str());
        hasType = hasType || toLowerCase(name) == "content-type";
    }
    if (request.kind == HttpExchange::Kind::GET) {
        if (!request.parameters.empty()) url += (contains(url, "?") ? "&" : "?") + encode(request.parameters);
    } else {
        bool form = request.kind == HttpExchange::Kind::FORM_POST;
        exchange->body = form ? encode(request.parameters) : request.body;
        if (!form && !hasType)
            exchange->headers = curl_slist_append(exchange->headers, "Content-Type: text/plain; charset=utf-8");
        exchange->headers = curl_slist_append(exchange->headers, "Expect:"); // no second round trip for large bodies
        curl_easy_setopt(easy, CURLOPT_POST, 1L);
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, exchange->body.data());
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(exchange->body.size()));
    }
    curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, exchange->headers);
    setProtocols(easy, url);
    // Whoever answers a question with another address gets neither the question nor the key that goes with it.
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, long(request.isDownload));
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, CONNECT_SECONDS);
    curl_easy_setopt(easy, CURLOPT_TCP_KEEPALIVE, 1L);
    curl_easy_setopt(easy, CURLOPT_TCP_KEEPIDLE, PROBE_SECONDS);
    curl_easy_setopt(easy, CURLOPT_TCP_KEEPINTVL, PROBE_SECONDS);
    curl_easy_setopt(easy, CURLOPT_SOCKOPTFUNCTION, &endUnheard);
    // a proxy for the wide world can't know this machine's own server
    if (isOnThisMachine(url)) curl_easy_setopt(easy, CURLOPT_NOPROXY, "*");
    // A server that takes many requests over one connection needs no sixteen.
    if (url.starts_with("https:")) curl_easy_setopt(easy, CURLOPT_PIPEWAIT, 1L);
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, exchange->error);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &HostHttpClient::takeBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, exchange);
    curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &HostHttpClient::takeHeader);
    curl_easy_setopt(easy, CURLOPT_HEADERDATA, exchange);
    curl_easy_setopt(easy, CURLOPT_PRIVATE, exchange);
    _exchanges[exchange->id] = exchange;
    exchange->isDownload = request.isDownload;
    int id = exchange->id;
    if (request.isDownload) startDownloads();
    else start(*exchange);
    return id;
}

void HostHttpClient::start(Exchange& exchange) {
    exchange.started = true;
    curl_multi_add_handle(_multi, exchange.easy);
}

void HostHttpClient::startDownloads() {
    int running = 0;
    for (const auto& [id, exchange] : _exchanges)
        running += exchange->isDownload && exchange->started && !exchange->ended;
    for (const auto& [id, exchange] : _exchanges) {
        if (running >= MOST_DOWNLOADS) return;
        if (exchange->started) continue;
        start(*exchange);
        ++running;
    }
}

int64_t HostHttpClient::getMovedBytes(int id) const {
    auto found = _exchanges.find(id);
    if (found == _exchanges.end()) return 0;
    if (!found->second->started) return -1;
    CURL* easy = found->second->easy;
    curl_off_t sent = 0, received = 0;
    long sentHead = 0, receivedHead = 0;
    curl_easy_getinfo(easy, CURLINFO_SIZE_UPLOAD_T, &sent);
    curl_easy_getinfo(easy, CURLINFO_SIZE_DOWNLOAD_T, &received);
    curl_easy_getinfo(easy, CURLINFO_REQUEST_SIZE, &sentHead);
    curl_easy_getinfo(easy, CURLINFO_HEADER_SIZE, &receivedHead);
    return sent + received + sentHead + receivedHead;
}

void HostHttpClient::finish(void* easy, int result) {
    Exchange* exchange = nullptr;
    curl_easy_getinfo(easy, CURLINFO_PRIVATE, &exchange);
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    HttpReply& reply = exchange->reply;
    reply.status = int(status);
    reply.loaded = result == CURLE_OK && status < 300;
    if (result != CURLE_OK) reply.error = *exchange->error ? exchange->error : curl_easy_strerror(CURLcode(result));
    else if (!reply.loaded) reply.error = "HTTP status " + std::to_string(status);
    exchange->ended = true;
}

void HostHttpClient::release(Exchange& exchange) {
    if (exchange.started) curl_multi_remove_handle(_multi, exchange.easy);
    curl_easy_cleanup(exchange.easy);
    curl_slist_free_all(exchange.headers);
    _exchanges.erase(exchange.id);
    delete &exchange;
}

void HostHttpClient::cancel(int id) {
    auto found = _exchanges.find(id);
    if (found == _exchanges.end()) return;
    release(*found->second);
    startDownloads();
}

void HostHttpClient::poll(bool deliver) {
    if (!_multi || _exchanges.empty()) return;
    std::vector<int> ended;
    auto findEnded = [&] {
        for (const auto& [id, exchange] : _exchanges)
            if (exchange->ended) ended.push_back(id);
    };
    bool isStepped = Clock::isStepped(); // an answer that comes within this call would come later in the next run
    if (isStepped) findEnded();
    int running = 0, left = 0;
    curl_multi_perform(_multi, &running);
    while (CURLMsg* message = curl_multi_info_read(_multi, &left))
        if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
    startDownloads();
    if (!deliver) return;
    if (!isStepped) findEnded();
    for (int id : ended) { // a completion may send and cancel others
        auto found = _exchanges.find(id);
        if (found == _exchanges.end()) continue;
        HttpReply reply = std::move(found->second->reply);
        Callback<const HttpReply&> onComplete = found->second->onComplete;
        release(*found->second);
        onComplete(reply);
    }
}

void HostHttpClient::settle(double milliseconds) {
    auto start = Watch::now();
    auto awaited = [this] {
        for (const auto& [id, exchange] : _exchanges)
            if (exchange->started && !exchange->ended && !exchange->givenUpWaiting) return true; // others have no turn
        return false;
    };
    for (poll(false); awaited(); poll(false)) {
        if (millisecondsSince(start) > milliseconds) {
            for (const auto& [id, exchange] : _exchanges) exchange->givenUpWaiting = exchange->started;
            return;
        }
        curl_multi_poll(_multi, nullptr, 0, 10, nullptr);
    }
}

double HostHttpClient::wait(double seconds, const std::function<bool()>& isDone) {
    constexpr int STEP = 10; // milliseconds
    auto start = Watch::now();
    while (!isDone()) {
        if (millisecondsSince(start) >= seconds * 1000) return 0;
        curl_multi_poll(_multi, nullptr, 0, STEP, nullptr);
        poll();
    }
    return std::max(0.0, seconds - millisecondsSince(start) / 1000);
}

void HostHttpClient::onDispose() {
    while (!_exchanges.empty()) release(*_exchanges.begin()->second);
    if (_multi) curl_multi_cleanup(_multi);
    _multi = nullptr;
    IHttpClient::onDispose();
}
