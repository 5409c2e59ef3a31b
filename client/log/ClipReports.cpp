/*
 * Sends the warnings and errors of clips to MurroError, by setting both hooks while statics are
 * initialised, before main() runs.
 */
#include "client/log/MurroError.h"
#include "engine/components/clip/ClipReport.h"

/// Clips report to the game's own log.
static const bool installed = [] {
    ClipReport::warning = [](const std::string& source, const std::string& message) {
        MurroError::warning(source, message);
    };
    ClipReport::error = [](const std::string& source, const std::string& message) {
        MurroError::error(source, message);
    };
    return true;
}();
