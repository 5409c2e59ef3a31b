/*
 * Turns game happenings into events of the analytics SDK, with the parameters packed into a
 * Dynamic object. Spending and earning gems share one helper, so both carry the same currency name
 * and differ only in the event's name.
 */
#include "host/services/HostFirebaseAnalytics.h"

static Dynamic gems(int amount) { return Dynamic::object({{"virtual_currency_name", "gem"}, {"value", amount}}); }

void HostFirebaseAnalytics::firebaseSetCurrentScreen(const std::string& screenName) {
    _sdk->logEvent("screen_view", Dynamic::object({{"screen_name", screenName}}));
}

void HostFirebaseAnalytics::firebaseLogEvent(const std::string& name, const std::map<std::string, std::string>& data) {
    // The loop sends nothing for an empty map, so a bare event needs this call. Two entries, a=1
    // and b=2, give two events called `name`.
    if (data.empty()) _sdk->logEvent(name);
    for (const auto& [key, value] : data) _sdk->logEvent(name, Dynamic::object({{key, value}}));
}

void HostFirebaseAnalytics::firebaseLogAchievementEvent(int id) {
    _sdk->logEvent("unlock_achievement", Dynamic::object({{"achievement_id", id}}));
}

void HostFirebaseAnalytics::firebaseLogSpendGemEvent(int amount) {
    _sdk->logEvent("spend_virtual_currency", gems(amount));
}
void HostFirebaseAnalytics::firebaseLogEarnGemEvent(int amount) {
    _sdk->logEvent("earn_virtual_currency", gems(amount));
}
void HostFirebaseAnalytics::firebaseLogLevelEvent(int level) {
    _sdk->logEvent("level_up", Dynamic::object({{"level", level}}));
}
