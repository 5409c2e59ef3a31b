#include "engine/components/clip/ClipReport.h"
#include "engine/GDebug.h"

ClipReport::Report ClipReport::warning = [](const std::string& source, const std::string& message) {
    GDebug::warning(source + ": " + message);
};
ClipReport::Report ClipReport::error = [](const std::string& source, const std::string& message) {
    GDebug::error(source + ": " + message);
};
