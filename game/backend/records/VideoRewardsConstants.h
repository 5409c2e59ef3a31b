#pragma once

/// Where rewarded videos are offered. Tables, the server and the advertising network use the same words.
struct VideoRewardsConstants {
    static constexpr const char* PLACEMENT_QUEST_FINISHED = "finish_quest";
    static constexpr const char* PLACEMENT_MINE_FINISHED = "complete_mine";
    static constexpr const char* PLACEMENT_REFRESH_MINE_FINISHED = "complete_refresh_mine";
    static constexpr const char* PLACEMENT_LTF_SPEEDUP = "ltf_speedup";
    static constexpr const char* PLACEMENT_NO_ENERGY = "no_energy";
    static constexpr const char* PLACEMENT_ACHIEVEMENT = "achievement";
    static constexpr const char* PLACEMENT_EVENT_PASS = "event_pass";
    static constexpr const char* PLACEMENT_TEAM_CHEST_TASK_CHANGE = "team_chest_task_change";
    static constexpr const char* PLACEMENT_TOP_HUD = "top_hud";
    static constexpr const char* PLACEMENT_DAILY_TASK_COOLDOWN_SPEEDUP = "daily_task_cooldown_speedup";
    static constexpr const char* PLACEMENT_LUCKY_CARDS = "lucky_cards";
    static constexpr const char* PLACEMENT_TOWER_PASS = "tower_pass";
    static constexpr const char* PLACEMENT_NO_TOWER_ENERGY = "no_tower_energy";
    static constexpr const char* PLACEMENT_STORY_PASS = "game_pass";
};
