/*
 * Takes a player from the login form to a loaded profile. A login method builds a PHP request, and
 * askLogin sends it or leaves it waiting in _login. The answer fills Session and ends in a signal
 * for a due consent, a due download or success. initGenerator then fetches the profile, which
 * generatorReply and finishGenerator read into the manager's fields in two stages. _was_generator
 * is set when that reading is done, and from then on a new login is sent differently and its
 * answer first ends the running game.
 */
#include "base/Class.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/ReflectUtil.h"
#include "client/SystemUtil.h"
#include "client/capabilities/ICapabilities.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorage.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/IUserAgreements.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/http/PHP.h"
#include "game/backend/http/UnsentPackets.h"
#include "game/backend/tracking/TimeTracking.h"
#include "host/services/ISoomlaAdQualityExtension.h"
#include "host/services/StaticNativeExtension.h"
#include <cmath>

namespace {

constexpr const char* RESPONSE = "DataManager.mobileLoginResponse_handler";
// Counts every call of generator.php, the first one included, not just the repeats.
constexpr int PROFILE_TRIES = 4;
constexpr double WEAK_DEVICE_PAUSE = 3;        // seconds between the profile's arrival and its reading

// Only the exact text "true" counts; "1" or "TRUE" gives false.
bool isTrue(const Dynamic& value) { return value.toText() == "true"; }

// A missing or empty value leaves the page alone, so the address already held in Session stays in
// use.
void replaceIfGiven(std::string& page, const Dynamic& given) {
    if (std::string text = readText(given); !text.empty()) page = text;
}

} // namespace

// The request

Ref<PHP> DataManager::loginRequest(const std::string& action, const Callback<>& connectionErrorHandler) {
    // The mobile logins share this page and both answer handlers; they differ only in the action
    // and the variables added later. A lost connection goes to the caller's own handler, not to
    // loginFailedHandler.
    auto php = make<PHP>(this, "mobile_index.php", bind(this, &DataManager::mobileLoginResponse_handler),
                         bind(this, &DataManager::loginFailedHandler), connectionErrorHandler);
    php->variables["action"] = action;
    return php;
}

// The order matters. The variables are logged before the device data is added, so the log shows
// the form's own values without device_info, device_id and token_id. askLogin comes last because
// it may send the request straight away.
void DataManager::sendLogin(PHP& php) {
    TimeTracking::startTrack(TimeTracking::TRACK_LOGIN, this);
    if (!SystemUtil::instance().isFakeLoginUsed()) trackLoginVariables(php);
    addLoginVariables(php);
    addDeviceIds(php);
    askLogin(php);
}

/// Who asks again no longer waits for the earlier answer.
void DataManager::askLogin(PHP& php) {
    if (_login) _login->dispose();
    // From here on the manager keeps the request alive. The callers' own references are locals, or
    // in guestLogin a temporary, and are gone before an answer can come.
    _login = &php;
    // There are three ways on. With no profile read yet, UnsentPackets::send is given callPHP to
    // go on with. In a running game with _serverFlush set, and neither held nor killed, nothing is
    // sent here and _loginWaits stays true. In any other case the request goes out directly.
    _loginWaits = _was_generator && !_holdsActions && !_killed && _serverFlush;
    if (!_was_generator) UnsentPackets::send(bind(&php, &PHP::callPHP));
    else if (!_loginWaits) php.callPHP();
}

// _login is emptied before the request is disposed, so anything that the disposal sets off already
// finds no login pending. The two flags are cleared even if there was none.
void DataManager::endLogin() {
    if (Ref<PHP> given_up = std::exchange(_login, nullptr)) given_up->dispose();
    _loginWaits = _holdsActions = false;
}

void DataManager::guestLogin(const Callback<>& connectionErrorHandler) {
    sendLogin(*loginRequest("mobile_guest", connectionErrorHandler));
}

// With no preferred player the variable is left out, not sent empty. Its spelling with a single
// "r" is the key that the server receives, so correcting it here alone would change the request.
static void addPreferred(PHP& php, const std::string& player) {
    if (!player.empty()) php.variables["prefered_player_id"] = player;
}

void DataManager::portalLogin(const Callback<>& connectionErrorHandler, const std::string& login,
                              const std::string& password, const std::string& preferredLogin) {
    Ref<PHP> php = loginRequest("mobile_portal_login", connectionErrorHandler);
    php->variables["email"] = login;
    php->variables["password"] = password;
    addPreferred(*php, preferredLogin);
    sendLogin(*php);
}

