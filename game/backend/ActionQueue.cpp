#include "game/backend/ActionQueue.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/http/IHttpClient.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/clientCommands/ClientCommandsManager.h"
#include "game/backend/http/PHP.h"
#include "game/backend/http/UnsentPackets.h"
#include <algorithm>
#include <cmath>

/// A packet of actions, and the form in which it is posted.
static std::string writePacket(const std::vector<DataStackTask>& tasks, int id) {
    std::string packet = "<xml>";
    for (const DataStackTask& task : tasks) packet += task.xml_string;
    return packet + "<tasks_id>" + formatNumber(id) + "</tasks_id>\n<client_time>" +
           formatNumber(ServerTime::getTimestamp()) + "</client_time>\n</xml>";
}

/// Whether the player would miss any of it.
static bool hasDeeds(const std::vector<DataStackTask>& tasks) {
    return std::ranges::any_of(tasks, [](const DataStackTask& task) {
        return task.doTrace && task.action != "ping" && !task.action.starts_with("track_");
    });
}

static HttpPairs createForm(const std::string& packet, int id, int resendCount) {
    return {{"resend_count", formatNumber(resendCount)},
            {"tasks_id", formatNumber(id)},
            {"client_time", formatNumber(ServerTime::getTimestamp())},
            {"xml", packet},
            {"checksum", md5Hex(Session::salt + packet + Session::CHECKSUM_KEY)}};
}

ActionQueue::ActionQueue(DataManager& data, IBackendCore* core) : _data(data), _core(core) {}

// There

void ActionQueue::addTask(DataStackTask task, int sendTime) {
    _stack.push_back(std::move(task.finish()));
    if (sendTime != SendTime::UNSCHEDULED) initSendingTime(sendTime);
}

void ActionQueue::initSendingTime(int seconds) {
    // not by the server's time, which any reply may put back
    _time_to_send = std::min(_time_to_send, Clock::sinceStart() + (seconds < 0 ? DELAY : seconds));
}

void ActionQueue::start() { ServerTime::addTimerTicker(bind(this, &ActionQueue::flushTicker)); }

void ActionQueue::flush(bool force) {
    if (_ignoreFlush) {
        _stack.clear();
        return;
    }
    if (isDisposed() || _killed) {
        _ignoreFlush = true;
        MurroError::warning("DataManager.flush",
                            std::string("Already disposed or killed! Killed: ") + (_killed ? "true" : "false"));
        ServerTime::removeTimerTicker(bind(this, &ActionQueue::flushTicker));
        return;
    }
    if (Session::verification_key.empty()) return;
    if (_login && !_waiting_response) return handOver();
    if (force && _data.wasGenerator()) {
        if (_stack.empty()) _data.ping();
    } else if (_stack.empty() || _time_to_send > Clock::sinceStart()) {
        return;
    }
    if (_waiting_response != 0 || _holdsActions || !_serverFlush) {
        if (_isRefused || _keepTime > Clock::sinceStart()) return;
        _keepTime = Clock::sinceStart() + DELAY;
        return keepStack();
    }
    _data.onPacketLeaves.dispatch();
    sendStack();
}

void ActionQueue::finishThen(const Callback<>& login) {
    bool canFinish = !_holdsActions && !_killed && _serverFlush;
    _login = canFinish ? login : Callback<>();
    if (!canFinish) login();
}

void ActionQueue::handOver() {
    _data.onPacketLeaves.dispatch();
    if (!_stack.empty()) return sendStack();
    _holdsActions = true;
    std::exchange(_login, {})();
}

void ActionQueue::release() {
    _login = {};
    _holdsActions = false;
}

/// The frames are about to stop, and the system may end the app without another word. So this drives the connection by
/// itself. A packet under way is waited for first, since the server takes them one after the other; one that got lost is
/// posted again now. What doesn't get through leaves with the next start.
void ActionQueue::sendEverything(double seconds) {
    IHttpClient* client = IHttpClient::instance();
    bool wasGivenUp = _waiting_response > 0 && !_timer && !_resendTimer;
    _isLeaving = true;
    while (client && seconds > 0 && !isDisposed() && !_killed && !_isRefused && _serverFlush && !_holdsActions &&
           !Session::verification_key.empty()) {
        if (_waiting_response == 0) _data.onPacketLeaves.dispatch();
        if (!hasUnsent()) break;
        if (_waiting_response == 0) sendStack();
        else if (!_timer) callFireAway();
        int packet = _waiting_response;
        seconds = client->wait(seconds, [&] { return _waiting_response != packet || !_timer; });
        if (_waiting_response == packet) break;
    }
    _isLeaving = false;
    bool isLost = _waiting_response > 0 && !_timer && !_isRefused && !wasGivenUp;
    if (isLost && !isDisposed()) pauseBeforeResend(); // should the player come back

    if (_data.wasGenerator() && !isDisposed() && !_killed && !_isRefused) keepStack();
}

