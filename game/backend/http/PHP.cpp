#include "game/backend/http/PHP.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "client/Config.h"
#include "client/ReflectUtil.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include "engine/GDebug.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include <cmath>
#include <vector>

namespace {
constexpr int GOOD_LAG = 150; // milliseconds; such a reply may always set the clock
constexpr double CLOCK_TOLERANCE = 6; // seconds by which a slow reply must be ahead
constexpr const char* NAME = "PHP.completeHandler";

std::vector<Ref<PHP>>& running() {
    static auto* list = new std::vector<Ref<PHP>>;
    return *list;
}

} // namespace

PHP::PHP(DataManager* dataManager, const std::string& scriptName, const ReplyHandler& onFinish,
         const ReplyHandler& onErrorServer, const Callback<>& onErrorConnection)
    : _scriptName(scriptName), _dataManager(dataManager), onFinish(onFinish), onErrorServer(onErrorServer),
      onErrorConnection(onErrorConnection) {}

void PHP::callPHP() {
    std::string url = Session::path_server + _scriptName + "?rnd=" + formatNumber(Random::next()) + "&json";
    if (_scriptName != "synchronize.php") MurroError::info("PHP url: " + url);
    running().push_back(this);
    _loader = make<ExtendedLoaderLogic>(url, true);
    _loader->onLoaded().add(bind(this, &PHP::completeHandler));
    _loader->onFailed().add(bind(this, &PHP::ioErrorHandler));
    startlag = double(Clock::utcMilliseconds());
    variables["verification_key"] = Session::verification_key.empty() ? "null" : Session::verification_key;
    variables["player_id"] = Session::getUid().empty() ? "null" : Session::getUid();
    variables["client_version"] = Config::VERSION_NUMBER;
    for (const auto& [name, value] : variables) _loader->addParameter(name, value);
    _loader->addHeader("BC-PLATFORM", "mobile");
    _loader->request(true);
}

void PHP::completeHandler(ExtendedLoaderLogic* loader, const std::string& data) {
    lag = double(Clock::utcMilliseconds()) - startlag;
    std::string text = data;
    if (text.empty()) {
        if (_scriptName != "appsflyer.php") return dropped("loader.data is EMPTY for script: ");
        vars = Dynamic::object();
        onFinish(vars);
        return clearLoaderAndCallbacks();
    }
    if (text.starts_with("<script")) {
        size_t end = text.find("</script>");
        if (end == std::string::npos) return dropped("loader.data contains <script> but not </script>: ");
        text.erase(0, end + 9);
    }
    MurroError::network("\n=============================================\nRESPONSE:\n\n");
    MurroError::network(text);
    bool parsed = parse(text);
    setClock();
    if (parsed && vars["result"].toText() != "ERROR") {
        if (_dataManager) onFinish(vars);
        return clearLoaderAndCallbacks();
    }
    std::string desc = vars["desc"].isText() ? vars["desc"].toText() : "";
    MurroError::warning(NAME, _scriptName + " " + (desc.empty() ? vars.toText() : desc));
    int code = readErrorCode(parsed, text);
    if (DataManager* dataManager = _dataManager.get()) {
        if (onErrorServer) onErrorServer(vars);
        else dataManager->handleErrorCodeFromServer(code, vars);
    }
    clearLoaderAndCallbacks();
}

/// A reply cut to nothing is as good as none: whoever waits for it must hear of it, or the game stands still.
void PHP::dropped(const std::string& why) {
    GDebug::error("PHP.completeHandler " + why + _scriptName);
    ioErrorHandler();
}

bool PHP::parse(const std::string& text) {
    std::string error;
    vars = Dynamic::fromJson(text, &error);
    if (error.empty() && vars.isObject()) return true;
    if (error.empty()) error = "not an object";
    vars = Dynamic::object({{"result", "ERROR"}, {"error_code", "CLMA07"}});
    Logstash::logError(NAME, error + ", script: " + _scriptName + ", loader: " + getLimitedStringForTracking(text), "",
                       "", "");
    return false;
}

/// The clock follows the replies that were delayed least. Slower ones pull it forward, and back from where it can't be:
/// where a device's clock runs fast, all replies seem slow.
void PHP::setClock() {
    double time = vars.has("time") ? ReflectUtil::stringToFloat(vars["time"].toText()) : 0;
    if (std::isnan(time)) {
        MurroError::warning(NAME, "invalid time = '" + vars["time"].toText() + "'", false);
    } else if (time > 0) {
        if (lag <= lowest_ping || lag <= GOOD_LAG) {
            lowest_ping = truncToInt(lag);
            ServerTime::setTimestamp(time);
        } else if (double now = ServerTime::getTimestamp(), latest = time + lag / 1000;
                   now > latest + CLOCK_TOLERANCE) {
            ServerTime::setTimestamp(latest);
        } else if (time > now + CLOCK_TOLERANCE) {
            ServerTime::setTimestamp(time);
        }
    }
}

int PHP::readErrorCode(bool parsed, const std::string& text) {
    if (!parsed) return -1;
    std::string code = vars["error_code"].toText();
    if (!code.empty()) return ReflectUtil::stringToInt(code);
    if (vars["error_key"].toText().empty())
        MurroError::warning(NAME,
                            "Missing/empty error_code AND error_key for script: " + _scriptName +
                                " Data: " + getLimitedStringForTracking(text),
                            false);
    return -1;
}

void PHP::ioErrorHandler() {
    if (_dataManager) onErrorConnection();
    clearLoaderAndCallbacks();
}

void PHP::clearLoaderAndCallbacks() {
    onFinish = onErrorServer = {};
    onErrorConnection = {};
    if (_loader) _loader->dispose();
    _loader = nullptr;
    std::erase_if(running(), [this](const Ref<PHP>& call) { return call.get() == this; });
}

void PHP::endAbandoned() {
    for (const Ref<PHP>& call : std::vector<Ref<PHP>>(running()))
        if (!call->_dataManager) call->dispose();
}

void PHP::dispose_protected() {
    clearLoaderAndCallbacks();
    AbstractGameObject::dispose_protected();
}

std::string PHP::getErrorMsgFromErrorCode(int code) {
    switch (code) {
    case CLIENT_APPLICATION_OFFLINE: return "CLMA01";
    case CLIENT_PROFILE_DISABLED: return "CLMA02";
    case CLIENT_INVALID_SESSION: return "CLMA03";
    case CLIENT_EXPIRED_SESSION: return "CLMA04";
    case CLIENT_INVALID_VERSION:
    case CLIENT_INCOMPATIBLE_CONTENT: return "CLMA05";
    case CLIENT_FORBIDDEN_CONTENT: return "CLMA06";
    case ERROR_INVALID_EMAIL: return "MOB159";
    case ERROR_SHORT_PASSWORD: return "MOB160";
    case ERROR_USED_EMAIL: return "MOB161";
    case ERROR_INVALID_INPUT: return "MOB158";
    default: return "CLMA07";
    }
}

std::string PHP::getLimitedStringForTracking(const std::string& text) {
    if (text.size() < 5006) return text;
    return text.substr(0, 2500) + "\n...\n" + text.substr(text.size() - 2500);
}
