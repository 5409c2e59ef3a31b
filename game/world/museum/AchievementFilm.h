#pragma once
#include "base/Callback.h"

class Core;
struct VideoAdsDef;

/// The film that multiplies what a level of an achievement pays, while it waits for its claim.
struct AchievementFilm {
    static const VideoAdsDef* find(Core& core, int achievement, int level); // null: none now
    static void watch(Core& core, int achievement, const Callback<bool>& ended); // was it seen?
};
