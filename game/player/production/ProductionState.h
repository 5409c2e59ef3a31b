#pragma once
#include <string>

/// How far a place of production is. What the player should hear of first comes last.
struct ProductionState {
    static inline const std::string STATE_LOCKED = "locked", STATE_EMPTY = "empty", STATE_IDLE = "idle",
                                    STATE_DELIVERING = "delivering", STATE_DELIVERED = "delivered";
    static int getPriority(const std::string& state) {
        return state == STATE_LOCKED       ? 0
               : state == STATE_EMPTY      ? 1
               : state == STATE_IDLE       ? 2
               : state == STATE_DELIVERING ? 3
                                           : 4;
    }
};

/// The kinds of places, what is made in each, and the buildings in the camp.
struct ProductionType {
    static inline const std::string TYPE_CARAVAN = "caravan", TYPE_KITCHEN = "cooking", TYPE_METALURG = "metalurg",
                                    TYPE_CRAFTING_EVENT = "crafting", TYPE_DESTINATION = "destination",
                                    TYPE_RECIPE = "recipe", TYPE_ALLOY = "alloy";
    static constexpr int BUILDING_CARAVAN = 3, BUILDING_KITCHEN = 11, BUILDING_METALURG = 4;
};
