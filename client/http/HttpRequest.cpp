/*
 * Hands one exchange to the installed client and turns its end into callbacks. request() sends it
 * and starts look(), which comes back once a second; the client's reply or too long a silence
 * leads into completed(), which stops the looking and tells the status, then the text or the
 * error. Zero in _running means that nothing is under way, so a client must not give zero as an
 * id. FileRequest wraps one such request for a download and lets it go before its listener is
 * told.
 */
#include "client/http/HttpRequest.h"
#include "base/Text.h"
#include "engine/tween/GTween.h"
#include <algorithm>

namespace {

constexpr double LOOK_INTERVAL = 1; // seconds

Ref<IHttpClient>& installed() {
    // Made on the heap and never deleted, so it outlives the destruction of other statics at exit.
    static auto* held = new Ref<IHttpClient>;
    return *held;
}

} // namespace

void IHttpClient::init(Ref<IHttpClient> client) { installed() = client; }
IHttpClient* IHttpClient::instance() { return installed(); }

std::string HttpReply::header(const std::string& name) const {
    // Names are compared without regard to case, as HTTP has it; of several equal ones the first
    // counts.
    for (const auto& [key, value] : headers)
        if (toLowerCase(key) == toLowerCase(name)) return value;
    return "";
}

HttpRequest::HttpRequest(const std::string& url) { _exchange.url = url; }

void HttpRequest::setParameter(const std::string& name, const std::string& value) {
    auto found = std::find_if(_exchange.parameters.begin(), _exchange.parameters.end(),
                              [&](const auto& p) { return p.first == name; });
    if (found != _exchange.parameters.end()) found->second = value;
    else addParameter(name, value);
}

void HttpRequest::setPostData(const std::string& text) {
    _exchange.body = text;
    _hasPostData = true;
}

void HttpRequest::request(bool post) {
    cancel();
    // Chosen anew for each request. Once setPostData() was called, even with an empty text, later
    // posts are raw and the parameters are not their body.
    _exchange.kind = !post          ? HttpExchange::Kind::GET
                     : _hasPostData ? HttpExchange::Kind::RAW_POST
                                    : HttpExchange::Kind::FORM_POST;
    IHttpClient* client = IHttpClient::instance();
    if (!client) return;
    _running = client->send(_exchange, bind(this, &HttpRequest::completed));
    _silence = 0;
    _movedBytes = 0;
    _nextLook = GTween::delay(LOOK_INTERVAL, bind(this, &HttpRequest::look));
}

/// A connection may be dead without a word: a phone that has changed its network never hears of it.
void HttpRequest::look() {
    IHttpClient* client = IHttpClient::instance();
    if (!_running || !client) return;
    int64_t moved = client->getMovedBytes(_running), before = std::exchange(_movedBytes, moved);
    // Counts looks in a row without a new byte. With a limit of 60, the sixtieth such look ends
    // the request; one byte more sets it back to 0. A negative count, of a request that waits for
    // its turn, keeps it at 0 too.
    _silence = moved >= 0 && moved == before ? _silence + LOOK_INTERVAL : 0;
    if (_silence < _silenceLimit) {
        _nextLook = GTween::delay(LOOK_INTERVAL, bind(this, &HttpRequest::look));
        return;
    }
    // Cancelled at the client first, so that its own completion can't follow the one made here.
    cancel();
    HttpReply silent;
    silent.error = "Request timeout";
    completed(silent);
}

void HttpRequest::completed(const HttpReply& reply) {
    _running = 0;
    if (_nextLook) _nextLook->abort();
    // Kept before the callbacks, so getResponseHeader() already answers inside them.
    _reply = reply;
    onStatus(reply.status);
    if (reply.loaded) onData(_reply.body);
    else onError(_reply.error);
}

void HttpRequest::cancel() {
    if (_running && IHttpClient::instance()) IHttpClient::instance()->cancel(_running);
    _running = 0;
    if (_nextLook) _nextLook->abort();
}

void HttpRequest::onDispose() {
    cancel();
    Object::onDispose();
}

namespace {

class FileRequest : public IHttpRequest {
public:
    int status() const override { return _status; }
    void setSilenceLimit(double seconds) override { _silenceLimit = seconds; }
    double getSilence() const override { return _request ? _request->getSilence() : 0; }

    void open(const std::string& method, const std::string& url, const std::string&,
              const Callback<const std::string&>& onComplete, const Callback<const std::string&>& onError) override {
        close();
        _onComplete = onComplete;
        _onError = onError;
        _request = make<HttpRequest>(url);
        _request->setDownload();
        _request->setSilenceLimit(_silenceLimit);
        // Copied, because the inner request is gone when the listener runs and may ask for
        // status().
        _request->onStatus = bind(this, [this](int status) { _status = status; });
        _request->onData = bind(this, [this](const std::string& bytes) { tell(_onComplete, bytes); });
        _request->onError = bind(this, [this](const std::string& message) { tell(_onError, message); });
        _request->request(method == "POST");
    }

    void close() override {
        _onComplete = _onError = {};
        if (Ref<HttpRequest> ended = std::exchange(_request, nullptr)) ended->dispose();
    }

    void abort() override { tell(_onError, "Aborted."); }

protected:
    void onDispose() override {
        close();
        Object::onDispose();
    }

private:
    // The listener is taken by value: close() empties both members, and a reference to one of them
    // would be empty at the call.
    void tell(const Callback<const std::string&> listener, const std::string& text) {
        close();
        listener(text);
    }

    Ref<HttpRequest> _request;
    Callback<const std::string&> _onComplete, _onError;
    double _silenceLimit = HttpRequest::SILENCE_LIMIT;
    int _status = 0;
};

} // namespace

Ref<IHttpRequest> IHttpRequest::createHttpRequest() { return make<FileRequest>(); }
