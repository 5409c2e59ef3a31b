#include "game/seasons/passes/PassManager.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/seasons/passes/StoryPassDataManager.h"

int PassManager::getFirstPassId() const { return _activePassList.empty() ? 0 : _activePassList[0]->getPassId(); }

PassInstance* PassManager::getPassById(int passId, bool includeFinished) const {
    if (!passId) passId = getFirstPassId();
    for (const Ref<PassInstance>& pass : _activePassList)
        if (pass->getPassId() == passId) return pass;
    for (const Ref<PassInstance>& pass : _finishedPassList)
        if (includeFinished && pass->getPassId() == passId) return pass;
    return nullptr;
}

std::vector<PassInstance*> PassManager::getAllInstances() const {
    std::vector<PassInstance*> all(_activePassList.begin(), _activePassList.end());
    all.insert(all.end(), _finishedPassList.begin(), _finishedPassList.end());
    return all;
}

void PassManager::addProgress(int amount, int passId) {
    if (PassInstance* pass = getPassById(passId, false)) pass->addProgress(amount);
}

void PassManager::claimReward(PassInstance& pass, int levelIndex, const PassMilestoneRewardDef& reward,
                              const std::string& placement) {
    const PassMilestoneDef& level = pass.getMilestones()[size_t(levelIndex)];
    DataManager* data = _core->getDataManager();
    if (pass.getType() == PassType::STORY)
        data->getStoryPassDataManager()->claimReward(
            pass.getPassId(), reward.rowId, reward.premium ? level.premium_def_id : level.free_def_id, 0, placement);
    else
        data->confirmEventpassReward(pass.getPassId(), levelIndex + 1, reward.premium, 0, !placement.empty(),
                                     placement);
}

int PassManager::getChestSeed(PassInstance& pass) const {
    uint32_t seed = uint32_t(Session::getUniqueRnd());
    seed += uint32_t(pass.getNumberOfClaimedPremiumRewards()) * 7919u;
    seed += uint32_t(Session::loginCount) * 104729u;
    seed += uint32_t(_core->getInventoryManager()->getLevel()) * 1299709u;
    seed += uint32_t(_core->getDataManager()->getLastMine()) * 15485863u;
    return int(seed);
}

void PassManager::dispose_protected() {
    _activePassList.clear();
    _finishedPassList.clear();
    GameManagerInstance::dispose_protected();
}
