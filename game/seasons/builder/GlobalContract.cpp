#include "game/seasons/builder/GlobalContract.h"
#include "game/backend/ServerTime.h"
#include "game/backend/records/ItemType.h"
#include "game/player/inventory/InventoryManager.h"
#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>

static constexpr int PLACES = 3;

void GlobalContractRegionStats::setProgress(int value) {
    progress = value;
    int needed = 0;
    for (const GlobalContractLevelDef& milestone : definition->levels)
        if ((needed += milestone.amount) <= progress) level = milestone.level_id;
    globalProgress = definition->getGlobalProgress(progress);
}

double GlobalContractRegionStats::getGlobalProgressPercentRounded() const {
    return std::floor(globalProgress * 1000) / 10;
}

GlobalContract::GlobalContract(int defId, int regionId, int eventId, int eventFinished, GlobalContractRegions regions)
    : def_id(defId), region_id(regionId), event_id(eventId), _regions(std::move(regions)),
      _event_finished(eventFinished) {
    for (const GlobalContractRegionDef& region : *_regions) _region_contract_stats.push_back({.definition = &region});
}

GlobalContractRegionStats& GlobalContract::getPlayersRegionContractStats() {
    return *std::find_if(_region_contract_stats.begin(), _region_contract_stats.end(),
                         [this](const auto& region) { return region.definition->region_id == region_id; });
}

const std::vector<GlobalContractRegionStats>& GlobalContract::getAllRegionContractStats() {
    if (std::exchange(_regionStatsDirty, false)) handleRegionStatsDirty();
    return _region_contract_stats;
}

void GlobalContract::setRegionProgress(int regionId, int progress, int completedAt) {
    for (GlobalContractRegionStats& region : _region_contract_stats) {
        if (region.definition->region_id != regionId) continue;
        region.setProgress(progress);
        region.completed_at = completedAt;
        _regionStatsDirty = true;
    }
}

/// Whoever was finished first is first. Of the others, those who are as far share a place.
void GlobalContract::handleRegionStatsDirty() {
    auto key = [](const GlobalContractRegionStats& region) {
        return std::tuple(-region.getGlobalProgressPercentRounded(),
                          region.completed_at > 0 ? region.completed_at : std::numeric_limits<int>::max(), region.rank);
    };
    std::stable_sort(_region_contract_stats.begin(), _region_contract_stats.end(),
                     [&](const auto& a, const auto& b) { return key(a) < key(b); });
    int placed = 0, place = 0;
    double previous = -1;
    for (GlobalContractRegionStats& region : _region_contract_stats) {
        double percent = region.getGlobalProgressPercentRounded();
        region.rank = 0;
        if (region.completed_at > 0) {
            if (placed < PLACES) region.rank = ++placed;
        } else if (percent > 0 && (placed < PLACES || percent == previous)) {
            if (percent != previous) place = placed + 1;
            if (place <= PLACES) region.rank = place;
            ++placed;
            previous = percent;
        }
    }
}

int GlobalContract::getStoryRemainingTime() const { return _event_finished - ServerTime::now(); }

bool GlobalContract::canExchangeResources(const InventoryManager& inventory) {
    const GlobalContractRegionDef& mine = *getPlayersRegionContractStats().definition;
    return mine.change_stack > 0 && inventory.hasItem(ItemType::MATERIAL, mine.material_id, mine.change_stack);
}

void GlobalContract::setMyDonatePercentInTop(int value) {
    _myDonatePercentInTop = value;
    onMyDonatePercentInTop.dispatch();
}
