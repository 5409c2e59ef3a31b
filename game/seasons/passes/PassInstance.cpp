#include "game/seasons/passes/PassInstance.h"
#include "base/Text.h"
#include "client/storage/PersistentStorageService.h"
#include "game/Core.h"
#include "game/backend/JsonValues.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/inventory/InventoryManager.h"
#include <algorithm>

std::string PassMilestoneRewardDef::getName(LoadersManager& loaders) const {
    std::string name = LocalizationManager::trans(loaders.getObjectNameLoc2(object_id, type));
    return type == ItemType::BUILDING ? toUpperCase(name) : name;
}

PassInstance::PassInstance(Core* core, int passId, int endAt, GCallback1<int>& progressChanged,
                           GCallback1<int>& premiumBought)
    : _core(core), _onProgressChanged(progressChanged), _onPremiumBought(premiumBought), _passId(passId),
      _endAt(endAt) {}

void PassInstance::setData(std::vector<PassMilestoneDef> milestones, bool speedBonus) {
    _milestones = std::move(milestones);
    _speedBonus = speedBonus;
    _totalProgressRequired = _maxLevel = 0;
    for (const PassMilestoneDef& level : _milestones) {
        if (level.recurrent) continue;
        _totalProgressRequired += level.progress_requirement;
        _maxLevel = std::max(_maxLevel, level.order_id);
    }
    readMultiplied();
}

void PassInstance::setProgressAndPremium(int progress, bool premium) {
    _progress = progress;
    _premium = premium;
    calculateCurrentLevel();
}

// Progress

void PassInstance::calculateCurrentLevel() {
    int remaining = _progress, count = 1;
    for (const PassMilestoneDef& level : _milestones) {
        if (level.recurrent) continue;
        remaining -= level.progress_requirement;
        if (remaining >= 0) ++count;
    }
    _maxLevelReached = count > _maxLevel;
    _level = std::min(count, _maxLevel);
}

int PassInstance::getCurrentLevelXp() const {
    int progress = _progress;
    for (int i = 0; i + 1 < _level; ++i) progress -= _milestones[size_t(i)].progress_requirement;
    return progress;
}

int PassInstance::getCurrentLevelMaxXp() const {
    return _level >= 1 && size_t(_level) <= _milestones.size() ? _milestones[size_t(_level) - 1].progress_requirement
                                                               : 0;
}

PassInstance::Way PassInstance::getWayToReward() const {
    int max = getCurrentLevelMaxXp();
    if (!_maxLevelReached) return {getCurrentLevelXp(), max};
    auto chest = std::ranges::find_if(_milestones, &PassMilestoneDef::recurrent);
    if (chest == _milestones.end() || chest->progress_requirement <= 0) return {max, max};
    return {(_progress - _totalProgressRequired) % chest->progress_requirement, chest->progress_requirement};
}

double PassInstance::getRewardProgress() const {
    Way way = getWayToReward();
    return way.needed > 0 ? double(way.done) / way.needed : 0;
}

void PassInstance::addProgress(int value) {
    int levels = getAchievedLevel(), chests = getNumberOfUnclaimedChests();
    _progress += value;
    calculateCurrentLevel();
    for (int level = levels + 1; level <= getAchievedLevel(); ++level) sendLevel(level);
    for (int i = chests; i < getNumberOfUnclaimedChests(); ++i) sendChestAvailable();
    _onProgressChanged.dispatch(_passId);
}

// Rewards

PassMilestoneDef* PassInstance::getRecurrentLevel() {
    PassMilestoneDef* found = nullptr;
    for (PassMilestoneDef& level : _milestones)
        if (level.recurrent) found = &level;
    return found;
}

int PassInstance::getNumberOfUnclaimedChests() {
    PassMilestoneDef* chest = getRecurrentLevel();
    if (!chest || chest->progress_requirement <= 0 || chest->rewards.empty() || _progress < _totalProgressRequired)
        return 0;
    return (_progress - _totalProgressRequired) / chest->progress_requirement - chest->rewards[0].claimed;
}

