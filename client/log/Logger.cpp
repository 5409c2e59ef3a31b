/*
 * Passes messages from named loggers to one shared list of targets. A class holds a
 * `LoggerAdapter`, which adds its tag to each call of `Logger::log`; there the level is checked,
 * the parameters are filled in and an id is made before the targets are called, and after them
 * `onChange`. Nothing is kept for targets added later.
 */
#include "client/log/Logger.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "client/timers/TimeUtils.h"
#include "client/utils/CustomRandom.h"

// The names stand in the enum's order, so a new level needs its name at the same place.
const char* getTag(LogLevel level) {
    static const char* const tags[] = {"NONE", "FATAL", "ERROR", "WARNING", "INFO", "DEBUG"};
    return tags[int(level)];
}

namespace {
// Plain pointers that are not deleted here, so a target must outlive the logging.
std::vector<ILogTarget*> targets;
}

Logger& Logger::getInstance(const std::string& key) {
    static auto* loggers = new std::map<std::string, std::unique_ptr<Logger>>;
    std::unique_ptr<Logger>& logger = (*loggers)[key];
    if (!logger) logger = std::make_unique<Logger>(key);
    return *logger;
}

LoggerAdapter Logger::getLogger(const std::string& tag, const std::string& key) {
    return LoggerAdapter(tag, getInstance(key));
}
void Logger::addLogTarget(ILogTarget* target) { targets.push_back(target); }

std::string Logger::parseMessage(std::string message, const std::vector<Dynamic>& params) {
    for (size_t i = 0; i < params.size(); ++i)
        message = replaceAll(message, "{" + formatNumber(int(i)) + "}", params[i].toText("null"));
    return message;
}

std::string Logger::log(LogLevel level, const std::string& message, const std::vector<Dynamic>& params,
                        const Dynamic& cause, const std::string& tag) {
    if (int(_logLevel) < int(level)) return "";
    std::string text = parseMessage(message, params), uuid = RandomUtil::generateRandomIntHex();
    if (!tag.empty()) text = "[" + tag + "] " + text;
    int code = cause.isNull() ? 0 : AbstractError::code(cause);
    std::string stack = cause.isNull() ? "" : AbstractError::getStackTrace(cause).value_or("");
    std::string type = cause.isNull() ? "" : cause["server"].toBool() ? "server" : "flash";
    // Runs over a copy, so a target that adds another one while it logs doesn't upset the loop.
    for (ILogTarget* target : std::vector<ILogTarget*>(targets))
        target->log(code, _name, TimeUtils::getNowTime(), level, text, stack, uuid, type);
    onChange.dispatch(text);
    return uuid;
}

LoggerAdapter::LoggerAdapter(std::string tag, Logger& logger) : _tag(std::move(tag)), _logger(&logger) {
    // Only the first "::" counts: "ui::Window" becomes "Window", "a::b::C" becomes "b::C".
    size_t colons = _tag.find("::");
    if (colons != std::string::npos) _tag = _tag.substr(colons + 2);
}
