/*
 * Turns things that happen in the game into named analytics events. The helpers build an object of
 * fields and pass it to sendNewEvent(), which hands it to the one static sender. Event and field
 * names are plain texts that the receiver must know, so renaming one here changes what arrives
 * there. Events about advertising and prompts mostly add the platform, in the spelling of
 * getPlatformDWHFormat(). The two passes share three local functions, which make their names from
 * a prefix.
 */
#include "client/log/DWHEvents.h"
#include "base/Pattern.h"
#include "base/Text.h"
#include "client/Config.h"

// Shared by all events. Nothing is queued here, so an event raised before it is set isn't sent
// later.
DWHEvents::Sender DWHEvents::sender;

void DWHEvents::sendNewEvent(const std::string& event, const Dynamic& fields,
                             const Callback<const Dynamic&>& callback) {
    // Passed on as it is, without a check of the name or fields. The helpers in this file give no
    // callback; it is there for those who call this directly.
    sender(event, fields, callback);
}

// Two platforms have a name of their own in the events; any other goes out as Config::PLATFORM
// spells it. Use this and not the constant, or the same platform would appear under two names.
std::string DWHEvents::getPlatformDWHFormat() {
    if (Config::isPlatform(Config::PLATFORM_GOOGLE)) return "google_play";
    return Config::isPlatform(Config::PLATFORM_APPLE) ? "apple_appstore" : Config::PLATFORM;
}

void DWHEvents::sendEventDeviceAdIdObtained(const std::string& deviceAdId, const std::string& idType) {
    // An id of nothing but zeros counts as disabled. The dashes are taken out before the test, as
    // the pattern allows no other character: "0000-00" becomes "000000" and matches, "0000-01"
    // doesn't.
    static const Pattern zeros("^0+$");
    sendNewEvent("device_ad_id_obtained",
                 Dynamic::object({{"device_ad_id", deviceAdId},
                                  {"id_type", idType},
                                  {"disabled", zeros.matches(replaceAll(deviceAdId, "-", ""))}}));
}

void DWHEvents::sendEventConnectPopup(const std::string& action, const std::string& triggerCategory, int questTrigger) {
    Dynamic fields = Dynamic::object({{"action", action}, {"trigger_category", triggerCategory}});
    // Left out when no quest was the trigger: 7 adds "quest_trigger" with 7, while 0 or a negative
    // number gives an event with two fields only.
    if (questTrigger > 0) fields.set("quest_trigger", questTrigger);
    sendNewEvent("fb_connect_popup", fields);
}

void DWHEvents::sendEventForceUpdate(const std::string& currentAppVer, const std::string& requiredAppVer) {
    sendNewEvent("force_update",
                 Dynamic::object({{"current_app_ver", currentAppVer}, {"required_app_ver", requiredAppVer}}));
}

void DWHEvents::sendTrackingAuthorization(const std::string& action, int variant) {
    sendNewEvent("tracking_authorization", Dynamic::object({{"action", action}, {"variant", variant}}));
}

void DWHEvents::sendEventRateBox(const std::string& action) {
    sendNewEvent("rate_box", Dynamic::object({{"action", action}}));
}
void DWHEvents::sendSocialMediaButtonClick(const std::string& button) {
    sendNewEvent("sm_button_click", Dynamic::object({{"button", button}}));
}
void DWHEvents::sendGemPopupOpened() { sendNewEvent("view_gem_pack", Dynamic::object()); }

void DWHEvents::sendShopOpened(const std::string& shopType, const std::string& orderItemId) {
    sendNewEvent("shop_opened", Dynamic::object({{"order_item_id", orderItemId}, {"type", shopType}}));
}

void DWHEvents::sendDailyTaskAccept(double xp) { sendNewEvent("daily_task_accept", Dynamic::object({{"xp", xp}})); }
// Sends one constant field, whereas sendGemPopupOpened() sends an object without any.
void DWHEvents::sendNewsOpenScreen() { sendNewEvent("news_open_screen", Dynamic::object({{"dummy", true}})); }
void DWHEvents::sendNewsSelectNews(double newsId) {
    sendNewEvent("news_select_news", Dynamic::object({{"news_id", newsId}}));
}
void DWHEvents::sendMinigameStart(double miniGameId) {
    sendNewEvent("minigame_start", Dynamic::object({{"def_id", miniGameId}}));
}

