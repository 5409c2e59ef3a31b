/*
 * Turns warnings and errors into JSON records and posts them with a short history of log lines. A
 * report first leaves a masked line in the shared `State`, then passes the repeat checks, is
 * filled in by `prepareData` and goes out through a `LogstashRequest`. That request posts at once,
 * or stores the record while there is no player id, and can post a changed copy later. Trouble
 * inside the reporting ends in the debug output or as an info line, neither of which makes a new
 * record.
 */
#include "client/log/Logstash.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Pattern.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/IGameFacts.h"
#include "client/SystemUtil.h"
#include "client/capabilities/ICapabilities.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/LogStorage.h"
#include "client/log/MurroError.h"
#include "engine/GDebug.h"
#include "engine/tween/GTween.h"
#include <cmath>
#include <deque>
#include <exception>
#include <map>

namespace {

struct State {
    std::map<std::string, int64_t> loggedCodes; // when this very record was sent last, in seconds
    std::map<std::string, int> loggedCodes2; // how many were sent under a name
    std::deque<std::string> memos;
    int initCount = 0;
    double initTime = -1;
};

State& state() {
    static auto* made = new State;
    return *made;
}

bool isSpam(const std::string& key) {
    auto found = state().loggedCodes.find(key);
    return found != state().loggedCodes.end() &&
           Clock::utcMilliseconds() / 1000 - found->second < Logstash::SPAM_TIMEOUT_MS + 1;
}

// The counts don't fall before `reset`: after three records of a name the fourth is dropped,
// whatever its info.
bool isSpam2(const std::string& name) {
    auto found = state().loggedCodes2.find(name);
    return found != state().loggedCodes2.end() && found->second >= Logstash::SPAM2_COUNT;
}

// Cuts off a bracket at index 11 or later: "Android 13.0 (abc)" has it at 13 and gives "Android
// 13.0", while "iOS 16 (abc)" has it at 7 and stays whole.
std::string getOSVersionShort(const std::string& os) {
    size_t at = os.find('(');
    return at != std::string::npos && at >= 11 ? trim(os.substr(0, at)) : os;
}

const char* flag(bool value) { return value ? "true" : "false"; }

} // namespace

void Logstash::reset() { state() = {}; }
void Logstash::increaseInitCount() { ++state().initCount; }

// Rounds before splitting, so that a fraction can carry into seconds and minutes: 59999.6 becomes
// 60000 and gives "0:01:00.000".
std::string Logstash::formatTime(double milliseconds) {
    int64_t ms = int64_t(std::floor(milliseconds + 0.5)), seconds = ms / 1000;
    return formatNumber(seconds / 3600) + ":" + padLeft(formatNumber(seconds / 60 % 60), '0', 2) + ":" +
           padLeft(formatNumber(seconds % 60), '0', 2) + "." + padLeft(formatNumber(ms % 1000), '0', 3);
}

// Puts *** in place of the values of the listed names in four notations: JSON, JSON escaped inside
// a string, XML and query text. Each pattern is built from `names`, so a new secret field has to
// be added only there.
std::string Logstash::mask(const std::string& text) {
    static const std::string names = "(verification_key|xml_hash|password|passwd|pass|firebase_token|chat_token|id_"
                                     "token|jwt_token|ios_jwt_token|access_token|token|c_code)";
    // a password may have quotes and backslashes of its own
    static const Pattern json("(\"" + names + R"re("\s*:\s*)("(?:[^"\\]|\\.)*"?|[^,}\s]+))re", true);
    // Here a backslash stands before each quote, which the plain JSON pattern doesn't match. The
    // match ends before the closing quote's backslash, so the text around it stays whole.
    static const Pattern escaped(R"re((\\")re" + names + R"re(\\"\s*:\s*\\")(?:[^"\\]|\\\\(?:\\.|[^\\]))*)re", true);
    static const Pattern xml("(<" + names + ">)[^<]*", true);
    static const Pattern query("((?:^|[?&;\\s])" + names + "=)[^&;\\s]+", true);
    // The JSON replacement brings its own quotes, so a bare number becomes a string and the JSON
    // stays readable: "token": 123 turns into "token": "***".
    return query.replaceAll(xml.replaceAll(escaped.replaceAll(json.replaceAll(text, "\\1\"***\""), "\\1***"), "\\1***"),
                            "\\1***");
}

