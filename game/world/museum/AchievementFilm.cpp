/*
 * Offers a film for one level of an achievement and pays what it adds on top of the level's own
 * reward. Offering and watching look up the same generated id by a text made of achievement and
 * level, so both speak of the same film. The extra amounts are worked out before the film starts,
 * but whether they are paid at once or left to the claim is decided when the payment runs.
 */
#include "game/world/museum/AchievementFilm.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/money/ads/RewardFilm.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/world/museum/AchievementManager.h"

namespace {

constexpr const char* PLACEMENT = VideoRewardsConstants::PLACEMENT_ACHIEVEMENT;

/// Each level has an id of its own: one that was claimed without its film leaves it behind.
std::optional<VideoRewardGeneratedId> findId(Core& core, int achievement, int level) {
    VideoRewardsManager* videos = VideoRewardsManager::of(&core);
    // The closing underscore ends the level number: level 2 of achievement 7 gives "_A7_2_", which
    // doesn't occur in "_A7_21_".
    std::string part = "_A" + std::to_string(achievement) + "_" + std::to_string(level) + "_";
    return videos ? videos->findGeneratedVideoRewardID(PLACEMENT, part) : std::nullopt;
}

const VideoAdsDef& getOffer(Core& core, const VideoRewardGeneratedId& id) {
    return core.getLoadersManager()->getVideoRewardsLoader()->getVideoAdDef(id.def_id);
}

} // namespace

/// The server is told of the level first, so that it can pay for the film.
const VideoAdsDef* AchievementFilm::find(Core& core, int achievement, int level) {
    if (core.getAchievementManager()->getFilm(achievement) || !RewardFilm::canWatch(core, PLACEMENT)) return nullptr;
    // An id that is there already is used again; only without one is a new one asked for, and then
    // looked up once more.
    if (!findId(core, achievement, level)) core.getDataManager()->scheduleAchievementVideoReward(achievement, level);
    auto id = findId(core, achievement, level);
    return id ? &getOffer(core, *id) : nullptr;
}

void AchievementFilm::watch(Core& core, int achievement, const std::vector<ItemDef>& rewards, const Callback<>& seen,
                            const Callback<>& ended) {
    int level = core.getAchievementManager()->getAchievement(achievement)->getLevel();
    auto id = findId(core, achievement, level);
    if (!id) return ended();
    std::vector<ItemDef> more = getOffer(core, *id).getAllowedRewards(rewards);
    // Only the surplus is kept, because the level pays its own part: 10 that the film turns into
    // 30 leave 20 here.
    for (ItemDef& reward : more) reward.amount = getOffer(core, *id).multiply(reward).amount - reward.amount;
    auto pay = bind([achievement, level, id, more](Core& session) {
        AchievementManager& achievements = *session.getAchievementManager();
        const AchievementDef* waiting = achievements.getAchievement(achievement);
        // While the level still waits, the film is only noted for its claim. If it was claimed in
        // the meantime, the surplus is paid here instead, so it comes by one way and not by both.
        if (waiting && !waiting->isConfirmed() && waiting->getLevel() == level)
            return achievements.filmSeen(achievement, *id);
        session.getDataManager()->processVideoReward(*id);
        session.getInventoryManager()->collectReward("AchievementFilm.watch", more);
        RewardDrop::showAll(session, more);
    });
    RewardFilm::watch(core, {.placement = PLACEMENT,
                             .trackingData = Dynamic::object({{"achievement_id", achievement}}),
                             .id = id,
                             .pay = pay,
                             .seen = seen,
                             .ended = ended,
                             .canRepeat = false});
}
