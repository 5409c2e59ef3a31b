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
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    std::string getDesc(int id) { return getValueString(id, _index_desc); }
    const std::vector<int>& getPieces(int id) { return getValueVectorInt(id, _index_pieces); }   // its artifacts
    int getEventId(int id) { return getValueInt(id, _index_event_id); }        // 0: of no event
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    int getHide(int id) { return getValueInt(id, _index_hide); }               // not 0: the museum doesn't show it
    std::vector<ItemDef> getRewards(int id);
    std::vector<ItemDef> getRewardsForSegmentedRegion(int id, int region);     // of that region or of any

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_desc{this, "desc"};
    Column _index_pieces{this, "pieces"};
    Column _index_event_id{this, "event_id"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_hide{this, "hide"};
    Column _index_reward{this, "reward"};
    Ref<TreasuresRewardLoaderCSV> _rewards;
};
