#include "game/backend/records/Tutorial.h"
#include "base/Dynamic.h"
#include "base/Text.h"

std::pair<std::string, std::string> TutorialTrigger::getPosition() const {
    for (const char* separator : {":", ","})
        if (std::vector<std::string> parts = split(pos, separator); parts.size() == 2) return {parts[0], parts[1]};
    return {pos, ""};
}

void TutorialAction::parsePosition(const std::string& text) {
    std::vector<std::string> parts = split(text, ":");
    position = parts.empty() ? "" : parts[0];
    std::vector<std::string> cell = split(parts.size() == 2 ? parts[1] : position, ",");
    if (cell.size() == 2) x = Dynamic(cell[0]).toDouble(), y = Dynamic(cell[1]).toDouble();
    else if (parts.size() == 2) entity = Dynamic(parts[1]).toInt();
}