// Counts from the first line that `addToStack` kept; until then it gives "0:00:00.000".
std::string Logstash::getSessionTime() {
    return formatTime(state().initTime < 0 ? 0 : double(Clock::utcMilliseconds()) - state().initTime);
}

// Masks the line before keeping it, so `getStack` need not do so. An INFO line leaves out its
// level; others read like "0:00:05.000 WARNING - Load - timeout". A weak device keeps no lines.
void Logstash::addToStack(const std::string& level, const std::string& name, const std::string& text) {
    if (SystemUtil::instance().isWeakDevice(true)) return;
    State& s = state();
    double now = double(Clock::utcMilliseconds());
    if (s.initTime < 0) s.initTime = now;
    std::string line = formatTime(now - s.initTime) + " ";
    if (level != "INFO") line += level + " - ";
    line += name;
    if (!text.empty()) line += " - " + text;
    s.memos.push_back(mask(line));
    if (s.memos.size() > STACK_MAX_MEMOS) s.memos.pop_front();
}

std::string Logstash::getStack() {
    SystemUtil& system = SystemUtil::instance();
    State& s = state();
    std::string text = "Device: " + system.getDeviceInfo() + "\nInitCount: " + formatNumber(s.initCount) +
                       " Last mine: " + formatNumber(IGameFacts::get().lastMine()) +
                       " Weak device: " + flag(system.isWeakDevice()) +
                       " Forced weak: " + flag(system.isForcedWeakDevice()) +
                       (IGameFacts::get().isTester() ? " Tester: true" : "") + "\n";
    std::string memo;
    // Goes from the newest line back, so the limit cuts the oldest. The length is checked before a
    // line is added whole: at 2990 characters a line of 100 still goes in and makes 3091.
    for (auto line = s.memos.rbegin(); line != s.memos.rend() && int(memo.size()) < STACK_MAX_LENGTH - 1; ++line) {
        if (!memo.empty()) memo += "\n";
        memo += *line;
    }
    return text + memo;
}

Dynamic Logstash::prepareData(const LogRecord& r) {
    ICapabilities* device = Capabilities::instance();
    SystemUtil& system = SystemUtil::instance();
    Dynamic data = Dynamic::object({{"login_type", IGameFacts::get().loginType()},
                                    {"platform", "tablet"},
                                    {"playerId", IGameFacts::get().playerId()},
                                    {"clientVersion", Config::VERSION_NUMBER},
                                    {"info", mask(r.info)},
                                    {"description", mask(r.description)},
                                    {"name", mask(r.name)},
                                    {"code", r.code.empty() ? Dynamic() : Dynamic(r.code)},
                                    {"device_platform", system.getDevicePlatform()},
                                    {"os_version", getOSVersionShort(system.getDevicePlatformVersion())},
                                    {"userAgent", device ? device->getDeviceModel() : ""}});
    std::string stack = getStack();
    if (r.name == VIDEO_PROBLEM_WARNING || r.name == VIDEO_SHOW_PROBLEM_WARNING)
        stack = IGameFacts::get().videoDebugLog() + "\n" + stack;
    data.set("stack", stack);
    if (!r.key.empty()) data.set("log_key", mask(r.key));
    // Only a logged request has a url; for other records the request fields are left out
    // altogether.
    if (!r.url.empty()) {
        data.set("request_created", r.created)
            .set("request_url", mask(r.url))
            .set("request_method", r.method)
            .set("request_duration", r.duration);
        data.set("request_session_id", "")
            .set("request_status_code", r.code)
            .set("request_retry", r.retry)
            .set("request_network_status", r.status);
    }
    data.set("deviceId", system.getDeviceIdForReports());
    data.set("metrics", device ? formatNumber(device->screenResolutionX()) + "x" +
                                     formatNumber(device->screenResolutionY()) +
                                     " DPI: " + formatNumber(device->screenDPI())
                               : "");
    if (!r.errorKey.empty()) data.set("error_key", r.errorKey);
    return data;
}

