#pragma once
#include "client/http/IHttpClient.h"
#include <map>
#include <vector>

/// Sends all HTTP requests of the game side by side, without a thread: the host polls it once a frame.
class HostHttpClient : public IHttpClient {
public:
    HostHttpClient();
    int send(const HttpExchange& exchange, const Callback<const HttpReply&>& onComplete) override;
    void cancel(int id) override;
    int getPendingCount() const override { return int(_exchanges.size()); }
    int64_t getMovedBytes(int id) const override;
    double wait(double seconds, const std::function<bool()>& isDone) override;

    /// Moves the traffic on; tells of what has ended only when `deliver` is set.
    void poll(bool deliver = true);
    /// Waits until every request has its answer. One that gets none for so long is no longer waited for: time that is
    /// stepped by hand then goes on, as it does for a player.
    void settle(double milliseconds);

protected:
    void onDispose() override;

private:
    struct Exchange;
    void start(Exchange& exchange);
    void startDownloads(); // those whose turn has come
    void finish(void* easy, int result);
    void release(Exchange& exchange);
    static size_t takeBody(char* bytes, size_t size, size_t count, void* exchange);
    static size_t takeHeader(char* bytes, size_t size, size_t count, void* exchange);

    void* _multi = nullptr;
    std::map<int, Exchange*> _exchanges; // running, or ended and not yet told
    int _lastId = 0;
};
