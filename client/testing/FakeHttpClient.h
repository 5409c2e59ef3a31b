/*
 * Requests are recorded in `sent` and stay there after an answer or a cancel, so ids and indexes
 * keep their meaning. An id is the index plus one: the first request has id 1 and is answered with
 * index 0.
 */
#pragma once
#include "client/http/IHttpClient.h"
#include <vector>

/// For tests: keeps what is sent, and answers when told to.
class FakeHttpClient : public IHttpClient {
public:
    struct Sent {
        HttpExchange exchange;
        Callback<const HttpReply&> onComplete;
        bool open = true;
        int64_t movedBytes = 0;
    };
    std::vector<Sent> sent;

    int send(const HttpExchange& exchange, const Callback<const HttpReply&>& onComplete) override {
        sent.push_back({exchange, onComplete});
        return int(sent.size());
    }
    void cancel(int id) override { sent[size_t(id) - 1].open = false; }
    int64_t getMovedBytes(int id) const override { return sent[size_t(id) - 1].movedBytes; }
    int getPendingCount() const override {
        int count = 0;
        for (const Sent& s : sent) count += s.open;
        return count;
    }
    // A request is closed before its callback runs, so a second answer, or one after cancel(),
    // does nothing. Status 200 counts as loaded; 404 gives "error 404", and 0 is a failure as
    // well.
    void answer(size_t index, const std::string& body, int status = 200) {
        if (!std::exchange(sent[index].open, false)) return;
        HttpReply reply;
        reply.loaded = status > 0 && status < 400;
        reply.status = status;
        reply.body = body;
        reply.error = reply.loaded ? "" : "error " + std::to_string(status);
        // Copied, because the callback may send again and the growing vector would move its
        // elements.
        auto onComplete = sent[index].onComplete;
        onComplete(reply);
    }
};
