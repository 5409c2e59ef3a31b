#pragma once
#include <string>

/// What the player just did, as quests count it.
struct QuestAction {
    std::string type; // "get", "spend", "talk" or "client"
    int objectId = 0;
    std::string objectType; // an ItemType, or "clear_mine", "create_mine" and the like
    int amount = 1; // negative where something went away
    std::string misc; // "initial": owned already when the game began
    static QuestAction create(const std::string& type, int objectId, const std::string& objectType = "", int amount = 1,
                              const std::string& misc = "") {
        return {type, objectId, objectType, amount, misc};
    }
    std::string toString() const {
        return "[QA]" + type + "-" + std::to_string(objectId) + "-" + std::to_string(amount);
    }
};
