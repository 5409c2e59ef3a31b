#include "game/seasons/daily/DailyRewardsManager.h"
#include "client/SystemUtil.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/DailyRewardsLoaderCSV.h"
#include "game/story/quests/QuestManager.h"
#include <algorithm>
#include <cmath>

void DailyRewardsManager::readProfile(const Dynamic& profile) {
    _last_confirmed_order_id = readInt(profile["dr_id"]);
    _time_confirmed = profile["dr_time"].toDouble();
    _time_zone = readInt(profile["dr_tz_offset"]); // seconds
}

void DailyRewardsManager::init(DailyRewardsLoaderCSV* loader) {
    _loader = loader;
    _last_confirmed_reward_id = loader->getDefIdByOrderId(_last_confirmed_order_id);
    _is_active = false;
    _min_values.clear();
    _max_values.clear();
    for (int id : loader->getKeys()) {
        std::string group = loader->getGroup(id);
        int &first = _min_values.try_emplace(group, id).first->second,
            &last = _max_values.try_emplace(group, id).first->second;
        if (loader->getOrderId(id) < loader->getOrderId(first)) first = id;
        if (loader->getOrderId(id) > loader->getOrderId(last)) last = id;
    }
}

void DailyRewardsManager::checkAndActivateDailyReward(Core& core) {
    if (_is_active || SystemUtil::instance().isFakeLoginUsed() ||
        readInt(core.getDataManager()->getMainXmlValue("play_bonus_active")))
        return;
    std::string quests = core.getLoadersManager()->getConfigsLoader()->getDrReqQuest();
    std::vector<int> ids = readIntList(quests);
    if (quests.empty() ||
        std::any_of(ids.begin(), ids.end(), [&](int id) { return core.getQuestManager()->isQuestFinished(id); }))
        activate();
}

void DailyRewardsManager::activate() {
    if (std::exchange(_is_active, true)) return;
    initNextReward();
}

int DailyRewardsManager::edge(const std::map<std::string, int>& values, const std::string& group) const {
    auto found = values.find(group);
    return found != values.end() ? found->second : 0;
}

bool DailyRewardsManager::isLastInGroup(int id) const {
    return std::any_of(_max_values.begin(), _max_values.end(), [id](const auto& last) { return last.second == id; });
}

/// After the last present for beginners the calendar begins at once.
void DailyRewardsManager::initNextReward() {
    constexpr double DAY = 86400;
    _next_reward_id = 0;
    _next_reward_timestamp = 0;
    if (!_is_active || _current_reward_id || !_loader) return;
    int first = edge(_min_values, GROUP_BEGINNER), calendar = edge(_min_values, GROUP_PART_1);
    if (!_last_confirmed_reward_id) return first ? setRewardReady(first) : void();
    if (_last_confirmed_reward_id == edge(_max_values, GROUP_BEGINNER))
        return calendar ? setRewardReady(calendar) : void();
    _next_reward_id = getNextReward(_last_confirmed_reward_id);
    bool isBeginner = _loader->getGroup(_last_confirmed_reward_id) == GROUP_BEGINNER;
    _next_reward_timestamp = isBeginner ? _time_confirmed + BEGINNER_DELAY + _time_zone
                                        : (std::trunc((_time_confirmed + _time_zone) / DAY) + 1) * DAY;
    if (_next_reward_id) _onRewardNext.dispatch(_next_reward_id, _next_reward_timestamp);
}

void DailyRewardsManager::setRewardReady(int id) {
    _current_reward_id = id;
    _next_reward_id = 0;
    _next_reward_timestamp = 0;
    _onRewardReady.dispatch();
}

int DailyRewardsManager::getNextReward(int id) const {
    if (!id || !_loader) return 0;
    if (id == edge(_max_values, GROUP_BEGINNER)) return edge(_min_values, GROUP_PART_1);
    if (id == edge(_max_values, GROUP_PART_1) || id == edge(_max_values, GROUP_PART_2))
        return edge(_min_values, GROUP_PART_2);
    std::vector<int> days = getRewardsByGroup(id);
    auto here = std::find(days.begin(), days.end(), id);
    return here != days.end() && here + 1 != days.end() ? here[1] : 0;
}

std::vector<int> DailyRewardsManager::getRewardsByGroup(int id) const {
    std::vector<int> days;
    if (!id || !_loader) return days;
    for (int day : _loader->getKeys())
        if (_loader->getGroup(day) == _loader->getGroup(id)) days.push_back(day);
    std::sort(days.begin(), days.end(),
              [this](int a, int b) { return _loader->getOrderId(a) < _loader->getOrderId(b); });
    return days;
}

void DailyRewardsManager::update() {
    if (_is_active && !_current_reward_id && _next_reward_id &&
        _next_reward_timestamp < ServerTime::getTimestamp() + _time_zone)
        setRewardReady(_next_reward_id);
}

void DailyRewardsManager::confirm() {
    _last_confirmed_reward_id = std::exchange(_current_reward_id, 0);
    _time_confirmed = ServerTime::getTimestamp();
    initNextReward();
}

DailyReminder::Next DailyRewardsManager::getNextReminder() const {
    if (!isActivated()) return {};
    int reward = _current_reward_id ? _current_reward_id : _last_confirmed_reward_id;
    double time = _current_reward_id ? ServerTime::getTimestamp() : getNextRewardTimestamp(); // one waits for him now
    return {time, !reward || _loader->getGroup(reward) == GROUP_BEGINNER};
}
