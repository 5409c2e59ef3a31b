#include "game/backend/Session.h"
#include "client/Config.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"

std::string Session::EULA_URL = "https://murro.example/terms";
std::string Session::PRIVACY_POLICY_URL = "https://murro.example/privacy";
std::string Session::WIKI_URL = "https://wiki.murro.example/";
const std::string Session::TWITTER_PAGE_URL_BROWSER = "https://twitter.com/murro.example";
const std::string Session::INSTAGRAM_PAGE_URL_BROWSER = "https://www.instagram.com/murro.example";
const std::string Session::FORUM_PAGE_URL = "https://forum.murro.example/";
const std::string Session::FACEBOOK_PAGE_URL_APP = "fb://page/murro.example";
const std::string Session::FACEBOOK_PAGE_URL_BROWSER = "https://www.facebook.com/murro.example";

std::string Session::getOtherGameUrl() {
    if (!OTHER_GAME_URL.empty()) return OTHER_GAME_URL;
    for (const auto& [platform, store] : {std::pair(Config::PLATFORM_APPLE, "apple"),
                                          {Config::PLATFORM_GOOGLE, "google"},
                                          {Config::PLATFORM_HUAWEI, "huawei"}})
        if (Config::isPlatform(platform)) return std::string("https://stores.murro.example/") + store + "/tessaly";
    return "https://tessaly.example/";
}

void Session::initIdentity(const Dynamic& reply) {
    _firstname = reply["first_name"].toText();
    _surname = reply["last_name"].toText();
    verification_key = reply["verification_key"].toText();
}

void Session::initGenerator(const Dynamic& profile) {
    auto text = [&](const char* key) { return profile[key].toText(); };
    auto integer = [&](const char* key) { return ReflectUtil::stringToInt(text(key)); };
    useCrowdin = integer("crowdin") == 1;
    revenue = integer("revenue");
    lastDonation = ReflectUtil::stringToFloat(text("last_payment"));
    lastAction = ReflectUtil::stringToFloat(text("last_action"));
    currency = text("currency");
    country = text("country");
    loginCount = integer("login_count");
    gender = text("gender");
    fakeLogin = integer("fake_login") > 0;
    donationCount = integer("payment_count");
    campaignId = profile["campaign_id"].toText("null");
    cdn_root = text("cdn_root");
    payment_endpoint = text("payment_endpoint");
    static_root = text("static_root");
    if (cdn_root.empty()) MurroError::warning("Session.initGenerator", "Cdn root is null empty: " + cdn_root);
}

void Session::setUid(const std::string& value) {
    _uid = value;
    _uid_rnd = ReflectUtil::stringToInt(value.size() > 6 ? value.substr(value.size() - 6) : value);
}

void Session::setTester(bool value) {
    _tester = value;
    onTesterChange().dispatch(value);
}

event::Signal1<bool>& Session::onTesterChange() {
    static auto* signal = new event::Signal1<bool>;
    return *signal;
}
