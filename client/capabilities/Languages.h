#pragma once
#include <string>
#include <string_view>

/// Languages by their English name and by their two letters.
class Languages {
public:
    static std::string getCode(std::string_view name); // "" for an unknown one
    static std::string getName(std::string_view code); // "Unknown" for an unknown one
};
