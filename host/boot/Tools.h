#pragma once
#include <string>

class Dynamic;

/// Makes reports of uncaught errors short enough to read.
class Tools {
public:
    /// Where it happened, then what.
    static std::string parseMessageFromUncaughtError(const Dynamic& error);
    /// The first lines, each without its arguments.
    static std::string trimStack(const std::string& stack, int lines);
};
