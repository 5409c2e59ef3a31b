#pragma once
#include <functional>
#include <string>
#include <vector>

/// Special weeks in which production is quicker ("prod_time") or gives more ("production"). Whoever runs such weeks sets
/// `getWeeks`; until then there are none.
struct ProductionWeeks {
    static inline const std::string PRODUCTION = "production", PROD_TIME = "prod_time";
    struct Week {
        double start = 0, finish = 0; // the server's seconds
        double coefficient = 1;
    };
    /// Of that type: the running ones first, then past ones.
    static inline std::function<std::vector<Week>(const std::string& type)> getWeeks;

    static double getCoefficientAt(const std::string& type, double time); // 1: there is none
    static bool isAt(const std::string& type, double time);
    static bool isRunning(const std::string& type);
    /// When something began that ends at `arrival` and usually takes `duration`.
    static double getProductionStart(double arrival, double duration);
};
