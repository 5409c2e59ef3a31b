#include "game/player/production/ProductionWeeks.h"
#include "game/backend/ServerTime.h"

std::optional<ProductionWeeks::Week> ProductionWeeks::find(const std::string& type, double time) {
    if (answerer())
        for (const Week& week : answerer()->getWeeks(type))
            if (time >= week.start && time <= week.finish) return week;
    return std::nullopt;
}

double ProductionWeeks::getCoefficientAt(const std::string& type, double time) {
    std::optional<Week> week = find(type, time);
    return week ? week->coefficient : 1;
}

bool ProductionWeeks::isAt(const std::string& type, double time) { return find(type, time).has_value(); }
bool ProductionWeeks::isRunning(const std::string& type) { return isAt(type, ServerTime::getTimestamp()); }

double ProductionWeeks::getProductionStart(double arrival, double duration) {
    if (answerer())
        for (const Week& week : answerer()->getWeeks(PROD_TIME))
            if (double start = arrival - week.coefficient * duration; start >= week.start && start <= week.finish)
                return start;
    return arrival - duration;
}
