/*
 * Builds the login requests, sends them and brings the game under the identity that the server
 * returns. The login methods fill a PHP request and end in askLogin, which makes it the current
 * one in `_login` and lets running or unsent work go first. A good reply fills Session and then,
 * through checkUserAgreements, leads to a consent, a download question or the final success; a bad
 * one goes to loginFailedHandler. The action queue is tied to this: it is killed when another
 * identity takes over and released when the login fails or is given up.
 */
#include "game/backend/login/Login.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/ReflectUtil.h"
#include "client/SystemUtil.h"
#include "client/capabilities/ICapabilities.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorage.h"
#include "engine/tween/GTween.h"
#include "game/backend/ActionQueue.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/IUserAgreements.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"
#include "game/backend/http/PHP.h"
#include "game/backend/http/UnsentPackets.h"
#include "game/backend/tracking/TimeTracking.h"
#include "host/services/ISoomlaAdQualityExtension.h"
#include "host/services/StaticNativeExtension.h"

namespace {

constexpr const char* RESPONSE = "DataManager.mobileLoginResponse_handler";

// Anything but the text `true` counts as false, a missing field included.
bool isTrue(const Dynamic& value) { return value.toText() == "true"; }

// An absent or empty text keeps the page as it was, which may be the one from an earlier login.
void replaceIfGiven(std::string& page, const Dynamic& given) {
    if (std::string text = readText(given); !text.empty()) page = text;
}

} // namespace

// A gap in any of these is logged, but only player_id and verification_key are needed to go on.
const std::vector<std::string> Login::LOGIN_MANDATORY_PARAMETERS = {"player_id", "xml_hash", "freshdesk_url",
                                                                    "verification_key"};

// Data and queue are held by reference and have to outlive this object; the core may be null and
// is tested before each use.
Login::Login(DataManager& data, ActionQueue& queue, IBackendCore* core) : _data(data), _queue(queue), _core(core) {}

// An answer may still arrive after this; the handlers then stop at isDisposed before they touch
// anything.
void Login::dispose_protected() {
    _login = nullptr;
    _core = nullptr;
    AbstractGameObject::dispose_protected();
}

// The request

Ref<PHP> Login::loginRequest(const std::string& action, const Callback<>& connectionErrorHandler) {
    auto php = make<PHP>(&_data, "mobile_index.php", bind(this, &Login::mobileLoginResponse_handler),
                         bind(this, &Login::loginFailedHandler), connectionErrorHandler);
    php->variables["action"] = action;
    return php;
}

void Login::sendLogin(PHP& php) {
    TimeTracking::startTrack(TimeTracking::TRACK_LOGIN, &_data);
    // Logged before device data and ids are added, so the entry holds just the action and what the
    // login method set itself.
    if (!SystemUtil::instance().isFakeLoginUsed()) trackLoginVariables(php);
    addLoginVariables(php);
    addDeviceIds(php);
    askLogin(php);
}

/// Who asks again no longer waits for the earlier answer.
void Login::askLogin(PHP& php) {
    if (_login) _login->dispose();
    _login = &php;
    // With a game running, its queue is finished first. Otherwise packets left from earlier are
    // sent, and if that fails the request ends in its own ioErrorHandler without having been sent.
    if (_data.wasGenerator()) _queue.finishThen(bind(&php, &PHP::callPHP));
    else UnsentPackets::send(bind(&php, &PHP::callPHP), bind(&php, &PHP::ioErrorHandler));
}

void Login::endLogin() {
    // `_login` is emptied before the disposal, so code that is called back during it no longer
    // finds the old request.
    if (Ref<PHP> given_up = std::exchange(_login, nullptr)) given_up->dispose();
    // The login is off, so the queue that was finished for its sake may work again.
    _queue.release();
}

void Login::guestLogin(const Callback<>& connectionErrorHandler) {
    // The temporary reference lasts until the end of this statement; by then askLogin has stored
    // the request in `_login`, which keeps it alive.
    sendLogin(*loginRequest("mobile_guest", connectionErrorHandler));
}

static void addPreferred(PHP& php, const std::string& player) {
    // An empty id is left out altogether and not sent as an empty variable.
    if (!player.empty()) php.variables["prefered_player_id"] = player;
}

void Login::portalLogin(const Callback<>& connectionErrorHandler, const std::string& login, const std::string& password,
                        const std::string& preferredLogin) {
    Ref<PHP> php = loginRequest("mobile_portal_login", connectionErrorHandler);
    php->variables["email"] = login;
    php->variables["password"] = password;
    addPreferred(*php, preferredLogin);
    sendLogin(*php);
}

void Login::facebookLogin(const Callback<>& connectionErrorHandler, const std::string& preferredLogin) {
    Ref<PHP> php = loginRequest("mobile_facebook", connectionErrorHandler);
    // Without a core the request is still sent, with an empty token, and it is up to the server to
    // refuse it.
    php->variables["access_token"] = _core ? _core->getSocialAccessToken() : "";
    addPreferred(*php, preferredLogin);
    sendLogin(*php);
}

