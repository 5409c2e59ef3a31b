#include "client/log/DWHEvents.h"
#include "base/Pattern.h"
#include "base/Text.h"
#include "client/Config.h"

DWHEvents::Sender DWHEvents::sender;

void DWHEvents::sendNewEvent(const std::string& event, const Dynamic& fields, const Callback<const Dynamic&>& callback) { sender(event, fields, callback); }

std::string DWHEvents::getPlatformDWHFormat() {
    if (Config::isPlatform(Config::PLATFORM_GOOGLE)) return "google_play";
    return Config::isPlatform(Config::PLATFORM_APPLE) ? "apple_appstore" : Config::PLATFORM;
}

void DWHEvents::sendEventDeviceAdIdObtained(const std::string& deviceAdId, const std::string& idType) {
    static const Pattern zeros("^0+$");
    sendNewEvent("device_ad_id_obtained", Dynamic::object({{"device_ad_id", deviceAdId}, {"id_type", idType}, {"disabled", zeros.matches(replaceAll(deviceAdId, "-", ""))}}));
}

void DWHEvents::sendEventConnectPopup(const std::string& action, const std::string& triggerCategory, int questTrigger) {
    Dynamic fields = Dynamic::object({{"action", action}, {"trigger_category", triggerCategory}});
    if (questTrigger > 0) fields.set("quest_trigger", questTrigger);
    sendNewEvent("fb_connect_popup", fields);
}

void DWHEvents::sendEventForceUpdate(const std::string& currentAppVer, const std::string& requiredAppVer) {
    sendNewEvent("force_update", Dynamic::object({{"current_app_ver", currentAppVer}, {"required_app_ver", requiredAppVer}}));
}

void DWHEvents::sendTrackingAuthorization(const std::string& action, int variant) {
    sendNewEvent("tracking_authorization", Dynamic::object({{"action", action}, {"variant", variant}}));
}

void DWHEvents::sendEventRateBox(const std::string& action) { sendNewEvent("rate_box", Dynamic::object({{"action", action}})); }
void DWHEvents::sendSocialMediaButtonClick(const std::string& button) { sendNewEvent("sm_button_click", Dynamic::object({{"button", button}})); }
void DWHEvents::sendGemPopupOpened() { sendNewEvent("view_gem_pack", Dynamic::object()); }

void DWHEvents::sendShopOpened(const std::string& shopType, const std::string& orderItemId) {
    sendNewEvent("shop_opened", Dynamic::object({{"order_item_id", orderItemId}, {"type", shopType}}));
}

void DWHEvents::sendDailyTaskAccept(double xp) { sendNewEvent("daily_task_accept", Dynamic::object({{"xp", xp}})); }