// A cancelled game is told as an end. Both result fields are still there, but hold an empty
// Dynamic instead of being left out.
void DWHEvents::sendMinigameCanceled(double miniGameId) {
    sendNewEvent("minigame_end",
                 Dynamic::object({{"def_id", miniGameId}, {"solve_button", Dynamic()}, {"material_diff", Dynamic()}}));
}

void DWHEvents::sendEventVideoAd(const std::string& action, const Dynamic& data) {
    Dynamic fields =
        Dynamic::object({{"platform", getPlatformDWHFormat()}, {"type", data["type"]}, {"action", action}});
    // Ids are copied only when above 0, so the event names just what the video was shown for. Data
    // with quest_id 5 and tower_id 0 gives "quest_id" alone. The test reads a whole number, but
    // the value is passed on as it came.
    for (const char* id : {"quest_id", "location_id", "achievement_id", "daily_task_id", "tower_id"})
        if (data[id].toInt() > 0) fields.set(id, data[id]);
    sendNewEvent("video_ad", fields);
}

// Uses the same event name as sendEventVideoAd(); the fixed type tells the two apart. It takes no
// ids.
void DWHEvents::sendEventInterstitialAd(const std::string& action) {
    sendNewEvent("video_ad",
                 Dynamic::object({{"platform", getPlatformDWHFormat()}, {"type", "interstitial"}, {"action", action}}));
}

void DWHEvents::sendInterstitialTrackingEvent(const std::string& placement, int mineId, bool success,
                                              const std::string& reason) {
    // One field holds the outcome: "success", or else the reason. With success true the reason is
    // ignored; with false and "not_ready" the field reads "not_ready". The mine's id goes out as
    // "location_id".
    sendNewEvent("interstitial", Dynamic::object({{"placement", placement},
                                                  {"location_id", mineId},
                                                  {"interstitial", success ? "success" : reason}}));
}

void DWHEvents::sendEventCrossPromo(int crossPromoId, const std::string& action, const std::string& group) {
    sendNewEvent("crosspromo", Dynamic::object({{"action", action},
                                                {"crosspromo_id", crossPromoId},
                                                {"group", group},
                                                {"platform", getPlatformDWHFormat()}}));
}

void DWHEvents::sendEventOfferWall(const std::string& action, const OfferWallEventTrackingData& data) {
    sendNewEvent("offer_wall", Dynamic::object({{"action", action},
                                                {"placement", data.placement},
                                                {"error_code", data.error_code},
                                                {"ad_provider", data.ad_provider}}));
}

// The flag is sent as the number 1 or 0, unlike "premium" of the chests, which stays a boolean.
void DWHEvents::sendEventOfferWallNpc(const std::string& action, int npcId, bool isDoublePromotion) {
    sendNewEvent(
        "offer_wall_npc",
        Dynamic::object({{"action", action}, {"npc_id", npcId}, {"double_promotion", int(isDoublePromotion)}}));
}

void DWHEvents::sendEventAppsFlyerIdObtained(const std::string& appsflyerId) {
    sendNewEvent("appsflyer_id_obtained", Dynamic::object({{"appsflyer_id", appsflyerId}}));
}

void DWHEvents::sendEventIOSNotificationGameShow(const std::string& placement) {
    sendNewEvent("prompt_game_show", Dynamic::object({{"platform", getPlatformDWHFormat()}, {"placement", placement}}));
}

// The answer to the game's own prompt, told as "confirmed" or "cancelled". The device's answer has
// another event, another field name and other words, so the two can't be exchanged.
void DWHEvents::sendEventIOSNotificationGameAction(const std::string& placement, bool isConfirmed) {
    sendNewEvent("prompt_game_action", Dynamic::object({{"platform", getPlatformDWHFormat()},
                                                        {"action", isConfirmed ? "confirmed" : "cancelled"},
                                                        {"placement", placement}}));
}

