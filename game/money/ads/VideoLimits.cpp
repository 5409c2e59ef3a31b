#include "game/money/ads/VideoLimits.h"
#include "base/Numbers.h"
#include "client/ReflectUtil.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include <algorithm>

void VideoLimits::init(VideoAdsLoaderCSV* table, DataManager* dataManager) {
    _table = table;
    _dataManager = dataManager;
}

VideoLimits::Seen VideoLimits::get(const std::string& placement) const {
    auto found = _seen.find(placement);
    return found != _seen.end() ? found->second : Seen();
}

void VideoLimits::read(const Dynamic& item) {
    if (!item.isObject()) return;
    auto number = [&](const char* name) {
        const Dynamic& value = item.has(name) ? item[name] : item[std::string("video_ad_") + name];
        return ReflectUtil::stringToIntDef(value.toText(), 0);
    };
    std::string placement = item["type"].toText();
    if (placement.empty()) placement = item["video_ad_type"].toText();
    if (!placement.empty()) {
        int stack = number("stack_counter");
        // Films count here at once: an answer may be from before the latest one, or before he opened the chest.
        if (_seen.contains(placement)) stack = getStackCounter(placement);
        _seen[placement] = {.count = number("counter"), .watchedAt = number("watched_at"), .stackCounter = stack};
    }
    onChanged.dispatch();
}

void VideoLimits::add(const std::string& placement) {
    int count = getCount(placement);
    Seen& seen = _seen[placement];
    seen.count = count + 1;
    if (!count) seen.watchedAt = ServerTime::now();
    ++seen.stackCounter;
    onChanged.dispatch();
    onStackCounterChanged.dispatch();
}

int VideoLimits::getCount(const std::string& placement) const {
    return getSecondsToReset(placement) < 1 ? 0 : get(placement).count;
}

bool VideoLimits::isReached(const std::string& placement) const {
    const VideoAdsDef* def = _table ? _table->getRunningVideoAdDefByType(placement) : nullptr;
    int count = getCount(placement);
    return def && def->dailyLimit >= 1 && count && count >= def->dailyLimit;
}

/// So many seconds after its first film, or at the server's next midnight, also for who has played since yesterday.
int VideoLimits::getSecondsToReset(const std::string& placement) const {
    constexpr int DAY = 86400;
    double time = ServerTime::getTimestamp();
    int since = get(placement).watchedAt;
    const VideoAdsDef* def = _table ? _table->getVideoAdDefByType(placement) : nullptr;
    if (def && def->dailyLimitCooldownSeconds > 0)
        return roundHalfUp(std::max(0.0, since + def->dailyLimitCooldownSeconds - time));
    double midnight = _dataManager ? _dataManager->getServerNextMidnight() : 0;
    return since <= midnight - DAY ? 0 : roundHalfUp(midnight - time);
}

int VideoLimits::getCooldown(const std::string& placement) const {
    const VideoAdsDef* def = _table ? _table->getRunningVideoAdDefByType(placement) : nullptr;
    if (!def) return -1;
    if (def->cooldownSeconds <= 0) return 0;
    return std::max(0, def->cooldownSeconds - roundHalfUp(ServerTime::getTimestamp() - get(placement).watchedAt));
}

int VideoLimits::getStackCounter(const std::string& placement) const { return get(placement).stackCounter; }

void VideoLimits::addToStackCounter(const std::string& placement, int change) {
    _seen[placement].stackCounter += change;
    onStackCounterChanged.dispatch();
}

int VideoLimits::getBonuses(const std::string& placement) const {
    const VideoAdsDef* def = _table ? _table->getVideoAdDefByType(placement) : nullptr;
    int counter = getStackCounter(placement);
    return def && def->rewardAfterXCount > 0 && counter > 0 ? counter / def->rewardAfterXCount : 0;
}
