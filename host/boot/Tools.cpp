/*
 * Shortens error reports by searching the stack for a call and a source position, or by cutting it
 * line by line.
 */
#include "host/boot/Tools.h"
#include "base/Pattern.h"
#include "base/Text.h"
#include "client/log/MurroError.h"

std::string Tools::parseMessageFromUncaughtError(const Dynamic& error) {
    std::string message = AbstractError::message(error), stack = AbstractError::getStackTrace(error).value_or("");
    if (stack.size() < 3) return message;
    std::string clean;
    for (char c : stack) {
        // Brackets part words, so they become spaces; the other marks are dropped because the name
        // patterns below allow only letters around the separator.
        if (c == '<' || c == '>') clean += ' ';
        else if (c != '`' && c != '_' && c != '-' && c != '+') clean += c;
    }
    static const Pattern CALL("[A-Z]+(?:::|\\.)[A-Z ]+\\(", true), SOURCE("[A-Z]+\\.(?:cpp|h):[0-9]+", true);
    auto firstOf = [&clean](const Pattern& pattern) {
        auto match = pattern.find(clean);
        return match ? trim(match->front()) : "";
    };
    std::string place = firstOf(CALL), position = firstOf(SOURCE);
    // The match ends with its opening bracket, which is cut: "FOO::BAR(" gives "FOO::BAR".
    if (!place.empty()) place = trim(place.substr(0, place.size() - 1));
    if (!position.empty()) position = "(" + position + ")";
    return place + " " + position + " : " + message;
}

std::string Tools::trimStack(const std::string& stack, int lines) {
    std::string kept;
    int count = 0;
    for (const std::string& line : split(stack, "\n")) {
        // With lines at 0 or below nothing is cut; with 2, a third line turns into "...".
        if (lines > 0 && count++ >= lines) {
            kept += "\n...";
            break;
        }
        kept += (kept.empty() ? "" : "\n") + line.substr(0, line.find('('));
    }
    return kept;
}
