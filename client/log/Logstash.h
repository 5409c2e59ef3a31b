#pragma once
#include "base/Dynamic.h"
#include <string>

/// One record for the log collector, as reports and request logs fill it.
struct LogRecord {
    std::string name, info, description, code, errorKey, key;
    std::string created, url, method, status; // of a logged request
    double duration = 0; // milliseconds
    int retry = 0;
};

/// The client of the log collector: keeps the last lines of the log, drops repeats, and posts a JSON record for each
/// warning and error, once more 30 seconds later with the lines that came meanwhile. What can't be posted waits in
/// `LogStorage`.
class Logstash {
public:
    static constexpr const char* VIDEO_PROBLEM_WARNING = "VideoProblem";
    static constexpr const char* VIDEO_SHOW_PROBLEM_WARNING = "VideoShowProblem";
    static constexpr int SPAM_TIMEOUT_MS = 300000; // compared with seconds: the same record once in 83 hours
    static constexpr int SPAM2_COUNT = 3; // records of one name
    static constexpr int STACK_MAX_MEMOS = 60;
    static constexpr int STACK_MAX_LENGTH = 3000;

    static void increaseInitCount();
    static void logInfoMessage(const std::string& msg) { addToStack("INFO", msg, ""); }
    static void logWarning(const std::string& name, const std::string& info, const std::string& callstack,
                           bool force = false);
    static void logError(const std::string& name, const std::string& info, const std::string& callstack,
                         const std::string& code, const std::string& errorKey);
    static void logToLogstash(const std::string& name, const std::string& info, const std::string& callstack,
                              const std::string& code, const std::string& errorKey, bool force = false);

    static Dynamic prepareData(const LogRecord& record);
    static void sendRecord(const LogRecord& record, bool isOfRequest = false); // of such a record no second one is made
    static void addToStack(const std::string& level, const std::string& name, const std::string& text);
    static std::string getStack();
    static std::string formatTime(double milliseconds); // "1:02:03.004"
    static std::string getSessionTime(); // since the start
    /// Keys, tokens and passwords of replies and requests, made unreadable.
    static std::string mask(const std::string& text);
    static void reset(); // for tests
};

/// One post of a record, and its repeat.
class LogstashRequest : public Object {
public:
    static constexpr double LOG_AGAIN_DELAY = 30;
    using OnEnd = Callback<const Dynamic&, bool>;
    struct Way {
        bool logAgain = false, saveOnError = false;
        bool trackRequest = true; // its own record says how it went
    };
    /// It lives until its last post has ended.
    static void send(const Dynamic& record, const Way& way, const OnEnd& callback = {});

    LogstashRequest(const Dynamic& record, const OnEnd& callback) : _log(record), _callback(callback) {}

private:
    void fireAway(const Way& way);
    void logAgain();
    void storeLog();
    void ended(bool success);
    Dynamic _log;
    OnEnd _callback;
    int _posts = 0;
};
