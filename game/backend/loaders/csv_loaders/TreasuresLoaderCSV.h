#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"

/// What treasures pay.
class TreasuresRewardLoaderCSV : public RegionItemsLoaderCSV {};

/// Treasures: collections of artifacts.
class TreasuresLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TreasuresLoaderCSV();
    TextColumn getNameLoc{this, "name_loc"};
    TextColumn getDesc{this, "desc"};
    IntsColumn getPieces{this, "pieces"}; // its artifacts
    IntColumn getEventId{this, "event_id"}; // 0: of no event
    TextColumn getMobileAsset{this, "mobile_asset"};
    IntColumn getHide{this, "hide"}; // not 0: the museum doesn't show it
    std::vector<ItemDef> getRewards(int id);
    std::vector<ItemDef> getRewardsForSegmentedRegion(int id, int region); // of that region or of any

private:
    Column _index_reward{this, "reward"};
    Ref<TreasuresRewardLoaderCSV> _rewards;
};
