#include "game/backend/Profile.h"
#include "base/Clock.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/SystemUtil.h"
#include "client/log/Logstash.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/http/PHP.h"
#include "game/backend/http/UnsentPackets.h"
#include "game/backend/login/Login.h"
#include <algorithm>
#include <cmath>

static constexpr int PROFILE_TRIES = 4;
static constexpr double WEAK_DEVICE_PAUSE = 3; // seconds between its arrival and its reading
static constexpr double BUSY_PAUSE = 2; // seconds until a server that can't answer now is asked again

const std::vector<std::string> Profile::GENERATOR_MANDATORY_PARAMETERS = {
    "camp_set",      "loc_id",      "region",           "payment_count", "config_id",   "revenue",
    "last_payment",  "last_action", "currency",         "country",       "login_count", "gender",
    "payment_count", "cdn_root",    "payment_endpoint", "static_root"};

Profile::Profile(DataManager& data, IBackendCore* core) : _data(data), _core(core) {}

void Profile::dispose_protected() {
    _was_generator = false;
    _availableSkins.clear();
    _mainXml = {};
    _core = nullptr;
    AbstractGameObject::dispose_protected();
}

// Its coming

void Profile::initGenerator() {
    _generator_retry_count = PROFILE_TRIES;
    callGenerator();
}

void Profile::callGenerator() {
    if (_core) _core->setLoadingProgressStep("generator");
    auto php = make<PHP>(&_data, "generator.php", bind(this, &Profile::generatorReply), PHP::ReplyHandler(),
                         bind(this, &Profile::callGenerator_ioError));
    php->variables["loading_time"] = formatNumber(std::floor(Clock::utcSeconds()));
    php->variables["cdn_version"] = _core ? _core->getCdnVersion(Session::contentVersion) : "0";
    php->variables["content_version"] = Session::contentVersion;
    php->callPHP();
}

void Profile::callGenerator_ioError() {
    if (--_generator_retry_count > 0) {
        callGenerator();
        return;
    }
    Logstash::logError("io_error", "callGenerator_ioError", "", "io_error", "");
    if (_core) _core->serverError(_core->getText("MOB188"), "callGenerator_ioError");
}

void Profile::askAgainSoon() {
    if (!_was_generator) GTween::delay(BUSY_PAUSE, bind(this, &Profile::callGenerator_ioError));
}

void Profile::generatorReply(const Dynamic& reply) {
    if (isDisposed()) return;
    std::string result = readText(reply["result"]);
    if (result != "OK") {
        MurroError::error("DataManager.generatorReply error", "result: " + result + " desc: " + reply["desc"].toText());
        std::string code = result == "ERROR" ? "1" : "2";
        MurroError::error("DataManager.generatorReply", "Profile loading failed! Code: " + code);
        return;
    }
    UnsentPackets::endFormerSessions();
    Login::checkMandatoryParameters(GENERATOR_MANDATORY_PARAMETERS, reply, "generatorReply");
    _mainXml = reply;
    finishedQuests = readIntList(reply["quests_f"]);
    Session::initGenerator(reply);
    Session::setTester(reply["access"].toText() == "tester");
    campState = readInt(reply["camp_set"]);
    lastMine = readInt(reply["loc_id"]);
    lastRegion = readInt(reply["region"]);
    if (_core) _core->profileArrived(reply);
    if (SystemUtil::instance().isWeakDevice()) GTween::delay(WEAK_DEVICE_PAUSE, bind(this, &Profile::finishGenerator));
    else finishGenerator();
}

void Profile::finishGenerator() {
    if (isDisposed()) return;
    paymentCount = readInt(_mainXml["payment_count"]);
    partner_reward_gems = readInt(_mainXml["partner_reward_gems"]);
    _availableSkins = split(readText(_mainXml["skins"]), ",");
    std::string error, custom = readText(_mainXml["override"]);
    _customConfigValues = _mainXml["override"].isObject() ? _mainXml["override"]
                          : custom.empty()                ? Dynamic()
                                                          : Dynamic::fromJson(custom, &error);
    _data.onGeneratorReply.dispatch();
    _was_generator = true;
}

// Questions

namespace {

/// A server's value in the kind that the asker expects.
Dynamic fitTo(const Dynamic& value, const Dynamic& fallback) {
    if (fallback.isNull()) return value;
    if (fallback.isObject() || fallback.isArray()) return value.isObject() || value.isArray() ? value : fallback;
    if (value.isObject() || value.isArray() || value.isNull()) return fallback;
    if (fallback.isText()) return value.toText();
    if (fallback.isBool()) return value.toBool();
    if (fallback.isNumber()) return value.toDouble(fallback.toDouble());
    return value;
}

std::string plainText(const Dynamic& value) { return value.isNumber() || value.isText() ? readText(value) : ""; }

} // namespace

Dynamic Profile::getMainXmlValue(const std::string& key, const Dynamic& fallback) const {
    return _mainXml.has(key) ? fitTo(_mainXml[key], fallback) : fallback;
}

std::string Profile::getSegmentationBySegmentCollectionName(const std::string& name) const {
    for (const Dynamic& entry : readList(_mainXml["segmentation"]))
        if (entry.has("collection") && entry.has("segment") && plainText(entry["collection"]) == name)
            return plainText(entry["segment"]);
    return "";
}

std::optional<std::string> Profile::getConfigCustomValue(const std::string& loader, const std::string& name) const {
    Dynamic values = _customConfigValues[loader];
    if (isDisposed() || !values.has(name)) return std::nullopt;
    return values[name].toText();
}

bool Profile::isSkinAvailable(const std::string& skinId) const { return contains(_availableSkins, skinId); }

bool Profile::isQuestFinished(int questId) const { return contains(finishedQuests, questId); }

bool Profile::isQuestActive(int questId, int step) const {
    for (const Dynamic& quest : readList(_mainXml["quests_a"]))
        if (readInt(quest["def_id"]) == questId && (step == 0 || readInt(quest["step"]) >= step)) return true;
    return false;
}

void Profile::removeQuestFromActive(int questId) {
    Dynamic quests = _mainXml["quests_a"];
    for (int i = 0; quests.isArray() && i < quests.size(); ++i) {
        if (readInt(quests[i]["def_id"]) != questId) continue;
        quests.removeAt(i);
        return;
    }
}

double Profile::getServerNextMidnight() const {
    constexpr double DAY = 86400;
    double first = readInt(_mainXml["server_midnight"]), days = std::ceil((ServerTime::getTimestamp() - first) / DAY);
    return first + std::max(0.0, days) * DAY;
}
