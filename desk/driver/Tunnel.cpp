#include "desk/driver/Driver.h"
#include "host/http/HostHttpClient.h"
#include <deque>

namespace {

/// The phone has a network that leads nowhere: what is sent in there waits, until it comes out or is given up.
class Tunnel : public HostHttpClient {
public:
    int send(const HttpExchange& exchange, const Callback<const HttpReply&>& done) override {
        if (!_isIn) return HostHttpClient::send(exchange, done);
        _held.push_back({--_lastId, exchange, done});
        return _lastId;
    }
    void cancel(int id) override {
        std::erase_if(_held, [id](const Held& one) { return one.id == id; });
        HostHttpClient::cancel(findSent(id));
    }
    int64_t getMovedBytes(int id) const override { return HostHttpClient::getMovedBytes(findSent(id)); }

    void enter() { _isIn = true; }
    void leave() {
        _isIn = false;
        for (const Held& one : std::exchange(_held, {})) _sent[one.id] = HostHttpClient::send(one.exchange, one.done);
    }

private:
    struct Held {
        int id; // below 0: the client's own are above
        HttpExchange exchange;
        Callback<const HttpReply&> done;
    };
    int findSent(int id) const {
        auto found = _sent.find(id);
        return found == _sent.end() ? id : found->second;
    }
    std::deque<Held> _held;
    std::map<int, int> _sent; // what came out, by the id that it was given in there
    int _lastId = 0;
    bool _isIn = false;
};

const bool worded = (Driver::addWord("tunnel",
                                     [](Driver&, const Driver::Words& words) {
                                         static Tunnel* tunnel = nullptr;
                                         if (!tunnel) {
                                             Ref<Tunnel> made = make<Tunnel>();
                                             IHttpClient::init(made);
                                             tunnel = made;
                                         }
                                         if (words.size() > 1 && words[1] == "in") tunnel->enter();
                                         else tunnel->leave();
                                     }),
                     true);

} // namespace
