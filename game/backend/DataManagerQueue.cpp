/*
 * Collects actions in _stack and posts them to the server as numbered packets, one awaited at a
 * time. addTask sets a deadline, flush checks it, and sendStack turns the stack into _tasks, which
 * stays unchanged for every resend. _waiting_response holds the number of the awaited packet, or 0
 * when the next may leave. A failure or a timeout leads through resendHandler and a growing pause
 * back to fireAway, until the tries run out. On leaving, sendEverything drives the same steps
 * without frames and keeps what didn't get through.
 */
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/http/IHttpClient.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/http/PHP.h"
#include "game/backend/http/UnsentPackets.h"
#include <algorithm>
#include <cmath>

/// A packet of actions, and the form in which it is posted.
static std::string writePacket(const std::vector<DataStackTask>& tasks, int id) {
    // The time inside the packet is fixed when it is written. The client_time of the form is taken
    // anew for each post.
    std::string packet = "<xml>";
    for (const DataStackTask& task : tasks) packet += task.xml_string;
    return packet + "<tasks_id>" + formatNumber(id) + "</tasks_id>\n<client_time>" +
           formatNumber(ServerTime::getTimestamp()) + "</client_time>\n</xml>";
}

static std::string sign(const std::string& packet) { return md5Hex(Session::salt + packet + Session::CHECKSUM_KEY); }
std::string DataManager::checksum() const { return sign(_tasks); }

static HttpPairs createForm(const std::string& packet, int id, int resendCount, const std::string& checksum) {
    return {{"resend_count", formatNumber(resendCount)},
            {"tasks_id", formatNumber(id)},
            {"client_time", formatNumber(ServerTime::getTimestamp())},
            {"xml", packet},
            {"checksum", checksum}};
}

void DataManager::addTask(DataStackTask task, int sendTime) {
    _stack.push_back(std::move(task.finish()));
    // An UNSCHEDULED action sets no deadline of its own. It leaves with the packet that another
    // action or a forced flush brings about.
    if (sendTime != UNSCHEDULED) initSendingTime(sendTime);
}

void DataManager::initSendingTime(int seconds) {
    // The earliest deadline wins. With 5 seconds asked for at 10 and 20 asked for at 12, the
    // packet stays due at 15, not 32. Minus infinity can't be postponed by later calls.
    if (seconds == AT_ONCE)
        _time_to_send = -std::numeric_limits<double>::infinity(); // whatever a reply makes of the clock until then
    else _time_to_send = std::min(_time_to_send, ServerTime::getElapsed() + (seconds < 0 ? DELAY : seconds));
}

void DataManager::flush(bool force) {
    // From the second flush after a kill or disposal on, queued actions are dropped silently; the
    // first one has already warned and removed the ticker.
    if (_ignoreFlush) {
        _stack.clear();
        return;
    }
    if (isDisposed() || _killed) {
        _ignoreFlush = true;
        MurroError::warning("DataManager.flush",
                            std::string("Already disposed or killed! Killed: ") + (_killed ? "true" : "false"));
        ServerTime::removeTimerTicker(bind(this, &DataManager::flushTicker));
        return;
    }
    if (Session::verification_key.empty()) return;
    // Must be asked before _holdsActions, since handOver sets that flag itself once the old
    // player's actions are through.
    if (_loginWaits) return handOver();
    if (_holdsActions) return;
    // A forced flush ignores the deadline, but not an awaited packet or a switched-off
    // _serverFlush.
    if (force && _was_generator) {
        if (_stack.empty()) ping();
    } else if (_stack.empty() || _time_to_send > ServerTime::getElapsed()) {
        return;
    }
    if (_waiting_response != 0 || !_serverFlush) return;
    // Comes before sendStack, so what a listener adds now still travels in this packet.
    onPacketLeaves.dispatch();
    sendStack();
}

/// A login from within the game may end the old player's session at the server: first all that he did arrives.
void DataManager::handOver() {
    if (_waiting_response != 0) return;
    onPacketLeaves.dispatch();
    // The login starts only on a later flush, when this packet has been answered and the stack is
    // empty.
    if (!_stack.empty()) return sendStack();
    _loginWaits = false;
    _holdsActions = true;
    _login->callPHP();
}

