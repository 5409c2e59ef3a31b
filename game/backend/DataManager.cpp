#include "game/backend/DataManager.h"
#include "base/Class.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/IVideoRewardsManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/clientCommands/ClientCommandsManager.h"
#include "game/backend/http/PHP.h"
#include <algorithm>
#include <cmath>

const std::vector<std::string> DataManager::LOGIN_MANDATORY_PARAMETERS = {"player_id", "xml_hash", "freshdesk_url",
                                                                          "verification_key"};
const std::vector<std::string> DataManager::GENERATOR_MANDATORY_PARAMETERS = {
    "camp_set",      "loc_id",      "region",           "payment_count", "config_id",   "revenue",
    "last_payment",  "last_action", "currency",         "country",       "login_count", "gender",
    "payment_count", "cdn_root",    "payment_endpoint", "static_root"};

DataManager::DataManager(IBackendCore* core) : _core(core), _clientCommandsManager(make<ClientCommandsManager>(core)) {
    for (const char* name : {"CookingEventDataManager", "TowerEventDataManager", "StoryPassDataManager"})
        if (const Class* feature = Class::find(name)) _featureData[name] = feature->create({Dynamic(this)});
}

void DataManager::dispose_protected() {
    _stack.clear();
    _enterCityCallback = _enterMineCallback = {};
    _clientCommandsManager->dispose();
    for (auto& [name, feature] : _featureData)
        if (feature) feature->dispose();
    _was_generator = false;
    _availableSkins.clear();
    _mainXml = {};
    disposeTimers();
    PHP::endAbandoned();
    _posts.clear();
    _login = nullptr;
    onSuccessLoginRequest.removeAll();
    ServerTime::removeTimerTicker(bind(this, &DataManager::flushTicker));
    _core = nullptr;
    AbstractGameObject::dispose_protected();
}

Object* DataManager::getFeatureData(const std::string& className) const {
    auto found = _featureData.find(className);
    return found != _featureData.end() ? found->second.get() : nullptr;
}

void DataManager::setVideoRewardsManager(IVideoRewardsManager* manager) { _videoRewardsManager = manager; }
void DataManager::processClientCommands() { _clientCommandsManager->processStack(); }
void DataManager::trc(const std::string& text) { MurroError::info(text); }

bool DataManager::checkMandatoryParameters(const std::vector<std::string>& names, const Dynamic& reply,
                                           const std::string& action) {
    std::string missing;
    for (const std::string& name : names)
        if (reply[name].toText().empty()) missing += name + " ";
    if (missing.empty()) return true;
    MurroError::warning("DataManager.checkMandatoryParameters", action + " - missing mandatory parameters: " + missing,
                        false);
    return false;
}

// The profile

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

Dynamic DataManager::getMainXmlValue(const std::string& key, const Dynamic& fallback) const {
    return _mainXml.has(key) ? fitTo(_mainXml[key], fallback) : fallback;
}

Dynamic DataManager::getCampValue(const std::string& key, const Dynamic& fallback) const {
    Dynamic camp = _mainXml["camp"];
    return camp.has(key) ? fitTo(camp[key], fallback) : fallback;
}

std::vector<Dynamic> DataManager::getCampNpcs() const { return readList(_mainXml["camp"]["npcs"]); }
int DataManager::getCampMaxChild() const { return readInt(_mainXml["camp"]["max_child"]); }
int DataManager::getTutorialId() const { return ReflectUtil::stringToInt(_mainXml["tutorial_def_id"].toText()); }
int DataManager::getGreenringVersion() const { return readInt(_mainXml["greenring_version"]); }

std::string DataManager::getSegmentationBySegmentCollectionName(const std::string& name) const {
    for (const Dynamic& entry : readList(_mainXml["segmentation"]))
        if (entry.has("collection") && entry.has("segment") && plainText(entry["collection"]) == name)
            return plainText(entry["segment"]);
    return "";
}

std::string DataManager::getAdsSegmentName() const {
    return getSegmentationBySegmentCollectionName("ironsource_significant_ecpm_segments");
}

std::optional<std::string> DataManager::getConfigCustomValue(const std::string& loader, const std::string& name) {
    Dynamic values = _customConfigValues[loader];
    if (isDisposed() || !values.has(name)) return std::nullopt;
    return values[name].toText();
}

bool DataManager::isSkinAvailable(const std::string& skinId) {
    if (_availableSkins.empty()) _availableSkins = split(readText(_mainXml["skins"]), ",");
    return std::find(_availableSkins.begin(), _availableSkins.end(), skinId) != _availableSkins.end();
}

bool DataManager::isQuestFinished(int questId) const {
    return std::find(finishedQuests.begin(), finishedQuests.end(), questId) != finishedQuests.end();
}

bool DataManager::isQuestActive(int questId, int step) const {
    for (const Dynamic& quest : readList(_mainXml["quests_a"]))
        if (readInt(quest["def_id"]) == questId && (step == 0 || readInt(quest["step"]) >= step)) return true;
    return false;
}

void DataManager::removeQuestFromActive(int questId) {
    Dynamic quests = _mainXml["quests_a"];
    for (int i = 0; quests.isArray() && i < quests.size(); ++i) {
        if (readInt(quests[i]["def_id"]) != questId) continue;
        quests.removeAt(i);
        return;
    }
}

void DataManager::setLastRegion(int region) {
    _lastRegion = region;
    onRegionChange.dispatch();
}

double DataManager::getServerNextMidnight() const {
    constexpr double DAY = 86400;
    double days = std::ceil((ServerTime::getTimestamp() - _server_midnight) / DAY);
    return _server_midnight + std::max(0.0, days) * DAY;
}

EventPassBackendData* DataManager::createEventPassData(int id, int xp, int premium) {
    auto record = std::make_unique<EventPassBackendData>();
    record->eventPassId = id;
    record->eventPassXp = xp;
    record->eventPassPremium = premium;
    _eventPassList.push_back(std::move(record));
    return _eventPassList.back().get();
}

EventPassBackendData* DataManager::getEventPassData(int id) {
    for (const auto& record : _eventPassList)
        if (record->eventPassId == id) return record.get();
    return nullptr;
}

void DataManager::parseEventPassRewards(const Dynamic& data, EventPassBackendData& record) {
    auto append = [&](const char* key, std::vector<int>& to) {
        std::vector<int> ids = readIntList(data[key]);
        to.insert(to.end(), ids.begin(), ids.end());
    };
    append("eventpass_rewards", record.eventPassClaimedRewards);
    append("eventpass_rewards_premium", record.eventPassClaimedPremiumRewards);
}
