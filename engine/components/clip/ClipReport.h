#pragma once
#include <functional>
#include <string>

/// Where clips report trouble that doesn't stop them. The game puts its own error log here; until then, and in tools,
/// the engine's trace takes it.
struct ClipReport {
    using Report = std::function<void(const std::string& source, const std::string& message)>;
    static Report warning;
    static Report error;
};
