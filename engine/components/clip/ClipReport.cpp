#include "engine/components/clip/ClipReport.h"
#include "engine/GDebug.h"

// Set before any code runs, so that whoever installs his own at the start isn't overwritten.
constinit ClipReport::Report ClipReport::warning = [](const std::string& source, const std::string& message) {
    GDebug::warning(source + ": " + message);
};
constinit ClipReport::Report ClipReport::error = [](const std::string& source, const std::string& message) {
    GDebug::error(source + ": " + message);
};