// Without _core the token is empty, but the request is still made.
void DataManager::facebookLogin(const Callback<>& connectionErrorHandler, const std::string& preferredLogin) {
    Ref<PHP> php = loginRequest("mobile_facebook", connectionErrorHandler);
    php->variables["access_token"] = _core ? _core->getSocialAccessToken() : "";
    addPreferred(*php, preferredLogin);
    sendLogin(*php);
}

void DataManager::appleLogin(const Callback<>& connectionErrorHandler, const std::string& jwtToken,
                             const std::string& preferredLogin) {
    Ref<PHP> php = loginRequest("mobile_apple", connectionErrorHandler);
    php->variables["jwt_token"] = jwtToken;
    addPreferred(*php, preferredLogin);
    sendLogin(*php);
}

/// Developers' way in; builds for the stores have no password for it.
void DataManager::fakeLogin(const Callback<>& connectionErrorHandler) {
    if (_core) _core->setLoadingProgressStep("login");
    // Doesn't go through sendLogin, so there is no time tracking, no log line and no device ids.
    // It has its own reply handler but shares loginFailedHandler and askLogin with the other
    // logins.
    auto php = make<PHP>(this, "login.php", bind(this, &DataManager::fakeLoginResponse_handler),
                         bind(this, &DataManager::loginFailedHandler), connectionErrorHandler);
    if (Session::local) {
        php->variables["local"] = "1";
        php->variables["dev_id"] = "1";
        php->variables["dev_pass"] = Session::DEV_PASS;
        addLoginVariables(*php);
    }
    askLogin(*php);
}

// The hidden values are chosen by key. A new login variable that mustn't appear in the log has to
// be added to this list, or its value is written out. A portal login logs "password => *****" but
// shows its action in full.
void DataManager::trackLoginVariables(PHP& php) {
    std::vector<std::string> parts;
    for (const auto& [key, value] : php.variables) {
        bool secret = key == "password" || key == "email" || key == "access_token" || key == "jwt_token";
        parts.push_back(key + " => " + (secret ? "*****" : value));
    }
    MurroError::info("Login: {" + join(parts, ", ") + "}");
}

// The device data is packed into the single variable device_info. It is left out when a fake login
// is used or the device's capabilities aren't available; the language part below doesn't depend on
// that.
void DataManager::addLoginVariables(PHP& php) {
    ICapabilities* device = Capabilities::instance();
    if (!SystemUtil::instance().isFakeLoginUsed() && device) {
        HttpPairs info = device->serverStringMap();
        info.emplace_back("device_platform", Config::PLATFORM);
        info.emplace_back("device_screen_width", formatNumber(SystemUtil::instance().getScreenWidthInches()));
        info.emplace_back("resolution",
                          formatNumber(device->screenResolutionX()) + "x" + formatNumber(device->screenResolutionY()));
        info.emplace_back("app_version_client", Config::VERSION_NUMBER);
        info.emplace_back("installer_package_name",
                          Config::isPlatform(Config::PLATFORM_APPLE) ? "ITUNES APPSTORE" : "APK");
        php.variables["device_info"] = GetUrlUtil::createUrlParamString(info);
    }
    if (!_core) return;
    _core->setLoadingProgressStep("login");
    // A text shorter than two characters counts as no choice: "en" is sent, while "" or "e" leaves
    // game_lang out.
    if (std::string lang = _core->getLoginScreenLanguage(); lang.size() > 1) php.variables["game_lang"] = lang;
}

void DataManager::addDeviceIds(PHP& php) {
    if (ICapabilities* device = Capabilities::instance()) php.variables["device_id"] = device->getUniqueDeviceId();
    php.variables["token_id"] = AuthDeviceId::getDeviceId();
}

// Its answer

