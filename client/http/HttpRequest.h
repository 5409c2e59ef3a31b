#pragma once
#include "client/http/IHttpClient.h"

/// One request of the game: headers, parameters, perhaps a body, and what to call with the reply.
class HttpRequest : public Object {
public:
    explicit HttpRequest(const std::string& url);
    Callback<const std::string&> onData;                  // the reply's text
    Callback<int> onStatus;                               // before the other two
    Callback<const std::string&> onError;

    const std::string& getUrl() const { return _exchange.url; }
    void addHeader(const std::string& name, const std::string& value) { _exchange.headers.emplace_back(name, value); }
    void addParameter(const std::string& name, const std::string& value) {
        _exchange.parameters.emplace_back(name, value);
    }
    void setParameter(const std::string& name, const std::string& value);   // in place of the first of that name
    void setPostData(const std::string& text);            // sent instead of the parameters
    void request(bool post);
    void cancel();
    std::string getResponseHeader(const std::string& name) const { return _reply.header(name); }

protected:
    void onDispose() override;

private:
    void completed(const HttpReply& reply);
    HttpExchange _exchange;
    HttpReply _reply;
    bool _hasPostData = false;
    int _running = 0;
};

/// Asks for a file as bytes or text; the local file cache downloads through it.
class IHttpRequest : public Object {
public:
    virtual int status() const = 0;
    virtual void open(const std::string& method, const std::string& url, const std::string& responseType,
                      const Callback<const std::string&>& onComplete, const Callback<const std::string&>& onError) = 0;
    virtual void close() = 0;                             // no callback comes any more
    virtual void abort() = 0;                             // onError("Aborted.") unless it is completed
    static Ref<IHttpRequest> createHttpRequest();
};
