#include "client/http/HttpRequest.h"
#include "base/Text.h"
#include <algorithm>

namespace {
Ref<IHttpClient>& installed() {
    static auto* held = new Ref<IHttpClient>;
    return *held;
}
} // namespace

void IHttpClient::init(Ref<IHttpClient> client) { installed() = client; }
IHttpClient* IHttpClient::instance() { return installed(); }

std::string HttpReply::header(const std::string& name) const {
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
    _exchange.kind = !post          ? HttpExchange::Kind::GET
                     : _hasPostData ? HttpExchange::Kind::RAW_POST
                                    : HttpExchange::Kind::FORM_POST;
    if (IHttpClient* client = IHttpClient::instance())
        _running = client->send(_exchange, bind(this, &HttpRequest::completed));
}

void HttpRequest::completed(const HttpReply& reply) {
    _running = 0;
    _reply = reply;
    onStatus(reply.status);
    if (reply.loaded) onData(_reply.body);
    else onError(_reply.error);
}

void HttpRequest::cancel() {
    if (_running && IHttpClient::instance()) IHttpClient::instance()->cancel(_running);
    _running = 0;
}

void HttpRequest::onDispose() {
    cancel();
    Object::onDispose();
}

namespace {

class FileRequest : public IHttpRequest {
public:
    int status() const override { return _status; }

    void open(const std::string& method, const std::string& url, const std::string&,
              const Callback<const std::string&>& onComplete, const Callback<const std::string&>& onError) override {
        _onComplete = onComplete;
        _onError = onError;
        HttpExchange exchange;
        exchange.kind = method == "POST" ? HttpExchange::Kind::FORM_POST : HttpExchange::Kind::GET;
        exchange.url = url;
        if (IHttpClient* client = IHttpClient::instance())
            _running = client->send(exchange, bind(this, &FileRequest::completed));
    }

    void close() override {
        _onComplete = _onError = {};
        if (_running && IHttpClient::instance()) IHttpClient::instance()->cancel(std::exchange(_running, 0));
    }

    void abort() override {
        Callback<const std::string&> tell = _running ? _onError : Callback<const std::string&>();
        close();
        tell("Aborted.");
    }

protected:
    void onDispose() override {
        close();
        Object::onDispose();
    }

private:
    void completed(const HttpReply& reply) {
        _running = 0;
        _status = reply.status;
        auto onComplete = std::exchange(_onComplete, {}), onError = std::exchange(_onError, {});
        if (reply.loaded) onComplete(reply.body);
        else onError(reply.error);
    }

    Callback<const std::string&> _onComplete, _onError;
    int _status = 0, _running = 0;
};

} // namespace

Ref<IHttpRequest> IHttpRequest::createHttpRequest() { return make<FileRequest>(); }
