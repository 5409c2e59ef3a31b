#include "game/player/production/ProductionWeeks.h"
#include "game/backend/ServerTime.h"
#include <optional>

static std::optional<ProductionWeeks::Week> find(const std::string& type, double time) {
    if (ProductionWeeks::getWeeks)
        for (const ProductionWeeks::Week& week : ProductionWeeks::getWeeks(type))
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
    if (getWeeks)
        for (const Week& week : getWeeks(PROD_TIME))
            if (double start = arrival - week.coefficient * duration; start >= week.start && start <= week.finish)
                return start;
    return arrival - duration;
}
