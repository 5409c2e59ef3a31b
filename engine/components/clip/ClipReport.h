#pragma once
#include <string>

/// Where clips report trouble that doesn't stop them: the engine's trace, until the client library puts the game's
/// error log here.
struct ClipReport {
    using Report = void (*)(const std::string& source, const std::string& message);
    static Report warning;
    static Report error;
};
