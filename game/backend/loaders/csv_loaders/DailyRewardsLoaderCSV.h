#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"
#include <optional>

/// What a day brings in each region.
class DailyRewardsSegmentationLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    // a formula that may hold "[level]"
    std::string getAmount(int id) { return getValueString(id, _index_amount); }
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_region_id{this, "region_id"};
};

/// The calendar of presents for those who come back each day.
class DailyRewardsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    DailyRewardsLoaderCSV();
    std::string getGroup(int id) { return getValueString(id, _index_group); }
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }    // no two days have the same
    int getDefIdByOrderId(int orderId);                                    // 0: none
    std::optional<ItemDef> getReward(int id, int level, int region);       // none: the region has no present that day

private:
    Column _index_group{this, "group"};
    Column _index_order_id{this, "order_id"};
    Column _index_segmentation{this, "segmentation"};
    Ref<DailyRewardsSegmentationLoaderCSV> _segmentationsLoader;
};