/// The app may end before it can leave: it becomes the next packet already, though more may come into that.
void ActionQueue::keepStack() {
    _data.onPacketLeaves.dispatch();
    if (!_stack.empty())
        UnsentPackets::keep(createForm(writePacket(_stack, _tasks_id + 1), _tasks_id + 1, 0), hasDeeds(_stack));
}

void ActionQueue::kill() {
    if (_holdsActions && !_killed) keepStack(); // the login has succeeded, and sends it before the next session begins
    _waiting_response = -1;
    _killed = true;
    disposeTimers();
    endPosts();
}

bool ActionQueue::switchServerFlush() {
    _serverFlush = !_serverFlush;
    MurroError::info(std::string("Server flush set to ") + (_serverFlush ? "true" : "false"));
    if (_serverFlush) flush();
    return _serverFlush;
}

void ActionQueue::sendStack() {
    _waiting_response = ++_tasks_id;
    _time_to_send = std::numeric_limits<double>::infinity();
    std::string traces;
    for (const DataStackTask& task : _stack)
        if (task.doTrace) traces += (traces.empty() ? "" : "\n") + task.info;
    _tasks = writePacket(_stack, _tasks_id);
    if (!traces.empty()) MurroError::info("Synchronizing! Packet " + formatNumber(_tasks_id) + " sent:\n" + traces);
    MurroError::network("\n=============================================\nREQUEST:\n\n" + _tasks);
    UnsentPackets::keep(createForm(_tasks, _tasks_id, 0), hasDeeds(_stack));
    _awaited = std::exchange(_stack, {});
    _resend_count = 0;
    disposeTimers();
    _timer = GTween::delay(NO_REPLY_DELAY, bind(this, &ActionQueue::resendHandlerAfterTimeout));
    fireAway();
}

void ActionQueue::fireAway() {
    if (_killed) return;
    if (_core && _core->getGemsDirty()) _calledWhileGemsDirty = true;
    int number = ++_postNumber;
    auto post = make<PHP>(&_data, "synchronize.php", bind(this, &ActionQueue::stackResponseHandler),
                          PHP::ReplyHandler(), bind(this, [this, number] {
                              if (number == _postNumber) stackErrorHandler();
                          }));
    for (const auto& [name, value] : createForm(_tasks, _tasks_id, _resend_count)) post->variables[name] = value;
    _posts.push_back(post);
    post->callPHP();
}

void ActionQueue::endPosts() {
    ++_postNumber;
    for (const Ref<PHP>& post : std::exchange(_posts, {})) post->dispose();
}

/// Its answer may still come, and counts. Its failure has been counted.
void ActionQueue::resendHandlerAfterTimeout() {
    _timer = nullptr;
    ++_postNumber;
    if (_core) _core->showNoConnectionIndicator();
    resendHandler();
}

void ActionQueue::resendHandler() {
    if (isDisposed() || _waiting_response <= 0) return;
    if (_resend_count >= RESEND_MAX_TRIES_Int) {
        disposeTimers();
        Logstash::logError("io_error", "DataManager.resendHandler", "", "io_error", "");
        if (_core) _core->serverError(_core->getText("MOB188"), "resendHandler", 404);
        return;
    }
    ++_resend_count;
    pauseBeforeResend();
}

void ActionQueue::pauseBeforeResend() {
    disposeTimers();
    _resendTimer = GTween::delay(std::pow(RESEND_BASE_DELAY, _resend_count), bind(this, &ActionQueue::callFireAway));
}

void ActionQueue::callFireAway() {
    MurroError::info("Resending sync packet!");
    disposeTimers();
    _timer = GTween::delay(NO_REPLY_DELAY, bind(this, &ActionQueue::resendHandlerAfterTimeout));
    fireAway();
}

void ActionQueue::stop(bool isRefused) {
    disposeTimers();
    endPosts();
    _isRefused = isRefused && _waiting_response > 0;
    if (_isRefused && !_isLeaving) UnsentPackets::confirmed(_tasks_id); // he reads why; else the next start tells him
}

bool ActionQueue::sendAgain() {
    resendHandler();
    return _waiting_response > 0;
}

void ActionQueue::disposeTimers() {
    if (_timer) _timer->abort();
    if (_resendTimer) _resendTimer->abort();
    _timer = _resendTimer = nullptr;
}

