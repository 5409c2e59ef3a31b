#pragma once
#include <string>

/// What a text alone can't hold: numbers, prices, days and counted things, as the player's language writes them.
class LanguageFormat {
public:
    /// With at most so many decimals: "1,234.5", "1.234,5" in German, "1 234,5" in Czech.
    static std::string number(double value, int decimals = 0);
    static std::string percent(double value, int decimals = 0); // "41.2%", "41,2 %"
    static std::string price(double amount, const std::string& currency); // "€4.99", "4,99 €"
    static std::string hours(double seconds); // "4 h", "4 Std."
    static std::string date(double seconds); // "16 Jan 2026", "16.01.2026"

    /// The text `key` for so many: "1 den", "2 dny", "5 dní". KEY_ONE and KEY_FEW hold the forms for small numbers; where
    /// a language has none, `key` itself is right.
    static std::string counted(const std::string& key, int n);
    /// "+10 Wood". Other languages would have to decline the name: "Dřevo +10".
    static std::string amountOf(const std::string& name, int n);
};