void DWHEvents::sendEventIOSNotificationDeviceAction(const std::string& placement, bool isConfirmed) {
    sendNewEvent("prompt_device_action", Dynamic::object({{"platform", getPlatformDWHFormat()},
                                                          {"device_action", isConfirmed ? "enabled" : "disabled"},
                                                          {"placement", placement}}));
}

// Both passes tell the same, each in its own words.

namespace {

// The prefix makes the names of the id and xp fields; the level's name is given apart, since the
// passes call it differently. With "event_pass", "event_pass_level", level 3, pass 12 and 450 xp
// the fields are event_pass_level 3, event_pass_id 12 and event_pass_xp 450, beside the platform.
void sendPassLevel(const std::string& event, const std::string& pass, const std::string& levelField, int level,
                   int passId, int xp) {
    DWHEvents::sendNewEvent(event, Dynamic::object({{"platform", DWHEvents::getPlatformDWHFormat()},
                                                    {levelField, level},
                                                    {pass + "_id", passId},
                                                    {pass + "_xp", xp}}));
}

// Here the prefix makes the event's name too: "game_pass" gives "game_pass_chest_available". No
// platform is added, unlike in sendPassLevel().
void sendChestAvailable(const std::string& pass, int passId, int xp, bool premium) {
    DWHEvents::sendNewEvent(pass + "_chest_available",
                            Dynamic::object({{pass + "_id", passId}, {pass + "_xp", xp}, {"premium", premium}}));
}

void sendChestOpened(const std::string& pass, int passId, int xp, const ObjectDiffTrackingData& diff) {
    // The numbers are taken as given: the amount isn't worked out from before and after, so the
    // caller must keep them in agreement.
    Dynamic change = Dynamic::object({{"before", diff.before},
                                      {"after", diff.after},
                                      {"amount", diff.amount},
                                      {"object_type", diff.object_type},
                                      {"object_id", diff.object_id}});
    // The change goes out as a list with one entry. A chest with several rewards needs one call
    // for each.
    DWHEvents::sendNewEvent(
        pass + "_chest_opened",
        Dynamic::object({{pass + "_id", passId}, {pass + "_xp", xp}, {"object_diff", Dynamic::array({change})}}));
}

} // namespace

void DWHEvents::sendEventEventPassLevel(int level, int passId, int xp) {
    // Event and level field have the same name here, as they do for the other pass.
    sendPassLevel("event_pass_level", "event_pass", "event_pass_level", level, passId, xp);
}
void DWHEvents::sendEventPassView(int passId) {
    sendNewEvent("event_pass_view", Dynamic::object({{"event_pass_id", passId}}));
}
void DWHEvents::sendEventPassChestAvailable(int passId, int xp, bool premium) {
    sendChestAvailable("event_pass", passId, xp, premium);
}
void DWHEvents::sendEventPassChestOpened(int passId, int xp, const ObjectDiffTrackingData& objectDiff) {
    sendChestOpened("event_pass", passId, xp, objectDiff);
}
// The story pass is "game_pass" in events, and its level is a milestone. The prefix must be the
// same in the calls below, or its events would no longer share their field names.
void DWHEvents::sendStoryPassLevel(int milestone, int passId, int xp) {
    sendPassLevel("game_pass_milestone", "game_pass", "game_pass_milestone", milestone, passId, xp);
}
void DWHEvents::sendStoryPassView(int passId) {
    sendNewEvent("game_pass_view", Dynamic::object({{"game_pass_id", passId}}));
}
void DWHEvents::sendStoryPassChestAvailable(int passId, int xp, bool premium) {
    sendChestAvailable("game_pass", passId, xp, premium);
}
void DWHEvents::sendStoryPassChestOpened(int passId, int xp, const ObjectDiffTrackingData& objectDiff) {
    sendChestOpened("game_pass", passId, xp, objectDiff);
}
