#include "game/people/notifications/PushNotificationsManager.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/PushNotificationsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/records/ProductionItemDef.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/money/payments/IPackManager.h"
#include "game/people/notifications/DailyReminder.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/production/ProductionManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include "game/story/tutorial/TutorialManager.h"
#include "host/services/ILocalNotifications.h"
#include "host/services/IPushNotificationExtension.h"
#include "host/services/StaticNativeExtension.h"
#include <algorithm>
#include <cmath>

static constexpr int DAY = 86400, SOONEST = 30; // seconds

static IPushNotificationExtension* device() { return StaticNativeExtension::instance().pushNotificationExtension(); }

void PushNotificationsManager::init(Core* core) { _core = core; }

void PushNotificationsManager::scheduleAll() {
    if (!device()->isInitialized()) return;
    device()->cancelAllScheduledNotifications();
    scheduleDailyRewards();
    scheduleInactivityTime();
    scheduleProduction(KITCHEN_FINISHED, ProductionType::TYPE_KITCHEN);
    scheduleProduction(CARAVAN_FINISHED, ProductionType::TYPE_CARAVAN);
    scheduleProduction(METALURG_FINISHED, ProductionType::TYPE_METALURG);
    scheduleTutorial();
    scheduleLuckyCards();
    scheduleEventFinish();
    schedulePackFinish();
    scheduleFullEnergy();
}

/// The server knows a notification by its number: the row of the table, and which one of it.
void PushNotificationsManager::schedule(const PushNotificationStruct& def, double time, int variant) {
    int id = wrapAdd(wrapMultiply(def.def_id, 10000), variant);
    bool isEvent = def.type == EVENT_FINISH12 || def.type == EVENT_FINISH24;
    device()->scheduleNotification({.id = isEvent ? wrapMultiply(id, 10000) : id,
                                    .delay = std::max(SOONEST, roundHalfUp(time - ServerTime::getTimestamp())),
                                    .interval = def.repeat_interval,
                                    .title = def.title,
                                    .text = def.text,
                                    .data = def.data});
}

static std::optional<PushNotificationStruct> find(const Core* core, const std::string& type) {
    return core->getLoadersManager()->getPushNotificationsLoader()->getDataStructWithType(type);
}

void PushNotificationsManager::scheduleAfterLeaving(const char* type) {
    if (auto def = find(_core, type)) schedule(*def, ServerTime::getTimestamp() + def->time_from_last_action);
}

// What there is to tell

void PushNotificationsManager::scheduleDailyRewards() {
    auto [time, isBeginner] = DailyReminder::ask(&DailyReminder::getNextReminder);
    auto def = find(_core, isBeginner ? BEGINNER_DAILY_REWARD : DAILY_REWARD);
    if (!def || !time) return;
    if (time < ServerTime::getTimestamp()) time += std::ceil((ServerTime::getTimestamp() - time) / DAY) * DAY;
    schedule(*def, std::max(time, ServerTime::getTimestamp() + def->time_from_last_action));
}

void PushNotificationsManager::scheduleInactivityTime() {
    for (const char* type : {INACTIVITY, LONGER_INACTIVITY, LONGEST_INACTIVITY, FOREVER_INACTIVITY})
        scheduleAfterLeaving(type);
}

void PushNotificationsManager::scheduleProduction(const char* type, const std::string& production) {
    auto def = find(_core, type);
    if (!def) return;
    std::vector<int> arrivals;
    for (const Ref<ProductionSlot>& slot : _core->getGameManagers()->getProductionManager()->getSlots(production))
        if (slot->getState() == ProductionState::STATE_DELIVERING) arrivals.push_back(roundHalfUp(slot->getArrival()));
    int variant = 0;
    for (int arrival : removeSpamArrivals(arrivals, def->min_time_spread)) schedule(*def, arrival, ++variant);
}

std::vector<int> PushNotificationsManager::removeSpamArrivals(std::vector<int> arrivals, int spread) {
    if (spread < 1) return arrivals;
    std::sort(arrivals.begin(), arrivals.end());
    std::vector<int> kept;
    for (int arrival : arrivals)
        if (kept.empty() || arrival > kept.back() + spread) kept.push_back(arrival);
    return kept;
}

void PushNotificationsManager::scheduleTutorial() {
    if (!_core->isTutorialFinished()) scheduleAfterLeaving(TUTORIAL_NOT_FINISHED);
}

void PushNotificationsManager::scheduleLuckyCards() {
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    bool areFilmsOff = _core->getLoadersManager()->getConfigMobileLoader()->getVideoReward() == 0; // there are no cards
    if (!videos || areFilmsOff || !videos->isVideoAvailable() ||
        _core->getTutorialManager()->isActiveTutorialCampSkinActive())
        return;
    if (!videos->getCurrentVideoLimitForPlacement(VideoRewardsConstants::PLACEMENT_LUCKY_CARDS))
        return scheduleAfterLeaving(LUCKY_CARDS_NOT_CLAIMED);
    int wait = videos->getRemainingTimeToDailyReset(VideoRewardsConstants::PLACEMENT_LUCKY_CARDS);
    if (auto def = find(_core, LUCKY_CARDS_COOLDOWN); def && wait > 0)
        schedule(*def, ServerTime::getTimestamp() + wait);
}

/// Who has begun an event and not finished it hears of its end.
void PushNotificationsManager::scheduleEventFinish() {
    const DataManager& data = *_core->getDataManager();
    StoriesLoaderCSV& table = *_core->getLoadersManager()->getStoriesLoader();
    for (const StoryDef* event : _core->getStoriesManager()->getActiveEvents()) {
        const std::vector<int>& quests = table.getEndQuests(event->getId());
        bool isOpen =
            std::any_of(quests.begin(), quests.end(), [&](int quest) { return !data.isQuestFinished(quest); });
        if (!isOpen || !event->isRunning(ServerTime::now()) ||
            !data.isQuestFinished(table.getStartQuest(event->getId())))
            continue;
        scheduleEventFinish(EVENT_FINISH12, *event);
        scheduleEventFinish(EVENT_FINISH24, *event);
    }
}

void PushNotificationsManager::scheduleEventFinish(const char* type, const StoryDef& event) {
    if (auto def = find(_core, type);
        def && ServerTime::getTimestamp() < event.getFinished() - def->time_before_occurrence)
        schedule(*def, event.getFinished() - def->time_before_occurrence, event.getId());
}

void PushNotificationsManager::schedulePackFinish() {
    auto def = find(_core, PACK_FINISH);
    if (!PACK_FINISH_ENABLED || !def || !_core->getPackManager()) return;
    std::vector<std::string> ids = split(def->pack_id, ",");
    for (const PackDef& pack : _core->getPackManager()->getActivePacks()) {
        int time = pack.getExpireAt() - def->time_before_occurrence;
        bool isListed = std::any_of(ids.begin(), ids.end(),
                                    [&](const std::string& id) { return trim(id) == formatNumber(pack.id); });
        if (isListed && ServerTime::getTimestamp() < time) schedule(*def, time, pack.id);
    }
}

void PushNotificationsManager::scheduleFullEnergy() {
    const EnergyManagers& energy = *_core->getEnergyManager();
    int time = energy.getEnergyFinishTime(EnergyManagers::STAMINA);
    if (auto def = find(_core, FULL_ENERGY);
        def && energy.getEnergyRegen(EnergyManagers::STAMINA) >= 1 && ServerTime::getTimestamp() < time)
        schedule(*def, time);
}
