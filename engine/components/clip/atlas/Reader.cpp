/*
 * Splits the text into lines at once, then hands them out through one index that only moves
 * forward. Values are what follows a line's first colon; the word before it is ignored.
 */
#include "engine/components/clip/atlas/Reader.h"
#include "base/Text.h"
#include <stdexcept>
#include <utility>

Reader::Reader(std::string_view text) {
    std::string line;
    for (char c : text) {
        if (c == '\n') lines.push_back(std::exchange(line, {}));
        else if (c != '\t') line += c;
    }
    // The last line needs no line break; a text ending in one yields an empty line more.
    lines.push_back(line);
}

std::optional<std::string> Reader::readLine() {
    if (index >= lines.size()) return std::nullopt;
    return lines[index++];
}

std::string Reader::trim(std::string_view value) { return ::trim(value); }

std::string Reader::readProperty() {
    std::optional<std::string> line = readLine();
    if (!line) throw std::runtime_error("The atlas ends in the middle of a picture.");
    size_t colon = line->find(':');
    if (colon == std::string::npos) throw std::runtime_error("Invalid line: " + *line);
    return line->substr(colon + 1);
}

std::string Reader::readValue() { return trim(readProperty()); }

int Reader::readTuple(std::vector<std::string>& tuple) {
    std::string rest = readProperty();
    // Callers may read four entries whatever the count; those past it keep their earlier contents.
    if (tuple.size() < 4) tuple.resize(4);
    size_t count = 0;
    // "1, 2, 3, 4, 5" becomes 1, 2, 3 and "4, 5".
    for (size_t comma; count < 3 && (comma = rest.find(',')) != std::string::npos; ++count) {
        tuple[count] = trim(rest.substr(0, comma));
        rest.erase(0, comma + 1);
    }
    tuple[count] = trim(rest);
    return int(count) + 1;
}
