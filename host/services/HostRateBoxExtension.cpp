/*
 * Chooses the store address for the running platform and opens it. Apple devices get a review link
 * picked by system version, with the app's number filled in; others get a market link built from
 * their store id. The ids, templates and fallback page are static strings that must be set before
 * the first call.
 */
#include "host/services/HostRateBoxExtension.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/capabilities/ICapabilities.h"
#include "client/http/ExtendedLoaderLogic.h"
#include <cstdlib>

std::string HostRateBoxExtension::APPLE_ID_DEV;
std::string HostRateBoxExtension::APPLE_ID_LIVE;
std::string HostRateBoxExtension::GOOGLE_ID;
std::string HostRateBoxExtension::HUAWEI_ID;
std::string HostRateBoxExtension::WEB_PAGE;
std::string HostRateBoxExtension::templateAppURL;
std::string HostRateBoxExtension::templateReviewURL;
std::string HostRateBoxExtension::templateReviewURLiOS7;
std::string HostRateBoxExtension::templateReviewURLiOS8;

/// A build that isn't in its store yet opens the page about the game.
void HostRateBoxExtension::gotoAppstoreUpdate() {
    std::string url = Config::isPlatform(Config::PLATFORM_APPLE) ? getAppleStoreURL() : getUrl(Config::PLATFORM);
    // Reached with an empty address when, for example, the Apple template was not set. If the
    // fallback is empty too, nothing opens.
    if (url.empty()) url = WEB_PAGE;
    if (!url.empty()) GetUrlUtil::getUrl(url);
}

std::string HostRateBoxExtension::getUrl(const std::string& platform) {
    // Here the number is appended to the template, while getAppleStoreURL replaces APP_ID inside
    // its own.
    if (platform == Config::PLATFORM_APPLE) return templateAppURL + (Config::isLive() ? APPLE_ID_LIVE : APPLE_ID_DEV);
    if (platform == Config::PLATFORM_GOOGLE && !GOOGLE_ID.empty()) return "market://details?id=" + GOOGLE_ID;
    if (platform == Config::PLATFORM_HUAWEI && !HUAWEI_ID.empty()) return "appmarket://details?id=" + HUAWEI_ID;
    return WEB_PAGE;
}

std::string HostRateBoxExtension::getAppleStoreURL() {
    static const std::string PREFIX = "iPhone OS ";
    std::string os = Capabilities::instance() ? Capabilities::instance()->os() : "";
    // "12.4" is version 12: only the number before the first point counts.
    int version = os.size() > PREFIX.size() ? std::atoi(os.c_str() + PREFIX.size()) : 0;
    const std::string& link = version > 7    ? templateReviewURLiOS8
                              : version == 7 ? templateReviewURLiOS7
                                             : templateReviewURL;
    return replaceAll(link, "APP_ID", Config::isLive() ? APPLE_ID_LIVE : APPLE_ID_DEV);
}
