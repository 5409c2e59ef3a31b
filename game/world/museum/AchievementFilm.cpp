#include "game/world/museum/AchievementFilm.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/money/ads/RewardFilm.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/world/museum/AchievementManager.h"

namespace {

constexpr const char* PLACEMENT = VideoRewardsConstants::PLACEMENT_ACHIEVEMENT;

/// Each level has an id of its own: one that was claimed without its film leaves it behind.
std::optional<VideoRewardGeneratedId> findId(Core& core, int achievement, int level) {
    VideoRewardsManager* videos = VideoRewardsManager::of(&core);
    std::string part = "_A" + std::to_string(achievement) + "_" + std::to_string(level) + "_";
    return videos ? videos->findGeneratedVideoRewardID(PLACEMENT, part) : std::nullopt;
}

} // namespace

/// The server is told of the level first: it pays for the film with the claim.
const VideoAdsDef* AchievementFilm::find(Core& core, int achievement, int level) {
    if (!RewardFilm::canWatch(core, PLACEMENT)) return nullptr;
    if (!findId(core, achievement, level)) core.getDataManager()->scheduleAchievementVideoReward(achievement, level);
    auto id = findId(core, achievement, level);
    return id ? &core.getLoadersManager()->getVideoRewardsLoader()->getVideoAdDef(id->def_id) : nullptr;
}

void AchievementFilm::watch(Core& core, int achievement, const Callback<bool>& ended) {
    int level = core.getAchievementManager()->getAchievement(achievement)->getLevel();
    auto id = findId(core, achievement, level);
    if (!id) return ended(false);
    auto pay = bind(&core, [&core, achievement, level, id] {
        const AchievementDef* waiting = core.getAchievementManager()->getAchievement(achievement);
        bool isClaimed = !waiting || waiting->isConfirmed() || waiting->getLevel() != level; // the film was late
        if (!isClaimed) core.getAchievementManager()->filmSeen(achievement, *id);
    });
    RewardFilm::watch(core, {.placement = PLACEMENT,
                             .trackingData = Dynamic::object({{"achievement_id", achievement}}),
                             .id = id,
                             .pay = pay,
                             .ended = ended,
                             .canRepeat = false});
}