int PassInstance::getNumberOfUnclaimedRewards() {
    int region = getStartedRegion(), count = 0;
    for (size_t i = 0; i < _milestones.size(); ++i) {
        const PassMilestoneDef& level = _milestones[i];
        if (level.recurrent) count += _maxLevelReached && _premium ? getNumberOfUnclaimedChests() : 0;
        else if (milestoneReached(int(i)))
            count += int(std::ranges::count_if(level.rewards, [&](const auto& reward) {
                return !reward.claimed && reward.isForRegion(region) && (!reward.premium || _premium);
            }));
    }
    return count;
}

int PassInstance::getNumberOfClaimedPremiumRewards() {
    int count = 0;
    for (const PassMilestoneDef& level : _milestones)
        for (const PassMilestoneRewardDef& reward : level.rewards)
            if (reward.premium && reward.isForRegion(getStartedRegion())) count += reward.claimed;
    return count;
}

/// The same pass comes again at another time.
std::string PassInstance::getMultipliedKey() const {
    return "pass_multiplied_" + std::to_string(int(getType())) + "_" + std::to_string(_passId) + "_" +
           std::to_string(_endAt);
}

void PassInstance::setFinalAmount(int levelIndex, int rewardIndex, int amount) {
    _milestones[size_t(levelIndex)].rewards[size_t(rewardIndex)].doubledAmount = amount;
    PersistentStorageService& settings = PersistentStorageService::instance();
    std::string known = settings.getString(getMultipliedKey(), "");
    settings.setString(getMultipliedKey(), known + std::to_string(levelIndex + 1) + "," +
                                               std::to_string(rewardIndex + 1) + "," + std::to_string(amount) + ",");
}

void PassInstance::readMultiplied() {
    std::vector<int> known =
        readIntList(Dynamic(PersistentStorageService::instance().getString(getMultipliedKey(), "")));
    for (size_t i = 0; i + 2 < known.size(); i += 3) {
        size_t level = size_t(known[i]) - 1, index = size_t(known[i + 1]) - 1;
        if (level >= _milestones.size() || index >= _milestones[level].rewards.size()) continue;
        PassMilestoneRewardDef& reward = _milestones[level].rewards[index];
        if (reward.claimed) reward.doubledAmount = known[i + 2];
    }
}

void PassInstance::claimRecurrentReward(const ItemDef& randomReward, int clientSeed) {
    PassMilestoneDef* chest = getRecurrentLevel();
    if (!_maxLevelReached || !_premium || !chest || chest->rewards.empty()) return;
    ObjectDiffTrackingData diff{randomReward.type, randomReward.object_id, randomReward.amount,
                                getCurrentObjectAmount(randomReward), 0};
    ++chest->rewards[0].claimed;
    _core->getInventoryManager()->addReward("PassInstance.claimRecurrentReward", randomReward.type,
                                            randomReward.object_id, randomReward.amount);
    confirmPassRewardOnBackend(clientSeed);
    diff.after = getCurrentObjectAmount(randomReward);
    sendChestOpened(diff);
}

double PassInstance::getCurrentObjectAmount(const ItemDef& reward) const {
    if (reward.type == ItemType::SYSTEM && reward.object_id == ItemId::SYSTEM_XP)
        return _core->getInventoryManager()->getCurrentXp();
    if (reward.type == ItemType::SYSTEM && reward.object_id == ItemId::SYSTEM_STAMINA)
        return _core->getEnergyManager()->getCurrentEnergy(EnergyManagers::STAMINA);
    if (reward.type == ItemType::ENERGY) return _core->getEnergyManager()->getCurrentEnergy(reward.object_id);
    return _core->getInventoryManager()->getItemAmount(reward.type, reward.object_id);
}

// The premium track

void PassInstance::enablePremium() {
    _premium = true;
    _onPremiumBought.dispatch(_passId);
}

void PassInstance::addPremiumSpeedPotion() {
    if (_speedBonus) _core->getInventoryManager()->addSpeedup(getRemainingTime());
}
