#include "game/backend/DataManager.h"
#include "client/ReflectUtil.h"
#include "engine/tween/GTween.h"
#include "game/backend/ActionQueue.h"
#include "game/backend/FeatureData.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/IVideoRewardsManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"
#include "game/backend/clientCommands/ClientCommandsManager.h"
#include "game/backend/http/PHP.h"
#include "game/backend/http/SessionEnd.h"
#include "game/backend/http/UnsentPackets.h"
#include "game/backend/login/Login.h"

DataManager::DataManager(IBackendCore* core)
    : _core(core), _queue(make<ActionQueue>(*this, core)), _login(make<Login>(*this, *_queue, core)),
      _profile(make<Profile>(*this, core)), _clientCommandsManager(make<ClientCommandsManager>(core)) {
    for (const FeatureData::Maker& make : FeatureData::makers()) _features.push_back(make(this));
    onGeneratorReply.add(bind(this, &DataManager::profileArrived)); // before all others
    SessionEnd::onEnded().add(bind(this, [this](int code, const Dynamic& reply) {
        // A login of his own ends the session, too, before its answer is here.
        if (wasGenerator() && !_queue->isLoggingIn()) handleErrorCodeFromServer(code, reply);
    }));
}

void DataManager::profileArrived() {
    for (const Ref<FeatureData>& feature : _features) feature->readProfile(getMainXml());
    _queue->start();
}

void DataManager::dispose_protected() {
    _clientCommandsManager->dispose();
    for (const Ref<FeatureData>& feature : _features) feature->dispose();
    _queue->dispose();
    _login->dispose();
    _profile->dispose();
    PHP::endAbandoned();
    _core = nullptr;
    AbstractGameObject::dispose_protected();
}

// Login

void DataManager::guestLogin(const Callback<>& lost) { _login->guestLogin(lost); }
void DataManager::portalLogin(const Callback<>& lost, const std::string& login, const std::string& password,
                              const std::string& preferredLogin) {
    _login->portalLogin(lost, login, password, preferredLogin);
}
void DataManager::facebookLogin(const Callback<>& lost, const std::string& preferredLogin) {
    _login->facebookLogin(lost, preferredLogin);
}
void DataManager::appleLogin(const Callback<>& lost, const std::string& jwtToken, const std::string& preferredLogin) {
    _login->appleLogin(lost, jwtToken, preferredLogin);
}
void DataManager::fakeLogin(const Callback<>& lost) { _login->fakeLogin(lost); }
void DataManager::endLogin() { _login->endLogin(); }

// Profile

void DataManager::setLastRegion(int region) {
    _profile->lastRegion = region;
    onRegionChange.dispatch();
}

int DataManager::getTutorialId() const { return ReflectUtil::stringToInt(getMainXml()["tutorial_def_id"].toText()); }
int DataManager::getGreenringVersion() const { return readInt(getMainXml()["greenring_version"]); }

// Queue

void DataManager::addTask(const DataStackTask& task, int sendTime) { _queue->addTask(task, sendTime); }
void DataManager::initSendingTime(int seconds) { _queue->initSendingTime(seconds); }
void DataManager::flush(bool force) { _queue->flush(force); }
void DataManager::sendEverything(double seconds) { _queue->sendEverything(seconds); }
void DataManager::endFollowUps() { _queue->endFollowUps(); }
bool DataManager::hasUnsent() const { return _queue->hasUnsent(); }
void DataManager::kill() { _queue->kill(); }
bool DataManager::switchServerFlush() { return _queue->switchServerFlush(); }
int DataManager::getLastSyncResponseTimestamp() const { return _queue->getLastSyncResponseTimestamp(); }

void DataManager::handleErrorCodeFromServer(int code, const Dynamic& response) {
    bool isBusy = code == PHP::CLIENT_TEAMS_SERVER_WARNING;
    // What isn't the server's answer, such as a hotel's login page, has refused nothing: the packet leaves once more when
    // the game starts anew, and counts once.
    bool isServers = response["error_code"].toText() != "CLMA07";
    _queue->stop(isServers && UnsentPackets::isRead(code));
    if (!_core) return;
    if (isBusy) {
        _core->errorTeamsServerWarning();
        if (!_queue->sendAgain()) _profile->askAgainSoon(); // the actions in it still count
    } else if (code == PHP::CLIENT_INVALID_VERSION || code == PHP::CLIENT_INCOMPATIBLE_CONTENT) {
        _core->errorNewServerVersion();
    } else {
        _core->serverError(_core->getText(PHP::getErrorMsgFromErrorCode(code)), response.toText(), code,
                           response["error_key"].toText());
    }
}

void DataManager::restartSoon() {
    kill();
    if (!_core) return;
    IBackendCore* core = _core;
    GTween::delay(2, bind(core, [core] { core->restart(); }));
}

void DataManager::logoutDevice_response() {
    Session::setUid("");
    if (!_core) return;
    _core->deviceLoggedOut();
    _core->restart();
}

// What the server tells by itself

void DataManager::setVideoRewardsManager(IVideoRewardsManager* manager) { _videoRewardsManager = manager; }
void DataManager::processClientCommands() { _clientCommandsManager->processStack(); }