void Login::appleLogin(const Callback<>& connectionErrorHandler, const std::string& jwtToken,
                       const std::string& preferredLogin) {
    Ref<PHP> php = loginRequest("mobile_apple", connectionErrorHandler);
    php->variables["jwt_token"] = jwtToken;
    addPreferred(*php, preferredLogin);
    sendLogin(*php);
}

/// Developers' way in; builds for the stores have no password for it.
void Login::fakeLogin(const Callback<>& connectionErrorHandler) {
    if (_core) _core->setLoadingProgressStep("login");
    // Uses another page and another reply handler, and goes to askLogin directly: time tracking,
    // the log entry and the device ids of sendLogin are left out.
    auto php = make<PHP>(&_data, "login.php", bind(this, &Login::fakeLoginResponse_handler),
                         bind(this, &Login::loginFailedHandler), connectionErrorHandler);
    if (Session::local) {
        php->variables["local"] = "1";
        php->variables["dev_id"] = "1";
        php->variables["dev_pass"] = Session::DEV_PASS;
        addLoginVariables(*php);
    }
    askLogin(*php);
}

void Login::trackLoginVariables(PHP& php) {
    std::vector<std::string> parts;
    for (const auto& [key, value] : php.variables) {
        // The values of these keys are masked, all others are logged in full, so a request that
        // gains another secret variable needs its key here.
        bool secret = key == "password" || key == "email" || key == "access_token" || key == "jwt_token";
        parts.push_back(key + " => " + (secret ? "*****" : value));
    }
    MurroError::info("Login: {" + join(parts, ", ") + "}");
}

// The device data is packed as one URL parameter string into a single variable, `device_info`. It
// is left out for the fake login and where no capabilities exist; step and language follow in both
// cases, provided there is a core.
void Login::addLoginVariables(PHP& php) {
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
    // An empty or one-letter language is not sent.
    if (std::string lang = _core->getLoginScreenLanguage(); lang.size() > 1) php.variables["game_lang"] = lang;
}

void Login::addDeviceIds(PHP& php) {
    // Without capabilities `device_id` is missing from the request, while `token_id` is sent in
    // any case.
    if (ICapabilities* device = Capabilities::instance()) php.variables["device_id"] = device->getUniqueDeviceId();
    php.variables["token_id"] = AuthDeviceId::getDeviceId();
}

// Its answer

void Login::mobileLoginResponse_handler(const Dynamic& reply) {
    if (isDisposed()) return;
    // An incomplete reply is not refused here: without xml_hash or freshdesk_url the login goes
    // on, only the message of success is left out.
    bool complete = checkMandatoryParameters(LOGIN_MANDATORY_PARAMETERS, reply, "mobileLogin");
    if (readText(reply["player_id"]).empty() || readText(reply["verification_key"]).empty()) {
        // Without them nothing that the player does would ever be saved.
        if (_core)
            _core->serverError(_core->getText("CLMA07"), "Login reply without player_id or verification_key", 0,
                               readText(reply["error_key"]));
        return;
    }
    if (complete) MurroError::info("Login to Game SUCCESSFUL");
    // Comes before the lines that change Session, so that the old queue ends while the old player
    // is still the current one.
    if (_data.wasGenerator()) _queue.kill(); // the game that still runs is the old player's
    Session::initIdentity(reply);
    Session::setUid(reply["player_id"].toText());
    Session::salt = reply["xml_hash"].toText();
    Session::contentVersion = reply["content_version"].toText();
    // Listeners find player, salt and content version already set, but the switches and pages
    // below still hold their former values.
    _data.onSuccessLoginRequest.dispatch();
    Session::isEligibleForFreeSkinOnStartup = isTrue(reply["show_character_select"]);
    // The two switches differ when missing: the character choice is then off, the zip definitions
    // are on.
    Session::loadDefinitionsFromZipEnabled = !reply.has("definitions_use_zip") || isTrue(reply["definitions_use_zip"]);
    replaceIfGiven(Session::FRESHDESK_URL, reply["freshdesk_url"]);
    replaceIfGiven(Session::EULA_URL, reply["eula_url"]);
    replaceIfGiven(Session::PRIVACY_POLICY_URL, reply["privacy_policy_url"]);
    replaceIfGiven(Session::WIKI_URL, reply["wiki_url"]);
    replaceIfGiven(Session::OTHER_GAME_URL, reply["other_game_url"]);

    IPersistentStorage* settings = PersistentStorage::getByKey("QV");
    bool logRequests = readInt(reply["request_log"]) == 1;
    // The stored setting is written only when the switch changes, not at each login.
    if (logRequests != Session::logRequestsEnabled) {
        if (settings) settings->storeString("log_htttp_requests", logRequests ? "true" : "false");
        Session::logRequestsEnabled = logRequests;
    }
    std::string lang = reply["lang"].toText();
    // Two characters are required: `en` becomes `EN`, while `eng` or nothing gives a warning and
    // leaves the language alone.
    if (lang.size() != 2) MurroError::warning(RESPONSE, "Unknown/none lang received: '" + lang + "'");
    else if (_core) _core->setLoginLanguage(toUpperCase(lang));
    if (_core) _core->loginAccepted(reply);

    std::string device = reply["device_id"].toText();
    // Without a valid device id the login stops here: the stored id stays as it was and none of
    // the closing signals is sent.
    if (!SystemUtil::isDeviceIDCorrect(device)) {
        MurroError::error(RESPONSE, "Mandatory parameter device_id in server response is missing/invalid=" + device +
                                        " Stored device_id=" + (settings ? settings->loadString("device_id", "") : ""));
        return;
    }
    if (settings) settings->storeString("device_id", device);
    StaticNativeExtension::instance().soomlaAdQualityExtension()->SetUserId(Session::getUid());
    // The server may be back since this login only, and whatever is asked under the new session ends the former one.
    Callback<> next = bind(this, [this, reply] { checkUserAgreements(reply); });
    // The same callback serves success and failure, so packets that cannot be delivered do not
    // block the login. The lambda holds its own copy of the reply, which is needed because sending
    // may outlast this call.
    UnsentPackets::send(next, next);
}

