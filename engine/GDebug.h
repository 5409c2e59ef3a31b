#pragma once
#include <functional>
#include <string>
#include <string_view>

/// The engine's own trace. It keeps its lines, hands them to the host's console, and never throws.
class GDebug {
public:
    enum Priority { INFO = 3, WARNING = 4, ERROR = 5 };

    static void trace(int priority, std::string_view text);
    static void info(std::string_view text) { trace(INFO, text); }
    static void warning(std::string_view text) { trace(WARNING, text); }
    static void error(std::string_view text) { trace(ERROR, text); }

    static int minimumPriority; // lines below it are dropped; errors always pass
    static bool useNativeTrace; // hands each line to the console
    static std::function<void(int priority, const std::string& line)> console;
    static std::string getLog(); // the last lines kept
    static void clear();
};
