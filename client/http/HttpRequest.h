#pragma once
#include "client/http/IHttpClient.h"

class GTweenStep;

/// One request of the game: headers, parameters, perhaps a body, and what to call with the reply. It always ends: when
/// no byte moves in either direction for a minute of the game's time, it has failed like any other.
class HttpRequest : public Object {
public:
    static constexpr double SILENCE_LIMIT = 60; // seconds
    explicit HttpRequest(const std::string& url);
    Callback<const std::string&> onData; // the reply's text
    Callback<int> onStatus; // before the other two
    Callback<const std::string&> onError;

    const std::string& getUrl() const { return _exchange.url; }
    void addHeader(const std::string& name, const std::string& value) { _exchange.headers.emplace_back(name, value); }
    void addParameter(const std::string& name, const std::string& value) {
        _exchange.parameters.emplace_back(name, value);
    }
    void setParameter(const std::string& name, const std::string& value); // in place of the first of that name
    void setPostData(const std::string& text); // sent instead of the parameters
    void setSilenceLimit(double seconds) { _silenceLimit = seconds; }
    void setDownload() { _exchange.isDownload = true; } // one of many: it waits for its turn
    void request(bool post); // ends an earlier one
    void cancel();
    double getSilence() const { return _silence; } // seconds since the last byte
    std::string getResponseHeader(const std::string& name) const { return _reply.header(name); }

protected:
    void onDispose() override;

private:
    void completed(const HttpReply& reply);
    void look();
    HttpExchange _exchange;
    HttpReply _reply;
    bool _hasPostData = false;
    int _running = 0;
    double _silenceLimit = SILENCE_LIMIT, _silence = 0;
    int64_t _movedBytes = 0;
    WeakRef<GTweenStep> _nextLook;
};

/// Asks for a file as bytes or text; the local file cache downloads through it.
class IHttpRequest : public Object {
public:
    virtual int status() const = 0;
    virtual void setSilenceLimit(double seconds) = 0; // before `open`
    virtual double getSilence() const = 0; // seconds since the last byte
    virtual void open(const std::string& method, const std::string& url, const std::string& responseType,
                      const Callback<const std::string&>& onComplete, const Callback<const std::string&>& onError) = 0;
    virtual void close() = 0; // no callback comes any more
    virtual void abort() = 0; // onError("Aborted.") unless it is completed
    static Ref<IHttpRequest> createHttpRequest();
};
