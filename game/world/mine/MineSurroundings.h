#pragma once
#include "game/backend/records/ItemDef.h"
#include <functional>
#include <optional>
#include <vector>

/// What a mine asks of events and passes. Each of them sets its own answer when it begins; until then there is nothing.
struct MineSurroundings {
    static inline std::function<bool(int eventId)> isEventPassXP; // the pass is on, and counts that event
    // the region that the player got for it; 0: none
    static inline std::function<int(int eventId)> segmentedRegion;
    static inline std::function<int()> towerCharacter; // the skin chosen for the tower
    static inline std::function<std::optional<ItemDef>()> collectItem; // that digging gives for the story pass
    static inline std::function<bool(int mineId)> isTileFinderActive; // it was switched on in that location
};