void DataManager::mobileLoginResponse_handler(const Dynamic& reply) {
    if (isDisposed()) return;
    // An incomplete reply is not refused for that alone; the result only decides whether success
    // is logged below. What does stop the login is an empty player_id or verification_key.
    bool complete = checkMandatoryParameters(LOGIN_MANDATORY_PARAMETERS, reply, "mobileLogin");
    if (readText(reply["player_id"]).empty() || readText(reply["verification_key"]).empty()) {
        // Without them nothing that the player does would ever be saved.
        if (_core)
            _core->serverError(_core->getText("CLMA07"), "Login reply without player_id or verification_key", 0,
                               readText(reply["error_key"]));
        return;
    }
    if (complete) MurroError::info("Login to Game SUCCESSFUL");
    // This must stay ahead of initIdentity and setUid, so that the old game ends while Session
    // still names its player.
    if (_was_generator) kill();                // the game that still runs is the old player's
    Session::initIdentity(reply);
    Session::setUid(reply["player_id"].toText());
    Session::salt = reply["xml_hash"].toText();
    Session::contentVersion = reply["content_version"].toText();
    // Tells only that the server accepted the request. The device id and the agreements are
    // checked later, and onSuccessLogin comes from checkUserAgreements, so listeners mustn't take
    // this signal for a finished login.
    onSuccessLoginRequest.dispatch();
    Session::isEligibleForFreeSkinOnStartup = isTrue(reply["show_character_select"]);
    // The default is the opposite of the line above: a reply without this key turns the zip on,
    // and only a value other than "true" turns it off.
    Session::loadDefinitionsFromZipEnabled = !reply.has("definitions_use_zip") || isTrue(reply["definitions_use_zip"]);
    replaceIfGiven(Session::FRESHDESK_URL, reply["freshdesk_url"]);
    replaceIfGiven(Session::EULA_URL, reply["eula_url"]);
    replaceIfGiven(Session::PRIVACY_POLICY_URL, reply["privacy_policy_url"]);
    replaceIfGiven(Session::WIKI_URL, reply["wiki_url"]);
    replaceIfGiven(Session::OTHER_GAME_URL, reply["other_game_url"]);

    IPersistentStorage* settings = PersistentStorage::getByKey("QV");
    bool logRequests = readInt(reply["request_log"]) == 1;
    // The setting is stored only when it changes. Its key has three t's in "htttp", and whoever
    // reads it back must use the same spelling.
    if (logRequests != Session::logRequestsEnabled) {
        if (settings) settings->storeString("log_htttp_requests", logRequests ? "true" : "false");
        Session::logRequestsEnabled = logRequests;
    }
    std::string lang = reply["lang"].toText();
    // Only a two-letter code is used, so "en" becomes "EN". Anything else is logged and the login
    // goes on with the language unchanged.
    if (lang.size() != 2) MurroError::warning(RESPONSE, "Unknown/none lang received: '" + lang + "'");
    else if (_core) _core->setLoginLanguage(toUpperCase(lang));
    if (_core) _core->loginAccepted(reply);

    std::string device = reply["device_id"].toText();
    // By now Session is filled and _core has been told of the login. An invalid id ends the
    // handler here, so it never replaces the stored one, and neither the agreements check nor
    // onSuccessLogin follows.
    if (!SystemUtil::isDeviceIDCorrect(device)) {
        MurroError::error(RESPONSE, "Mandatory parameter device_id in server response is missing/invalid=" + device +
                                        " Stored device_id=" + (settings ? settings->loadString("device_id", "") : ""));
        return;
    }
    if (settings) settings->storeString("device_id", device);
    StaticNativeExtension::instance().soomlaAdQualityExtension()->SetUserId(Session::getUid());
    checkUserAgreements(reply);
}

// Sends exactly one signal: a due privacy consent comes first, then a due download consent, then
// success. The download isn't even looked up while a privacy consent is due. setFormat has to run
// before both questions, as it gives the agreements this reply. Without _core or its agreements
// the login counts as a success.
void DataManager::checkUserAgreements(const Dynamic& reply) {
    int bonus = readInt(reply["paired_account_bonus"]);
    IUserAgreements* agreements = _core ? _core->getUserAgreements() : nullptr;
    if (agreements) agreements->setFormat(reply);
    GDPRFormat* privacy = agreements ? agreements->getDuePrivacyConsent() : nullptr;
    DownloadDataFormat* download = agreements && !privacy ? agreements->getDueDownloadConsent() : nullptr;
    if (privacy) onGDPRProblem.dispatch(privacy, bonus);
    else if (download) onDownloadProblem.dispatch(download, bonus);
    else onSuccessLogin.dispatch(bonus);
}

