/*
 * Reports infos, warnings and errors to `Logstash` and to the debug output, where the text is
 * masked first. `AbstractError` builds errors and reads them as plain objects whose fields may go
 * by several names. `MurroError::error` takes the id and stack from there for `processError`,
 * which logs them and then tells the `onError` listeners; infos and warnings call no listeners.
 * The debug output of a warning or error is written even when `Logstash` drops it as a repeat.
 */
#include "client/log/MurroError.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/IGameFacts.h"
#include "client/log/Logstash.h"
#include "client/log/ThrownStack.h"
#include "engine/GDebug.h"
#include <exception>
#include <execinfo.h>
#include <set>

namespace {

const char* const ERROR_KEY_TAG = "murro";

/// The text of the first field of those names that is there.
std::optional<std::string> property(const Dynamic& value, std::initializer_list<const char*> names) {
    // The first name found decides, even when its value is null: with errorID null and id 5 the
    // result is empty, not 5. Functions are passed over.
    for (const char* name : names)
        if (value.has(name) && !value[name].isFunction())
            return value[name].isNull() ? std::nullopt : std::optional(value[name].toText());
    return std::nullopt;
}

} // namespace

std::string AbstractError::currentStack() {
    void* frames[32];
    // Leaves out the first two frames, this function and its caller, so at most 30 remain.
    return describeStack(frames + 2, backtrace(frames, 32) - 2);
}

Dynamic AbstractError::create(const std::string& id, const std::string& message,
                              std::optional<std::string> stackTrace) {
    return Dynamic::object(
        {{"id", id}, {"message", message}, {"stackTrace", stackTrace ? *stackTrace : currentStack()}});
}

std::optional<std::string> AbstractError::id(const Dynamic& error) { return property(error, {"errorID", "id"}); }

int AbstractError::code(const Dynamic& error) {
    // Only the first of these fields that is present is read; without a number in it the code is
    // 0.
    return parseInt(property(error, {"_code", "code", "errorID", "id"}).value_or("")).value_or(0);
}

std::string AbstractError::message(const Dynamic& error) {
    auto text = property(error, {"message", "text", "name"});
    return text ? *text : error.toJson();
}

std::optional<std::string> AbstractError::getStackTrace(const Dynamic& error) {
    return property(error, {"stackTrace", "stacktrace", "stack"});
}

std::string AbstractError::toString(const Dynamic& error) {
    return "[id: " + id(error).value_or("null") + ", message: " + message(error) +
           ", stackTrace: " + getStackTrace(error).value_or("null") + "]";
}

// Posts nothing itself: the text joins the history that later records carry in their stack.
void MurroError::info(const std::string& msg, const std::string& msg2) {
    std::string text = msg2.empty() ? msg : msg + " " + msg2;
    Logstash::logInfoMessage(text);
    if (IGameFacts::get().isTester() || Config::isDev()) GDebug::info(Logstash::mask(text));
}

void MurroError::warning(const std::string& name, const std::string& msg, bool showStacktrace,
                         std::optional<std::string> stacktrace, bool force) {
    // A given stack goes before the current one; when none is wanted, the text "null" is sent.
    std::string stack = !showStacktrace ? "null" : stacktrace ? *stacktrace : AbstractError::currentStack();
    Logstash::logWarning(name, msg, stack, force);
    GDebug::warning(Logstash::mask("WARN: " + name + " Message: " + msg + " Stack\n + " + stack));
}

void MurroError::warningUnique(const std::string& id, const std::string& name, const std::string& msg,
                               bool showStacktrace) {
    // Ids are remembered until the program ends. The first report still goes through the repeat
    // checks of `Logstash`, as it isn't forced.
    static std::set<std::string> seen;
    if (seen.insert(id).second) warning(name, msg, showStacktrace);
}

void MurroError::error(const std::string& name, const std::string& msg, const Dynamic& given) {
    // An error made here gets the current stack, while a given one without a stack is reported
    // with "null".
    Dynamic error = given.isNull() ? AbstractError::create(formatNumber(CUSTOM_ERROR_ID), "") : given;
    processError(AbstractError::id(error).value_or("null"), name, msg,
                 AbstractError::getStackTrace(error).value_or("null"));
}

void MurroError::processError(const std::string& errorId, const std::string& name, const std::string& msg,
                              const std::string& stack) {
    try {
        // The same key goes into the record and to the listeners, so the two can be matched. The
        // listeners' text leaves out `msg`.
        std::string key = getErrorKey();
        Logstash::logError(name, msg, stack, "error " + errorId, key);
        GDebug::error(
            Logstash::mask("ERROR: " + name + " Message: " + msg + " ID: " + errorId + " Stack\n + " + stack));
        onError().dispatch(key, Logstash::mask("ERROR: " + name + " ID: " + errorId + " Stack\n" + stack));
    } catch (const std::exception&) {
        // Whoever reports an error must not get another one.
    }
}

void MurroError::errorSupport(const std::string& name, const std::string& desc) {
    Logstash::logError(name, desc, "null", "", getErrorKey());
    onErrorSupport().dispatch();
}

void MurroError::network(const std::string& msg) {
    if (IGameFacts::get().isTester()) GDebug::info(Logstash::mask(msg));
}

// The random number keeps errors with the same timestamp apart. Eight hex digits make a short key,
// but equal keys remain possible.
std::string MurroError::getErrorKey() {
    return md5Hex(formatNumber(IGameFacts::get().serverTimestamp()) + ERROR_KEY_TAG + formatNumber(Random::next()))
        .substr(0, 8);
}

GCallback2<const std::string&, const std::string&>& MurroError::onError() {
    static auto* list = new GCallback2<const std::string&, const std::string&>;
    return *list;
}

GCallback0& MurroError::onErrorSupport() {
    static auto* list = new GCallback0;
    return *list;
}
