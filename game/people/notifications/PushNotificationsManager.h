#pragma once
#include "game/managers/GameManagerInstance.h"
#include <string>
#include <vector>

class Core;
class StoryDef;
struct PushNotificationStruct;

/// Reminders for a player who is away: his soup is ready, his energy full, an event about to end. Each time he leaves,
/// the device gets them anew, as things stand then.
class PushNotificationsManager : public GameManagerInstance {
public:
    static inline bool PACK_FINISH_ENABLED = false; // the player's group hears of packs that end
    static constexpr const char *INACTIVITY = "inactivity", *LONGER_INACTIVITY = "longer_inactivity",
                                *LONGEST_INACTIVITY = "longest_inactivity", *FOREVER_INACTIVITY = "forever_inactivity",
                                *DAILY_REWARD = "daily_reward", *BEGINNER_DAILY_REWARD = "beginner_daily_reward",
                                *LUCKY_CARDS_COOLDOWN = "lucky_cards_cooldown",
                                *LUCKY_CARDS_NOT_CLAIMED = "lucky_cards_not_claimed",
                                *CARAVAN_FINISHED = "caravan_finished", *KITCHEN_FINISHED = "kitchen_finished",
                                *METALURG_FINISHED = "metalurg_finished", *EVENT_FINISH12 = "event_finish12",
                                *EVENT_FINISH24 = "event_finish24", *FULL_ENERGY = "full_energy",
                                *TUTORIAL_NOT_FINISHED = "tutorial_not_finished", *PACK_FINISH = "pack_finish";

    void init(Core* core);
    void scheduleAll();

    /// Arrivals that don't come within `spread` seconds after another one; with a spread below 1 all, as they are.
    static std::vector<int> removeSpamArrivals(std::vector<int> arrivals, int spread);

private:
    void scheduleDailyRewards();
    void scheduleInactivityTime();
    void scheduleProduction(const char* type, const std::string& production);
    void scheduleTutorial();
    void scheduleLuckyCards();
    void scheduleEventFinish();
    void scheduleEventFinish(const char* type, const StoryDef& event);
    void schedulePackFinish();
    void scheduleFullEnergy();
    void scheduleAfterLeaving(const char* type);
    void schedule(const PushNotificationStruct& def, double time, int variant = 0);

    WeakRef<Core> _core;
};
