/*
 * Keeps the latest messages about films in memory, the newest at the front, and joins them to one
 * text on request. Warnings are also sent on through MurroError. On weak devices no lines are
 * kept, so the text stays "empty" there.
 */
#include "game/money/ads/FilmLog.h"
#include "base/Text.h"
#include "client/SystemUtil.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include <deque>

static constexpr size_t MAX_DEBUG_LOG_LENGTH = 25, MAX_MESSAGE = 140;

static std::deque<std::string>& lines() {
    // Never deleted, so it can still be used while other static objects are destroyed at exit.
    static auto* all = new std::deque<std::string>;
    return *all;
}

void FilmLog::add(const std::string& message, bool warning) {
    if (warning) MurroError::warning(Logstash::VIDEO_PROBLEM_WARNING, message, false, std::nullopt, true);
    if (SystemUtil::instance().isWeakDevice()) return;
    // A message of 200 characters is cut to 137 plus "...", which makes 140; the session time
    // comes on top.
    lines().push_front(Logstash::getSessionTime() + " " +
                       (message.size() > MAX_MESSAGE ? message.substr(0, MAX_MESSAGE - 3) + "..." : message));
    if (lines().size() > MAX_DEBUG_LOG_LENGTH) lines().pop_back();
}

std::string FilmLog::getText() { return lines().empty() ? "empty" : join({lines().begin(), lines().end()}, "\n"); }
