#pragma once
#include "base/Guests.h"
#include <optional>
#include <string>
#include <vector>

/// What a special week makes of prices, times and amounts:
///
///     amount = roundHalfUp(amount * SpecialWeeks::getCoefficient("refresh_drop"));
///
/// Whoever runs such weeks joins with his life; without him there are none.
class SpecialWeeks : public Guests<SpecialWeeks> {
public:
    static inline const std::string PRODUCTION = "production", PROD_TIME = "prod_time";
    struct Week {
        double start = 0, finish = 0; // the server's seconds
        double coefficient = 1;
        bool operator==(const Week&) const = default;
    };
    /// Of that type: the running ones first, then past ones.
    virtual std::vector<Week> getWeeks(const std::string& type) const = 0;

    static double getCoefficient(const std::string& type); // now; 1: there is none
    static double getCoefficient(const std::string& type, double time); // of the server's clock
    static bool isAt(const std::string& type, double time);
    static bool isRunning(const std::string& type);
    /// When something began that ends at `arrival` and usually takes `duration`.
    static double getProductionStart(double arrival, double duration);

private:
    static std::optional<Week> find(const std::string& type, double time);
};
