#pragma once
#include "client/signals/EventSignal.h"
#include "game/managers/GameManagerInstance.h"
#include "game/people/notifications/DailyReminder.h"
#include <map>
#include <string>
#include <vector>

class Core;
class DailyRewardsLoaderCSV;

/// One present a day: first a short row for beginners, then a calendar that starts again at its end. A day that the player
/// misses isn't lost, it waits.
class DailyRewardsManager : public GameManagerInstance, public DailyReminder {
public:
    static constexpr const char *GROUP_BEGINNER = "beginner", *GROUP_PART_1 = "part_1", *GROUP_PART_2 = "part_2";
    static constexpr int BEGINNER_DELAY = 22 * 3600; // seconds; the others come at midnight

    void readProfile(const Dynamic& profile) override;
    void init(DailyRewardsLoaderCSV* loader);
    void checkAndActivateDailyReward(Core& core); // once certain quests are finished
    void activate();
    bool isActivated() const { return _is_active; }
    void update() override;
    void confirm(); // the ready one was taken

    int getCurrentRewardId() const { return _current_reward_id; } // that waits; 0: none
    int getLastConfirmedRewardId() const { return _last_confirmed_reward_id; }
    // the server's seconds
    double getNextRewardTimestamp() const { return _next_reward_timestamp - _time_zone; }
    // by the player's clock
    double getNextRewardTimestampUTC() const { return _next_reward_timestamp; }
    Next getNextReminder() const override;
    int getNextReward(int id) const;
    std::vector<int> getRewardsByGroup(int id) const; // all days of its calendar, in their order
    bool isLastInGroup(int id) const;
    event::Signal0& onRewardReady() { return _onRewardReady; }
    event::Signal2<int, double>& onRewardNext() { return _onRewardNext; }

private:
    void initNextReward();
    void setRewardReady(int id);
    int edge(const std::map<std::string, int>& values, const std::string& group) const;
    std::map<std::string, int> _min_values, _max_values; // first and last day of each calendar
    int _last_confirmed_order_id = 0; // in the order of all presents
    int _last_confirmed_reward_id = 0, _time_zone = 0, _current_reward_id = 0, _next_reward_id = 0;
    double _time_confirmed = 0, _next_reward_timestamp = 0;
    bool _is_active = false;
    WeakRef<DailyRewardsLoaderCSV> _loader;
    event::Signal0 _onRewardReady;
    event::Signal2<int, double> _onRewardNext;
};
