#pragma once
#include "base/Dynamic.h"
#include "client/signals/BaseSignal.h"
#include <map>
#include <memory>
#include <string>
#include <vector>

/// From nothing to everything: a logger at WARNING lets FATAL, ERROR and WARNING through.
enum class LogLevel { NONE, FATAL, ERROR, WARNING, INFO, DEBUG };
const char* getTag(LogLevel level);

/// Takes what passes the loggers' levels.
class ILogTarget {
public:
    virtual ~ILogTarget() = default;
    virtual void log(int code, const std::string& name, double timeStamp, LogLevel logLevel, const std::string& message,
                     const std::string& stack, const std::string& uuid, const std::string& logType) = 0;
};

class LoggerAdapter;

/// A named log with a level. All loggers share their targets.
class Logger {
public:
    explicit Logger(std::string name) : _name(std::move(name)) {}
    static Logger& getInstance(const std::string& key = "default");
    static LoggerAdapter getLogger(const std::string& tag, const std::string& key = "default");
    static void addLogTarget(ILogTarget* target);
    /// Puts the parameters in place of "{0}", "{1}" ..
    static std::string parseMessage(std::string message, const std::vector<Dynamic>& params);

    void setLogLevel(LogLevel level) { _logLevel = level; }
    LogLevel getLogLevel() const { return _logLevel; }
    /// Gives the message's id, or "" when its level did not pass.
    std::string log(LogLevel level, const std::string& message, const std::vector<Dynamic>& params,
                    const Dynamic& cause, const std::string& tag);
    Signal1<const std::string&> onChange;

private:
    std::string _name;
    LogLevel _logLevel = LogLevel::WARNING;
};

/// What a class keeps to log with: its tag stands in front of each message.
class LoggerAdapter {
public:
    LoggerAdapter(std::string tag, Logger& logger);
    void debug(const std::string&, const std::vector<Dynamic>& = {}, const Dynamic& = {}) {}
    std::string info(const std::string& message, const std::vector<Dynamic>& params = {}, const Dynamic& cause = {}) {
        return _logger->log(LogLevel::INFO, message, params, cause, _tag);
    }
    std::string warn(const std::string& message, const std::vector<Dynamic>& params = {}, const Dynamic& cause = {}) {
        return _logger->log(LogLevel::WARNING, message, params, cause, _tag);
    }
    std::string error(const std::string& message, const std::vector<Dynamic>& params = {}, const Dynamic& cause = {}) {
        return _logger->log(LogLevel::ERROR, message, params, cause, _tag);
    }
    std::string fatal(const std::string& message, const std::vector<Dynamic>& params = {}, const Dynamic& cause = {}) {
        return _logger->log(LogLevel::FATAL, message, params, cause, _tag);
    }

private:
    std::string _tag;
    Logger* _logger;
};
