#pragma once
#include <algorithm>
#include <string>

class Core;
class EnergyManagers;

/// A task that asks for an amount of some activity. The activities' names are those that features report.
struct TaskDef {
    static constexpr const char* TASK_DIG_TILES = "dig_tiles";
    static constexpr const char* TASK_SPEND_ENERGY = "spend_energy";
    static constexpr const char* TASK_EARN_XP = "earn_xp";
    static constexpr const char* TASK_SPEND_COINS = "spend_coins";
    static constexpr const char* TASK_EARN_COINS = "earn_coins";
    static constexpr const char* TASK_COLLECT_CARAVAN = "collect_caravan";
    static constexpr const char* TASK_COOK_CONSUMABLE = "cook_consumable";
    static constexpr const char* TASK_PRODUCE_ALLOY = "produce_alloy";
    static constexpr const char* TASK_DONATE_TEAM_MEMBER = "donate_team_member";
    static constexpr const char* TASK_COMPLETE_REFRESH_MINE = "complete_refresh_mine";
    static constexpr const char* TASK_USE_CONSUMABLE = "use_consumable";
    static constexpr const char* TASK_COMPLETE_QUEST = "complete_quest";
    static constexpr const char* TASK_COMPLETE_MINE = "complete_mine";
    static constexpr const char* TASK_REMOVE_DEBRIS = "remove_debris";
    static constexpr const char* TASK_GATHER_MATERIAL = "gather_material";
    static constexpr const char* TASK_HAVE_REGEN = "have_regen"; // states: set, not added
    static constexpr const char* TASK_HAVE_STORAGE = "have_storage";

    int id = 0, def_id = 0;
    std::string type;
    double progress = 0, maxProgress = 0;
    int tokens_reward = 0, created_at = 0, completed_at = 0; // seconds; completed above 0: claimed

    bool isFinished() const { return progress >= maxProgress; }
    bool isClaimed() const { return completed_at > 0; }
    void setProgress(double value) { progress = std::max(0.0, std::min(value, maxProgress)); }
    double getProgressAsFloat() const { return maxProgress > 0 ? progress / maxProgress : 0; } // 0 to 1
    void evaluateStaticProgress(const EnergyManagers& energy); // of states
    int getRemainingCooldownTime(int now, int cooldown) const { return completed_at + cooldown - now; } // seconds
    bool isOnCooldown(int now, int cooldown) const { return getRemainingCooldownTime(now, cooldown) > 0; }

    // To the place where it is done
    bool isTravelAllowed(Core* core) const;
    void travelToTask(Core* core) const;
};
