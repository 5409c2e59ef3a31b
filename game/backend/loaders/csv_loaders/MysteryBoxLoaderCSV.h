#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/RandomRewardItemDef.h"

/// A thing that may be in a mystery box.
struct MysteryBoxItemDef : RandomRewardItemDef {
    std::string rarity, poolType; // "rare"; "main" for the thing that matters most
};

/// Things of which a box gives one.
struct MysteryBoxPoolDef {
    std::string name, type;
    std::vector<MysteryBoxItemDef> items;
};

class MysteryBoxItemLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    MysteryBoxItemDef getItem(int id);

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_chance{this, "chance"};
    Column _index_rarity{this, "rarity"};
    Column _index_region_id{this, "region_id"};
};

class MysteryBoxPoolLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getName{this, "name"};
    std::string getType(int id) { return getValueString(id, _index_type); }
    IntsColumn getItems{this, "items"};

private:
    Column _index_type{this, "type"};
};

/// Boxes that are sold while a week for them runs.
class MysteryBoxLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    MysteryBoxLoaderCSV();
    int getRegionId(int id) { return getValueInt(id, _index_region_id); } // 0: any
    IntColumn getGemsPrice{this, "gems_price"}; // 0: free
    // counts how often it was bought; 0: nobody does
    IntColumn getTokenId{this, "token_id"};
    IntColumn getLimit{this, "limit"}; // 0: none
    // "building" (red) or "energy" (green)
    TextColumn getGraphic{this, "graphic"};
    std::vector<MysteryBoxPoolDef> getPools(int id);

private:
    Column _index_name{this, "name"};
    Column _index_pools{this, "pools"};
    Column _index_region_id{this, "region_id"};
    Ref<MysteryBoxItemLoaderCSV> _items;
    Ref<MysteryBoxPoolLoaderCSV> _pools;
};

/// How boxes look. One look is in use.
class GMysteryBoxesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getActiveId(); // 0: none
    TextColumn getSpineAsset{this, "spine_asset"}; // a folder
    NumberColumn getScale{this, "scale"};
    TextColumn getSpineAssetWeak{this, "spine_asset_weak"}; // for weak devices
    NumberColumn getScaleWeak{this, "scale_weak"};
    TextColumn getButtonAsset{this, "button_asset"};

private:
    Column _index_active{this, "active"};
    Column _index_button_asset_scale{this, "button_asset_scale"};
};
