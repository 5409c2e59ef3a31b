#pragma once
#include <string>

/// The last lines about films, for the testers' console.
class FilmLog {
public:
    static void add(const std::string& message, bool warning = false);
    static std::string getText(); // the newest first
};
