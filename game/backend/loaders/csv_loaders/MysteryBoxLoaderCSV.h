#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/RandomRewardItemDef.h"

/// A thing that may be in a mystery box.
struct MysteryBoxItemDef : RandomRewardItemDef {
    std::string rarity, poolType;                          // "rare"; "main" for the thing that matters most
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
    std::string getName(int id) { return getValueString(id, _index_name); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    const std::vector<int>& getItems(int id) { return getValueVectorInt(id, _index_items); }

private:
    Column _index_name{this, "name"};
    Column _index_type{this, "type"};
    Column _index_items{this, "items"};
};

/// Boxes that are sold while a week for them runs.
class MysteryBoxLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    MysteryBoxLoaderCSV();
    int getRegionId(int id) { return getValueInt(id, _index_region_id); }          // 0: any
    int getGemsPrice(int id) { return getValueInt(id, _index_gems_price); }        // 0: free
    // counts how often it was bought; 0: nobody does
    int getTokenId(int id) { return getValueInt(id, _index_token_id); }
    int getLimit(int id) { return getValueInt(id, _index_limit); }                 // 0: none
    // "building" (red) or "energy" (green)
    std::string getGraphic(int id) { return getValueString(id, _index_graphic); }
    std::vector<MysteryBoxPoolDef> getPools(int id);

private:
    Column _index_name{this, "name"};
    Column _index_pools{this, "pools"};
    Column _index_gems_price{this, "gems_price"};
    Column _index_token_id{this, "token_id"};
    Column _index_limit{this, "limit"};
    Column _index_graphic{this, "graphic"};
    Column _index_region_id{this, "region_id"};
    Ref<MysteryBoxItemLoaderCSV> _items;
    Ref<MysteryBoxPoolLoaderCSV> _pools;
};

/// How boxes look. One look is in use.
class GMysteryBoxesLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getActiveId();                                     // 0: none
    std::string getSpineAsset(int id) { return getValueString(id, _index_spine_asset); }           // a folder
    double getScale(int id) { return getValueNumber(id, _index_scale); }
    std::string getSpineAssetWeak(int id) { return getValueString(id, _index_spine_asset_weak); }  // for weak devices
    double getScaleWeak(int id) { return getValueNumber(id, _index_scale_weak); }
    std::string getButtonAsset(int id) { return getValueString(id, _index_button_asset); }

private:
    Column _index_active{this, "active"};
    Column _index_spine_asset{this, "spine_asset"};
    Column _index_scale{this, "scale"};
    Column _index_spine_asset_weak{this, "spine_asset_weak"};
    Column _index_scale_weak{this, "scale_weak"};
    Column _index_button_asset{this, "button_asset"};
    Column _index_button_asset_scale{this, "button_asset_scale"};
};
