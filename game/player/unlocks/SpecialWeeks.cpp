#include "game/player/unlocks/SpecialWeeks.h"
#include "game/backend/ServerTime.h"

std::optional<SpecialWeeks::Week> SpecialWeeks::find(const std::string& type, double time) {
    for (const Week& week : ask(&SpecialWeeks::getWeeks, type))
        if (time >= week.start && time <= week.finish) return week;
    return std::nullopt;
}

double SpecialWeeks::getCoefficient(const std::string& type) {
    return getCoefficient(type, ServerTime::getTimestamp());
}

double SpecialWeeks::getCoefficient(const std::string& type, double time) {
    std::optional<Week> week = find(type, time);
    return week ? week->coefficient : 1;
}

bool SpecialWeeks::isAt(const std::string& type, double time) { return find(type, time).has_value(); }
bool SpecialWeeks::isRunning(const std::string& type) { return isAt(type, ServerTime::getTimestamp()); }

double SpecialWeeks::getProductionStart(double arrival, double duration) {
    for (const Week& week : ask(&SpecialWeeks::getWeeks, PROD_TIME))
        if (double start = arrival - week.coefficient * duration; start >= week.start && start <= week.finish)
            return start;
    return arrival - duration;
}
