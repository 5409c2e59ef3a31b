#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Hands out a text atlas line by line, and the values after each line's colon.
class Reader {
public:
    explicit Reader(std::string_view text);
    std::optional<std::string> readLine(); // nothing at the end
    static std::string trim(std::string_view value);
    std::string readValue(); // throws std::runtime_error for a line without a colon
    int readTuple(std::vector<std::string>& tuple); // 1 to 4 values; the fourth takes the rest of the line

    std::vector<std::string> lines;
    size_t index = 0;

private:
    std::string readProperty();
};
