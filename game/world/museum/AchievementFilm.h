#pragma once
#include "base/Callback.h"
#include "game/backend/records/ItemDef.h"
#include <vector>

class Core;
struct VideoAdsDef;

/// The film that multiplies what a level of an achievement pays, while it waits for its claim.
struct AchievementFilm {
    static const VideoAdsDef* find(Core& core, int achievement, int level); // null: none now
    /// `rewards` are what the level pays without it.
    static void watch(Core& core, int achievement, const std::vector<ItemDef>& rewards, const Callback<>& seen,
                      const Callback<>& ended);
};