// Exactly one of three signals goes out, and the bonus travels with it. The format has to be set
// before the agreements are asked what is due, since they judge by this reply; without agreements
// the login succeeds at once.
void Login::checkUserAgreements(const Dynamic& reply) {
    int bonus = readInt(reply["paired_account_bonus"]);
    IUserAgreements* agreements = _core ? _core->getUserAgreements() : nullptr;
    if (agreements) agreements->setFormat(reply);
    GDPRFormat* privacy = agreements ? agreements->getDuePrivacyConsent() : nullptr;
    // The download is not even looked up while privacy consent is due, so the two questions never
    // come together.
    DownloadDataFormat* download = agreements && !privacy ? agreements->getDueDownloadConsent() : nullptr;
    if (privacy) _data.onGDPRProblem.dispatch(privacy, bonus);
    else if (download) _data.onDownloadProblem.dispatch(download, bonus);
    else _data.onSuccessLogin.dispatch(bonus);
}

// Takes just identity, salt and content version from the reply; uid, language, pages and device id
// are not touched.
void Login::fakeLoginResponse_handler(const Dynamic& reply) {
    if (isDisposed()) return;
    MurroError::info("Login to Game SUCCESSFUL");
    if (_data.wasGenerator()) _queue.kill();
    Session::initIdentity(reply);
    Session::salt = reply["xml_hash"].toText();
    Session::contentVersion = reply["content_version"].toText();
    IUserAgreements* agreements = _core ? _core->getUserAgreements() : nullptr;
    // With consent due, neither of the success signals below is sent from here.
    if (GDPRFormat* privacy = agreements ? agreements->getDuePrivacyConsent() : nullptr) {
        _data.onGDPRProblem.dispatch(privacy, 0);
        return;
    }
    _data.onSuccessLogin.dispatch(0);
    _data.onSuccessLoginRequest.dispatch();
}

void Login::loginFailedHandler(const Dynamic& reply) {
    if (isDisposed()) return;
    _queue.release(); // he stays who he was
    // A missing or unreadable code becomes 0 and ends in the default branch.
    int code = ReflectUtil::stringToIntDef(reply["error_code"].toText(), 0);
    // Wrong credentials and conflicts go to listeners together with the whole reply; other codes
    // are reported through the core as server errors.
    switch (code) {
    case PHP::ERROR_INVALID_EMAIL:
    case PHP::ERROR_SHORT_PASSWORD:
    case PHP::ERROR_USED_EMAIL:
    case PHP::ERROR_INVALID_INPUT:
    case PHP::CLIENT_INVALID_FB_SESSION:
    case PHP::CLIENT_APPLE_INVALID_LOGIN: _data.onInvalidLogin.dispatch(reply); break;
    case PHP::CLIENT_ACCOUNT_CONFLICT: _data.onLoginConflict.dispatch(reply); break;
    case PHP::CLIENT_EXPIRED_SESSION: // whoever he was is deleted: the same login would begin a new game under his name
        // The device is logged out first, then the fall into the default branch still reports the
        // error.
        if (_core) _core->deviceLoggedOut();
        [[fallthrough]];
    default:
        if (_core)
            _core->serverError(_core->getText(PHP::getErrorMsgFromErrorCode(code)),
                               "Error " + formatNumber(code) + " - " + reply["desc"].toText() + " player_id " +
                                   reply["player_id"].toText(),
                               code, reply["error_key"].toText());
    }
}

bool Login::checkMandatoryParameters(const std::vector<std::string>& names, const Dynamic& reply,
                                     const std::string& action) {
    std::string missing;
    // All names are gathered before the warning, so one entry tells the whole gap: without hash
    // and address it lists `xml_hash freshdesk_url`. An empty value counts as missing.
    for (const std::string& name : names)
        if (reply[name].toText().empty()) missing += name + " ";
    if (missing.empty()) return true;
    MurroError::warning("DataManager.checkMandatoryParameters", action + " - missing mandatory parameters: " + missing,
                        false);
    return false;
}
