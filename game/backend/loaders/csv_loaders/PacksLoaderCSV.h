#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/records/ItemDef.h"

/// What is in the packs, one item a row. Some are for the game's other clients only.
class PacksItemsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    int getObjectId(int id) { return getValueInt(id, _index_object_id); }
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getAmount(int id) { return getValueInt(id, _index_amount); }
    int getPortal(int id) { return getValueInt(id, _index_portal); }
    // "all", "mobile" or another client
    std::string getPlatform(int id) { return getValueString(id, _index_platform); }

private:
    Column _index_object_id{this, "object_id"};
    Column _index_type{this, "type"};
    Column _index_amount{this, "amount"};
    Column _index_portal{this, "portal"};
    Column _index_platform{this, "platform"};
};

/// Bundles that are sold for real money, for a while. Which of them a player is offered, the game server decides.
class PacksLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    PacksLoaderCSV();
    // seconds from when the player first saw it
    int getDuration(int id) { return getValueInt(id, _index_duration); }
    int getMaxBuyCount(int id) { return getValueInt(id, _index_max_buy_count); }
    std::vector<ItemDef> getPackItems(int id);                                         // what this client gives
    std::string getAppleInappId(int id) { return getValueString(id, _index_apple_inapp_id); }
    std::string getGoogleInappId(int id) { return getValueString(id, _index_google_inapp_id); }
    std::string getSamsungInappId(int id) { return getValueString(id, _index_samsung_inapp_id); }
    std::string getAmazonInappId(int id) { return getValueString(id, _index_amazon_inapp_id); }
    double getDiscount(int id) { return getValueNumber(id, _index_discount); }         // percent
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    std::string getDesc(int id) { return getValueString(id, _index_desc); }
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }
    int getBundleId(int id) { return getValueInt(id, _index_bundle_id); }
    int getGPackId(int id) { return getValueInt(id, _index_g_pack_id); }               // how its page looks
    int getQuestId(int id) { return getValueInt(id, _index_quest_id); }
    int getObsolete(int id) { return getValueInt(id, _index_obsolete); }
    int getHide(int id) { return getValueInt(id, _index_hide); }
    std::vector<int> getPacksWithQuestId(int questId);                                 // those that still are sold
    int getOrderId(int id) { return getValueInt(id, _index_order_id); }
    bool getHideItems(int id) { return getValueInt(id, _index_hide_items) != 0; }
    // packs with the same icon share a button
    std::string getGIcon(int id) { return getValueString(id, _index_g_icon); }
    std::string getGBadge(int id) { return getValueString(id, _index_g_badge); }

private:
    Column _index_duration{this, "duration"};
    Column _index_event_id{this, "event_id"};
    Column _index_type{this, "type"};
    Column _index_max_buy_count{this, "max_buy_count"};
    Column _index_items{this, "items"};
    Column _index_apple_inapp_id{this, "apple_inapp_id"};
    Column _index_google_inapp_id{this, "google_inapp_id"};
    Column _index_samsung_inapp_id{this, "samsung_inapp_id"};
    Column _index_amazon_inapp_id{this, "amazon_inapp_id"};
    Column _index_discount{this, "discount"};
    Column _index_name_loc{this, "name_loc"};
    Column _index_desc{this, "desc"};
    Column _index_mobile_asset{this, "mobile_asset"};
    Column _index_bundle_id{this, "bundle_id"};
    Column _index_g_pack_id{this, "g_pack_id"};
    Column _index_quest_id{this, "quest_id"};
    Column _index_obsolete{this, "obsolete"};
    Column _index_hide{this, "hide"};
    Column _index_order_id{this, "order_id"};
    Column _index_hide_items{this, "hide_items"};
    Column _index_g_icon{this, "g_icon"};
    Column _index_g_badge{this, "g_badge"};
    Ref<PacksItemsLoaderCSV> _packsItemsLoaderCSV;
};

/// Backgrounds of pack popups.
class GPacksLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getBackgroundAsset(int id) { return getValueString(id, _index_background_asset); }
    // of the page's usual width
    double getBackgroundAssetScale(int id) { return getValueNumber(id, _index_background_asset_scale); }

private:
    Column _index_background_asset{this, "background_asset"};
    Column _index_background_asset_scale{this, "background_asset_scale"};
};