// A request's own record is neither repeated nor tracked, since tracking its post would make yet
// another record. Both kinds are stored when the post fails.
void Logstash::sendRecord(const LogRecord& record, bool isOfRequest) {
    LogstashRequest::send(prepareData(record),
                          {.logAgain = !isOfRequest, .saveOnError = true, .trackRequest = !isOfRequest});
}

// A repeat has the same name, code and info; another stack or error key doesn't make it new.
// `force` skips both checks but still counts, so forced records use up the name's three as well.
void Logstash::logToLogstash(const std::string& name, const std::string& info, const std::string& callstack,
                             const std::string& code, const std::string& errorKey, bool force) {
    std::string spamKey = name + "|" + code + "|" + info;
    if (!force && (isSpam(spamKey) || isSpam2(name))) return;
    state().loggedCodes[spamKey] = Clock::utcMilliseconds() / 1000;
    ++state().loggedCodes2[name];
    LogRecord record;
    record.name = name;
    record.info = info;
    record.description = callstack;
    record.code = code;
    record.errorKey = errorKey;
    record.key = name + "_" + code + "_" + info;
    sendRecord(record);
}

void Logstash::logWarning(const std::string& name, const std::string& info, const std::string& callstack, bool force) {
    try {
        // The line comes before the record, so the record's own stack includes it, and a report
        // dropped as a repeat still leaves its line.
        addToStack("WARNING", name, info);
        logToLogstash(name, info, callstack, "warning", "", force);
    } catch (const std::exception&) {
        GDebug::warning(
            mask("MurroError.logWarning failed error: " + name + " info: " + info + " stack: " + callstack));
    }
}

void Logstash::logError(const std::string& name, const std::string& info, const std::string& callstack,
                        const std::string& code, const std::string& errorKey) {
    try {
        addToStack("ERROR", name + (code.empty() ? "" : " " + code) + (errorKey.empty() ? "" : " " + errorKey), info);
        logToLogstash(name, info, callstack, code, errorKey);
    } catch (const std::exception&) {
        GDebug::warning(mask("MurroError.logError failed error: " + name + " info: " + info + " stack: " + callstack));
    }
}

// One post and its repeat

void LogstashRequest::send(const Dynamic& record, const Way& way, const OnEnd& callback) {
    Ref<LogstashRequest> request = make<LogstashRequest>(record, callback);
    // The pending delay keeps the request alive, the request's own loader does while it posts.
    if (way.logAgain) GTween::delay(LOG_AGAIN_DELAY, bind([request] { request->logAgain(); }));
    request->fireAway(way);
}

// Without a player id the record is stored and the callback let go. With `saveOnError` a failed
// post is stored and the callback isn't called; otherwise the callback gets false.
void LogstashRequest::fireAway(const Way& way) {
    if (IGameFacts::get().playerId().empty()) { // posted after the login
        storeLog();
        _callback = {};
        return;
    }
    Ref<ExtendedLoaderLogic> loader = make<ExtendedLoaderLogic>(Config::LOGSTASH_URL(), way.trackRequest);
    loader->setPostData(_log.toJson());
    Ref<LogstashRequest> self = this;
    loader->onLoaded().addOnce(bind([self, loader](ExtendedLoaderLogic*, const std::string&) {
        self->ended(true);
        loader->dispose();
    }));
    loader->onFailed().addOnce(
        bind([self, loader, saveOnError = way.saveOnError](ExtendedLoaderLogic*, const std::string& message) {
            if (saveOnError) self->storeLog();
            else {
                self->ended(false);
                // An info only joins the history; a warning here would post a new record, which
                // could fail in the same way.
                MurroError::info("Logstash failed with error " + message);
            }
            loader->dispose();
        }));
    loader->request(true);
}

// Posts the record again with "__" before its name, which tells the two apart. Name and stack are
// changed in a copy, so whoever holds the first record keeps it as it was. Saving isn't asked for,
// so a repeat whose post fails isn't stored.
void LogstashRequest::logAgain() {
    std::string name = "__" + _log["name"].toText();
    _log = _log.copy();
    _log.set("name", name);
    MurroError::info("RESENDING " + name);
    _log.set("stack", Logstash::getStack());
    fireAway({.trackRequest = false});
}

void LogstashRequest::storeLog() { LogStorage::storeLog(_log); }
void LogstashRequest::ended(bool success) { _callback(_log, success); }
