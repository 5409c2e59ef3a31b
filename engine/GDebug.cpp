/*
 * Puts a label before each line, keeps the latest lines and passes them on to the host's console.
 */
#include "engine/GDebug.h"
#include <deque>

int GDebug::minimumPriority = 0;
bool GDebug::useNativeTrace = true;
std::function<void(int, const std::string&)> GDebug::console;

namespace {
constexpr size_t KEPT_LINES = 1000;
std::deque<std::string> lines;
} // namespace

void GDebug::trace(int priority, std::string_view text) {
    // With a minimum of 10, a warning (4) is dropped but an error (5) still passes.
    if (priority < ERROR && priority < minimumPriority) return;
    std::string line = priority >= ERROR ? "ERROR: " : priority == WARNING ? "WARNING: " : "INFO: ";
    line += text;
    if (lines.size() >= KEPT_LINES) lines.pop_front();
    // Kept before the console is called, so a console that throws loses nothing.
    lines.push_back(line);
    if (!useNativeTrace || !console) return;
    try {
        console(priority, line);
    } catch (...) {
        // A console that fails must not bring down what it was told about.
    }
}

std::string GDebug::getLog() {
    std::string text;
    for (const std::string& line : lines) (text += line) += '\n';
    return text;
}

void GDebug::clear() { lines.clear(); }
