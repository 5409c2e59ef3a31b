/*
 * Finds calendar days by their order and works out what they pay. A day's row lists segmentation
 * rows; the first one for the requested region is taken, and its amount formula is evaluated for
 * the level.
 */
#include "game/backend/loaders/csv_loaders/DailyRewardsLoaderCSV.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "game/backend/Figures.h"

static const Register<DailyRewardsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("DailyRewardsLoaderCSV");

DailyRewardsLoaderCSV::DailyRewardsLoaderCSV() : _segmentationsLoader(make<DailyRewardsSegmentationLoaderCSV>()) {
    addSubmodule(_segmentationsLoader.get(), "daily_rewards_segmentation");
}

int DailyRewardsLoaderCSV::getDefIdByOrderId(int orderId) {
    for (int id : getKeys())
        if (getOrderId(id) == orderId) return id;
    return 0;
}

std::optional<ItemDef> DailyRewardsLoaderCSV::getReward(int id, int level, int region) {
    for (int present : getValueVectorInt(id, _index_segmentation)) {
        // Region 0 matches nothing here, not even a row whose own region is 0, so it ends in the
        // warning below.
        if (region == 0 || _segmentationsLoader->getRegionId(present) != region) continue;
        // The level is put into the text before the formula is evaluated: "10*[level]" at level 5
        // becomes "10*5" and gives 50. Any fraction is cut off afterwards.
        double amount =
            evaluateFormula(replaceAll(_segmentationsLoader->getAmount(present), "[level]", std::to_string(level)));
        return ItemDef{_segmentationsLoader->getObjectId(present), _segmentationsLoader->getType(present),
                       truncToInt(amount)};
    }
    MurroError::warning("Daily reward is null", "def_id: " + std::to_string(id) + ", level: " + std::to_string(level) +
                                                    ", region: " + std::to_string(region));
    return std::nullopt;
}
