#include "game/seasons/passes/PassBoons.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/VideoAdsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/seasons/passes/PassInstance.h"

const char* getPassVideoPlacement(const PassInstance& pass) {
    return pass.getType() == PassType::STORY   ? VideoRewardsConstants::PLACEMENT_STORY_PASS
           : pass.getType() == PassType::TOWER ? VideoRewardsConstants::PLACEMENT_TOWER_PASS
                                               : VideoRewardsConstants::PLACEMENT_EVENT_PASS;
}

std::vector<PassBoon> getPassBoons(PassInstance& pass, LoadersManager& loaders) {
    auto text = [](const char* key) { return LocalizationManager::trans(key); };
    std::vector<PassBoon> boons;
    // What others double with a film is doubled for him at once.
    if (loaders.getVideoRewardsLoader()->getVideoAdDefByType(getPassVideoPlacement(pass)))
        boons.push_back({text("GUI3487"), text("GUI3183")});
    if (pass.hasSpeedBonus())
        boons.push_back(pass.isPremium() ? PassBoon{text("GUI3195"), text("GUI3196")}
                                         : PassBoon{text("GUI3182"), text("GUI3183")});
    if (const PassMilestoneDef* chest = pass.getRecurrentLevel())
        boons.push_back(
            {text("GUI3794"), LocalizationManager::trans("GUI3795", {std::to_string(chest->progress_requirement)})});
    return boons;
}
