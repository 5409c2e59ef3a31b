#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"

/// What treasures pay.
class TreasuresRewardLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    ItemDef getReward(int id) {
        return {getValueInt(id, _index_object_id), getValueString(id, _index_type), getValueInt(id, _index_amount),
                getValueInt(id, _index_region_id)};
    }

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_region_id{this, "region_id"};
};

/// Treasures: collections of artifacts.
class TreasuresLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TreasuresLoaderCSV();
    TextColumn getNameLoc{this, "name_loc"};
    TextColumn getDesc{this, "desc"};
    IntsColumn getPieces{this, "pieces"};   // its artifacts
    IntColumn getEventId{this, "event_id"};        // 0: of no event
    TextColumn getMobileAsset{this, "mobile_asset"};
    IntColumn getHide{this, "hide"};               // not 0: the museum doesn't show it
    std::vector<ItemDef> getRewards(int id);
    std::vector<ItemDef> getRewardsForSegmentedRegion(int id, int region);     // of that region or of any

private:
    Column _index_reward{this, "reward"};
    Ref<TreasuresRewardLoaderCSV> _rewards;
};