// Shorter than the mobile answer: no check of parameters, no device id and no setFormat. The two
// success signals come in the reverse order, onSuccessLogin first, and if a consent is due neither
// is sent.
void DataManager::fakeLoginResponse_handler(const Dynamic& reply) {
    if (isDisposed()) return;
    MurroError::info("Login to Game SUCCESSFUL");
    if (_was_generator) kill();
    Session::initIdentity(reply);
    Session::salt = reply["xml_hash"].toText();
    Session::contentVersion = reply["content_version"].toText();
    IUserAgreements* agreements = _core ? _core->getUserAgreements() : nullptr;
    if (GDPRFormat* privacy = agreements ? agreements->getDuePrivacyConsent() : nullptr) {
        onGDPRProblem.dispatch(privacy, 0);
        return;
    }
    onSuccessLogin.dispatch(0);
    onSuccessLoginRequest.dispatch();
}

void DataManager::loginFailedHandler(const Dynamic& reply) {
    if (isDisposed()) return;
    _holdsActions = false;                     // he stays who he was
    // The number decides who hears of the failure. Wrong input and refused sessions go back to the
    // login form's listeners with the whole reply, a conflict of accounts has its own signal, and
    // every other code becomes an error message through _core.
    int code = ReflectUtil::stringToIntDef(reply["error_code"].toText(), 0);
    switch (code) {
    case PHP::ERROR_INVALID_EMAIL:
    case PHP::ERROR_SHORT_PASSWORD:
    case PHP::ERROR_USED_EMAIL:
    case PHP::ERROR_INVALID_INPUT:
    case PHP::CLIENT_INVALID_FB_SESSION:
    case PHP::CLIENT_APPLE_INVALID_LOGIN: onInvalidLogin.dispatch(reply); break;
    case PHP::CLIENT_ACCOUNT_CONFLICT: onLoginConflict.dispatch(reply); break;
    default:
        if (_core)
            _core->serverError(_core->getText(PHP::getErrorMsgFromErrorCode(code)),
                               "Error " + formatNumber(code) + " - " + reply["desc"].toText() + " player_id " +
                                   reply["player_id"].toText(),
                               code, reply["error_key"].toText());
    }
}

// The player's profile

void DataManager::initGenerator() {
    // The count is set here and not in callGenerator, which the retries call directly; set there,
    // it would start afresh each time and the retries would never end.
    _generator_retry_count = PROFILE_TRIES;
    callGenerator();
}

void DataManager::callGenerator() {
    if (_core) _core->setLoadingProgressStep("generator");
    // The empty handler stands where the login requests pass loginFailedHandler. Only a connection
    // error leads to another try.
    auto php = make<PHP>(this, "generator.php", bind(this, &DataManager::generatorReply), PHP::ReplyHandler(),
                         bind(this, &DataManager::callGenerator_ioError));
    php->variables["loading_time"] = formatNumber(std::floor(Clock::utcSeconds()));
    php->variables["cdn_version"] = _core ? _core->getCdnVersion(Session::contentVersion) : "0";
    php->variables["content_version"] = Session::contentVersion;
    php->callPHP();
}

// The count drops before it is tested. Starting at 4, the first three failures leave 3, 2 and 1
// and call again; the fourth leaves 0, which is logged and shown to the player.
void DataManager::callGenerator_ioError() {
    if (--_generator_retry_count > 0) {
        callGenerator();
        return;
    }
    Logstash::logError("io_error", "callGenerator_ioError", "", "io_error", "");
    if (_core) _core->serverError(_core->getText("MOB188"), "callGenerator_ioError");
}

void DataManager::generatorReply(const Dynamic& reply) {
    if (isDisposed()) return;
    std::string result = readText(reply["result"]);
    // Any result but "OK" ends the loading here without another try. The logged code is "1" for
    // "ERROR" and "2" for everything else, an empty result included.
    if (result != "OK") {
        MurroError::error("DataManager.generatorReply error", "result: " + result + " desc: " + reply["desc"].toText());
        std::string code = result == "ERROR" ? "1" : "2";
        MurroError::error("DataManager.generatorReply", "Profile loading failed! Code: " + code);
        return;
    }
    checkMandatoryParameters(GENERATOR_MANDATORY_PARAMETERS, reply, "generatorReply");
    // Kept in a field because finishGenerator takes no argument and may run seconds later, when
    // this reply is no longer at hand.
    _mainXml = reply;
    finishedQuests = readIntList(reply["quests_f"]);
    Session::initGenerator(reply);
    Session::setTester(reply["access"].toText() == "tester");
    _campState = readInt(reply["camp_set"]);
    _lastMine = readInt(reply["loc_id"]);
    _lastRegion = readInt(reply["region"]);
    // At this point the finished quests, camp, mine and region are set, but the settings, event
    // passes and tiered offers are not; finishGenerator reads those. Code behind profileArrived
    // mustn't count on them yet.
    if (_core) _core->profileArrived(reply);
    if (SystemUtil::instance().isWeakDevice())
        GTween::delay(WEAK_DEVICE_PAUSE, bind(this, &DataManager::finishGenerator));
    else finishGenerator();
}

