#pragma once
#include "game/backend/loaders/ItemsLoaderCSV.h"

/// What is in the packs, one item a row. Some are for the game's other clients only.
class PacksItemsLoaderCSV : public ItemsLoaderCSV {
public:
    IntColumn getPortal{this, "portal"};
    // "all", "mobile" or another client
    TextColumn getPlatform{this, "platform"};
};

/// Bundles that are sold for real money, for a while. Which of them a player is offered, the game server decides.
class PacksLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    PacksLoaderCSV();
    // seconds from when the player first saw it
    IntColumn getDuration{this, "duration"};
    IntColumn getMaxBuyCount{this, "max_buy_count"};
    std::vector<ItemDef> getPackItems(int id); // what this client gives
    TextColumn getAppleInappId{this, "apple_inapp_id"};
    TextColumn getGoogleInappId{this, "google_inapp_id"};
    TextColumn getSamsungInappId{this, "samsung_inapp_id"};
    TextColumn getAmazonInappId{this, "amazon_inapp_id"};
    NumberColumn getDiscount{this, "discount"}; // percent
    TextColumn getNameLoc{this, "name_loc"};
    TextColumn getDesc{this, "desc"};
    TextColumn getMobileAsset{this, "mobile_asset"};
    IntColumn getBundleId{this, "bundle_id"};
    IntColumn getGPackId{this, "g_pack_id"}; // how its page looks
    IntColumn getQuestId{this, "quest_id"};
    IntColumn getObsolete{this, "obsolete"};
    IntColumn getHide{this, "hide"};
    std::vector<int> getPacksWithQuestId(int questId); // those that still are sold
    IntColumn getOrderId{this, "order_id"};
    bool getHideItems(int id) { return getValueInt(id, _index_hide_items) != 0; }
    // packs with the same icon share a button
    TextColumn getGIcon{this, "g_icon"};
    TextColumn getGBadge{this, "g_badge"};

private:
    Column _index_event_id{this, "event_id"};
    Column _index_type{this, "type"};
    Column _index_items{this, "items"};
    Column _index_hide_items{this, "hide_items"};
    Ref<PacksItemsLoaderCSV> _packsItemsLoaderCSV;
};

/// Backgrounds of pack popups.
class GPacksLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getBackgroundAsset{this, "background_asset"};
    // of the page's usual width
    NumberColumn getBackgroundAssetScale{this, "background_asset_scale"};
};