/// The frames are about to stop, and the system may end the app without another word. So this drives the connection by
/// itself. A packet under way is waited for first, since the server takes them one after the other; one that got lost is
/// posted again now. What doesn't get through leaves with the next start.
void DataManager::sendEverything(double seconds) {
    IHttpClient* client = IHttpClient::instance();
    // Awaited with neither timer running means that resendHandler had run out of tries before.
    bool wasGivenUp = _waiting_response > 0 && !_timer && !_resendTimer;
    _isLeaving = true;
    while (client && seconds > 0 && !isDisposed() && !_killed && !_isRefused && _serverFlush && !_holdsActions &&
           !Session::verification_key.empty()) {
        if (_waiting_response == 0) onPacketLeaves.dispatch();
        if (!hasUnsent()) break;
        if (_waiting_response == 0) sendStack();
        else if (!_timer) callFireAway();
        int packet = _waiting_response;
        // The wait ends when the packet is answered or when _timer is gone, which is how
        // stackErrorHandler reports a failure while _isLeaving is set. If the same packet is still
        // awaited after that, the loop stops.
        seconds = client->wait(seconds, [&] { return _waiting_response != packet || !_timer; });
        if (_waiting_response == packet) break;
    }
    _isLeaving = false;
    bool isLost = _waiting_response > 0 && !_timer && !_isRefused && !wasGivenUp;
    if (isLost && !isDisposed()) pauseBeforeResend(); // should the player come back

    bool isWorthIt = _was_generator && hasUnsent() && !isDisposed() && !_killed && !_isRefused;
    std::vector<HttpPairs> unsent;
    if (isWorthIt && _waiting_response > 0) {
        // The loop calls the listeners only when no packet is awaited. Here they get their turn
        // before _stack is written below.
        onPacketLeaves.dispatch();
        unsent.push_back(createForm(_tasks, _tasks_id, _resend_count + 1, checksum()));
    }
    if (isWorthIt && !_stack.empty()) {
        // The number is used without raising _tasks_id. If the game goes on after all, sendStack
        // gives the next packet this same number.
        std::string packet = writePacket(_stack, _tasks_id + 1);
        unsent.push_back(createForm(packet, _tasks_id + 1, 0, sign(packet)));
    }
    for (HttpPairs& form : unsent) {
        form.emplace_back("verification_key", Session::verification_key);
        form.emplace_back("player_id", Session::getUid());
        form.emplace_back("client_version", Config::VERSION_NUMBER);
    }
    // Until the profile is here nothing new can be owed, but what an earlier session left may still wait.
    if (_was_generator) UnsentPackets::keep(unsent);
}

void DataManager::kill() {
    // A follow-up may call this in the middle of handleTasks, which can then set the value back to
    // 0. It is _killed that keeps flush and fireAway from sending.
    _waiting_response = -1;
    _killed = true;
    disposeTimers();
    endPosts();
}

bool DataManager::switchServerFlush() {
    _serverFlush = !_serverFlush;
    MurroError::info(std::string("Server flush set to ") + (_serverFlush ? "true" : "false"));
    if (_serverFlush) flush();
    return _serverFlush;
}

void DataManager::sendStack() {
    _waiting_response = ++_tasks_id;
    // The next packet has no deadline until an action sets one.
    _time_to_send = std::numeric_limits<double>::infinity();
    std::string traces;
    for (const DataStackTask& task : _stack)
        if (task.doTrace) traces += (traces.empty() ? "" : "\n") + task.info;
    _tasks = writePacket(_stack, _tasks_id);
    if (!traces.empty()) MurroError::info("Synchronizing! Packet " + formatNumber(_tasks_id) + " sent:\n" + traces);
    MurroError::network("\n=============================================\nREQUEST:\n\n" + _tasks);
    _stack.clear();
    _resend_count = 0;
    disposeTimers();
    _timer = GTween::delay(NO_REPLY_DELAY, bind(this, &DataManager::resendHandlerAfterTimeout));
    fireAway();
}

void DataManager::fireAway() {
    if (_killed) return;
    if (_core && _core->getGemsDirty()) _calledWhileGemsDirty = true;
    int number = ++_postNumber;
    auto post = make<PHP>(this, "synchronize.php", bind(this, &DataManager::stackResponseHandler), PHP::ReplyHandler(),
                          bind(this, [this, number] {
                              // Only the newest post may report a failure; the reply handler has
                              // no such check, so an older post's answer still counts.
                              if (number == _postNumber) stackErrorHandler();
                          }));
    for (const auto& [name, value] : createForm(_tasks, _tasks_id, _resend_count, checksum()))
        post->variables[name] = value;
    _posts.push_back(post);
    post->callPHP();
}

void DataManager::endPosts() {
    ++_postNumber;
    // The list is emptied before the posts are disposed, so a call back into this object can't
    // change what the loop runs over.
    for (const Ref<PHP>& post : std::exchange(_posts, {})) post->dispose();
}

/// Its answer may still come, and counts. Its failure has been counted.
void DataManager::resendHandlerAfterTimeout() {
    _timer = nullptr;
    ++_postNumber;
    if (_core) _core->showNoConnectionIndicator();
    resendHandler();
}

void DataManager::resendHandler() {
    if (isDisposed() || _waiting_response <= 0) return;
    // With a limit of 3, posts go out with resend_count 0, 1, 2 and 3, and the next failure shows
    // the error. The packet stays awaited, so nothing newer overtakes it.
    if (_resend_count >= RESEND_MAX_TRIES_Int) {
        disposeTimers();
        Logstash::logError("io_error", "DataManager.resendHandler", "", "io_error", "");
        if (_core) _core->serverError(_core->getText("MOB188"), "resendHandler", 404);
        return;
    }
    ++_resend_count;
    pauseBeforeResend();
}

void DataManager::pauseBeforeResend() {
    disposeTimers();
    // The pause grows as a power of the count: with a base of 2, the third resend would wait 8
    // seconds. A count of 0, possible after sendEverything, gives 1 second.
    _resendTimer = GTween::delay(std::pow(RESEND_BASE_DELAY, _resend_count), bind(this, &DataManager::callFireAway));
}

void DataManager::callFireAway() {
    MurroError::info("Resending sync packet!");
    disposeTimers();
    _timer = GTween::delay(NO_REPLY_DELAY, bind(this, &DataManager::resendHandlerAfterTimeout));
    fireAway();
}

void DataManager::disposeTimers() {
    if (_timer) _timer->abort();
    if (_resendTimer) _resendTimer->abort();
    // sendEverything reads null as "not running", so aborting alone wouldn't do.
    _timer = _resendTimer = nullptr;
}
