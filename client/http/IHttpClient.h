#pragma once
#include "base/Callback.h"
#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

using HttpPairs = std::vector<std::pair<std::string, std::string>>;

/// One exchange with a server, as the platform sends it.
struct HttpExchange {
    enum class Kind { GET, FORM_POST, RAW_POST };
    Kind kind = Kind::GET;
    std::string url;
    HttpPairs headers;
    HttpPairs parameters; // query of a GET, fields of a form
    std::string body; // of a raw POST
    bool isDownload = false; // one of many files: they take turns, and may lie elsewhere
};

/// How it ended. Loaded means: no network error, and a status below 300.
struct HttpReply {
    bool loaded = false;
    int status = 0;
    std::string body;
    std::string error;
    HttpPairs headers;
    std::string header(const std::string& name) const; // "" when there is none
};

/// Sends requests. Completions come in a later frame, on the main thread, once for each request.
class IHttpClient : public Object {
public:
    virtual int send(const HttpExchange& exchange, const Callback<const HttpReply&>& onComplete) = 0;
    virtual void cancel(int id) = 0; // its completion never comes; a finished one: nothing
    virtual int getPendingCount() const = 0;
    /// Bytes sent and received so far, by which somebody who waits knows that it goes on; -1 until its turn has come.
    virtual int64_t getMovedBytes(int /*id*/) const { return 0; }
    /// Goes on without frames until `isDone`, and tells what ends meanwhile. Returns the seconds that are left; 0: it isn't.
    virtual double wait(double /*seconds*/, const std::function<bool()>& /*isDone*/) { return 0; }

    static void init(Ref<IHttpClient> client); // the host's
    static IHttpClient* instance();
};
