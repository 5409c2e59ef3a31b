#pragma once
#include <string>

/// What the game has told the libraries of other companies, for the scripts' word `told`.
class Told {
public:
    static void add(const std::string& line); // "analytics quest_finish quest_id=5"
};
