#pragma once
#include "base/Dynamic.h"
#include "engine/GCallback.h"
#include <optional>
#include <string>

/// Reads and makes error values, whichever names their fields carry.
class AbstractError {
public:
    static Dynamic create(const std::string& id, const std::string& message,
                          std::optional<std::string> stackTrace = {});
    static std::optional<std::string> id(const Dynamic& error);
    static int code(const Dynamic& error);
    static std::string message(const Dynamic& error);
    static std::optional<std::string> getStackTrace(const Dynamic& error);
    static std::string toString(const Dynamic& error);
    static std::string currentStack(); // a line for each call, without the innermost
};

/// Where all code reports what happened or went wrong. It never throws to its caller. Warnings and errors go to the log
/// collector; an error also brings up the full-screen error view.
class MurroError {
public:
    static constexpr int CUSTOM_ERROR_ID = 50000;

    static void info(const std::string& msg, const std::string& msg2 = "");
    static void warning(const std::string& name, const std::string& msg, bool showStacktrace = true,
                        std::optional<std::string> stacktrace = {}, bool force = false);
    /// The first time that the id is seen, then never again.
    static void warningUnique(const std::string& id, const std::string& name, const std::string& msg,
                              bool showStacktrace = true);
    static void error(const std::string& name, const std::string& msg, const Dynamic& error = {});
    static void errorSupport(const std::string& name, const std::string& desc);
    static void network(const std::string& msg); // traced for testers only
    static void processError(const std::string& errorId, const std::string& name, const std::string& msg,
                             const std::string& stacktrace);
    static std::string getErrorKey(); // eight digits, new each time

    static GCallback2<const std::string&, const std::string&>& onError(); // error key, text
    static GCallback0& onErrorSupport();
};