// On a weak device this runs three seconds after the profile came, and the manager may have been
// disposed meanwhile, hence the second check.
void DataManager::finishGenerator() {
    if (isDisposed()) return;
    const Dynamic& xml = _mainXml;
    _paymentCount = readInt(xml["payment_count"]);
    unload_pot_recipe_log = readInt(xml["unload_pot_recipe_log"]);
    // A new whole-number setting needs only a line in this table. Each field is overwritten on
    // every profile, so nothing is left from the player before.
    for (auto [key, field] : std::initializer_list<std::pair<const char*, int*>>{
             {"config_id", &config_id},
             {"config_intro_video_log", &config_intro_video_log},
             {"config_disable_strict_flag", &config_disable_strict_flag},
             {"config_campswitch_recipe_force", &config_campswitch_recipe_force},
             {"config_payment_old", &config_payment_old},
             {"config_stamina_log", &config_stamina_log},
             {"config_pack_server_api", &config_pack_server_api},
             {"config_pack_disable_cooldown_log", &config_pack_disable_cooldown_log},
             {"partner_reward_gems", &partner_reward_gems},
             {"tessaly_promo_reward_gems", &tessaly_promo_reward_gems},
             {"news_popup", &news_popup},
             {"server_midnight", &_server_midnight}})
        *field = readInt(xml[key]);
    for (auto [key, field] : std::initializer_list<std::pair<const char*, std::string*>>{
             {"news_popup_img", &news_popup_img},
             {"news_popup_txt", &news_popup_txt},
             {"news_popup_materials", &news_popup_materials},
             {"news_popup_txt_materials", &news_popup_txt_materials},
             {"news_popup_txt_experience", &news_popup_txt_experience}})
        *field = readText(xml[key]);

    Dynamic finder = xml["tile_finder"];
    finder_last_time = readInt(finder["last_use_date"]);
    // Cleared first because the split is skipped for an empty text, and the old places would
    // otherwise stay. "3,7" gives the two entries "3" and "7".
    finder_locations.clear();
    if (std::string places = readText(finder["locations"]); !places.empty()) finder_locations = split(places, ",");

    eventPassUnclaimedPopupFlag = readText(xml["eventpass_unclaimed_popup"]) == "1";
    _eventPassList.clear();
    std::vector<Dynamic> passes = readList(xml["event_pass"]);
    // A profile can also carry a single pass in its own fields. If the list is empty and
    // eventpass_id isn't 0, the whole profile stands in as the only pass, and the loop below reads
    // the same keys from it.
    if (passes.empty() && readInt(xml["eventpass_id"]) != 0) passes = {xml};
    // createEventPassData runs first and makes the pass from its id, experience and premium state;
    // parseEventPassRewards then receives that same object along with the source node.
    for (const Dynamic& pass : passes)
        parseEventPassRewards(pass, *createEventPassData(readInt(pass["eventpass_id"]), readInt(pass["eventpass_xp"]),
                                                         readInt(pass["eventpass_premium"])));
    boughtTieredOffers = readIntList(xml["bought_tiers"]);
    viewedTieredOffers = readIntList(xml["viewed_tiers"]);
    std::string error, custom = readText(xml["override"]);
    // The overrides may come as an object, which is used as it is, or as a JSON text, which is
    // parsed. An empty text gives an empty value, so overrides from an earlier profile don't
    // linger.
    _customConfigValues = xml["override"].isObject() ? xml["override"]
                          : custom.empty()           ? Dynamic()
                                                     : Dynamic::fromJson(custom, &error);

    // Comes after the fields above are filled, so a feature can rely on them while it loads. Empty
    // entries are skipped.
    for (auto& [name, feature] : _featureData)
        if (feature) callMethod(*feature, "loadInitialData", {xml});
    ServerTime::addTimerTicker(bind(this, &DataManager::flushTicker));
    onGeneratorReply.dispatch();
    // Set after the dispatch, so a listener of onGeneratorReply that starts a login during a first
    // load is still treated as if no game were running.
    _was_generator = true;
}