void ActionQueue::dispose_protected() {
    _stack.clear();
    _awaited.clear();
    disposeTimers();
    _posts.clear();
    ServerTime::removeTimerTicker(bind(this, &ActionQueue::flushTicker));
    _core = nullptr;
    AbstractGameObject::dispose_protected();
}

// And back

static constexpr const char* RESPONSE = "DataManager.stackResponseHandler";

void ActionQueue::stackResponseHandler(const Dynamic& data) {
    if (isDisposed()) return;
    if (_core) _core->hideNoConnectionIndicator();
    if (_calledWhileGemsDirty) {
        MurroError::info("called while gems dirty");
        if (_core) _core->setGemsDirty(false);
        _calledWhileGemsDirty = false;
    }
    int id = readInt(data["tasks_id"]);
    // A packet that was sent again may be answered again, with the same commands.
    if (id == 0 || _answered.insert(id).second) _data.getClientCommandsManager()->processResponse(data);
    if (id != 0 && id == _waiting_response) {
        disposeTimers();
        endPosts();
        if (!_isLeaving || UnsentPackets::isTaken(data)) UnsentPackets::confirmed(id); // as in `stop`
        bool hasOldTeam = handleTasks(data);
        if (hasOldTeam || data["global"]["refresh_team"].toBool()) {
            MurroError::info(" ----------------------------------------- TEAMS REFRESH TEAM "
                             "----------------------------------------- ");
            _data.onTeamResetCallback.dispatch("");
        }
        _lastSyncResponseTimestamp = ServerTime::now();
        _data.onSynchronizeReply.dispatch();
        return;
    }
    MurroError::info("Packet disposed receivedTask: " + formatNumber(id) +
                     " waiting task: " + formatNumber(_waiting_response));
    if (data["result"].toText() == "OK") return; // a late answer to a packet that is done
    std::string desc = readText(data["desc"]);
    MurroError::error(RESPONSE, desc.empty() ? data.toText().substr(0, 1000) : desc);
    kill();
}

/// True: he wanted something of his team that isn't possible any more.
bool ActionQueue::handleTasks(const Dynamic& data) {
    int count = readInt(data["tasks_count"]), good = 0;
    bool noError = true, hasOldTeam = false;
    std::string invalid;
    for (int i = 0; i < std::min(count, data.size()); ++i) {
        Dynamic task = data["task_" + formatNumber(i)];
        if (task.isNull()) continue;
        std::string action = task["action"].toText(), result = task["result"].toText();
        if (result == "OK") {
            ++good;
            if (readInt(task["c_code"]) == PHP::CLIENT_TEAMS_SERVER_WARNING) hasOldTeam = true;
            handleTaskAction(task, action);
        } else if (result == "ERROR") {
            noError = false;
            std::string desc = task["desc"].toText();
            _data.onRefusal.dispatch(action, desc);
            if (_core) _core->serverError(_core->getText("CLMA07"), desc, 0, task["error_key"].toText());
        } else {
            MurroError::info("Invalid: " + task.toJson());
            invalid += (invalid.empty() ? "" : ", ") + action;
        }
    }
    // Otherwise the packet stays awaited: nothing more is sent, and the error view offers to start anew.
    _isRefused = good != count;
    if (!_isRefused) _waiting_response = 0;
    else if (noError && _core)
        _core->serverError(_core->getText("CLMA07"),
                           formatNumber(good) + " != " + formatNumber(count) + " Invalid tasks:\n" +
                               (invalid.empty() ? "null" : invalid),
                           0, "", "invalid server resposne");
    return hasOldTeam;
}

/// Most need nothing more than to be confirmed.
void ActionQueue::handleTaskAction(const Dynamic& task, const std::string& action) {
    static const std::map<std::string, const char*> REMARKS = {
        {"change_level", "change_level"},    {"enter_city", "Selecting city"},     {"enter_mine", "enter_mine"},
        {"fake_logout", "User logged out!"}, {"get_floor_data", "get_floor_data"}, {"reset", "Reseting mine plan!"}};
    auto asked = std::find_if(_awaited.begin(), _awaited.end(),
                              [&](const DataStackTask& each) { return each.action == action; });
    if (asked == _awaited.end()) return;
    DataStackTask::Reply reply = _hasFollowUps || asked->bringsGoods ? asked->reply : DataStackTask::Reply();
    _awaited.erase(asked);
    if (auto remark = REMARKS.find(action); remark != REMARKS.end()) MurroError::info(remark->second);
    reply(task);
}

void ActionQueue::stackErrorHandler() {
    if (isDisposed()) return;
    if (_core) _core->showNoConnectionIndicator();
    if (_isLeaving) disposeTimers(); // this try doesn't count
    else resendHandler();
}
