#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"
#include <optional>

/// What a day brings in each region.
class DailyRewardsSegmentationLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    IntColumn getObjectId{this, "object_id"};
    TextColumn getType{this, "type"};
    // a formula that may hold "[level]"
    TextColumn getAmount{this, "amount"};
    IntColumn getRegionId{this, "region_id"};
};

/// The calendar of presents for those who come back each day.
class DailyRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    DailyRewardsLoaderCSV();
    TextColumn getGroup{this, "group"};
    IntColumn getOrderId{this, "order_id"}; // no two days have the same
    int getDefIdByOrderId(int orderId); // 0: none
    std::optional<ItemDef> getReward(int id, int level, int region); // none: the region has no present that day

private:
    Column _index_segmentation{this, "segmentation"};
    Ref<DailyRewardsSegmentationLoaderCSV> _segmentationsLoader;
};
