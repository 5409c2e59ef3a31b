#include "game/people/chat/TeamChat.h"
#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamRequestsLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/people/chat/TeamChatExtension.h"
#include "game/people/chat/TeamChatMessageHelpRequest.h"
#include "game/people/chat/TeamChatMessageJoinRequest.h"
#include "game/people/chat/TeamChatMessageText.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/people/teams/TeamsManager.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

static constexpr double ANSWERED = 2, TRIES_AGAIN = 30; // seconds

static TeamsManager& getTeams(const Core* core) { return *core->getGameManagers()->getTeamsManager(); }
static std::string getKey(const TeamRequestAmountItemDef& request) {
    return formatNumber(request.id) + "|" + formatNumber(request.request_id) + "|" +
           formatNumber(request.requestedById);
}
static std::pair<std::string, std::string> getKey(const ChatMessageData& record) { return {record.type, record.k}; }

TeamChat::TeamChat(Core* core) : _core(core), _teamChatExtension(make<TeamChatExtension>()) {
    _teamChatExtension->onAuthorizationStateChanged.add(bind(this, &TeamChat::onChatAuthorizationStateChanged));
    _teamChatExtension->initialMessagesCallback.add(bind(this, &TeamChat::addInitialMessages));
    _teamChatExtension->newMessagesCallback.add(bind(this, &TeamChat::addChatMessages));
    _teamChatExtension->updatedMessagesCallback.add(bind(this, &TeamChat::addChatMessages));
    _teamChatExtension->olderMessagesCallback.add(bind(this, &TeamChat::addOlderMessages));
    _teamChatExtension->onMessageFailed.add(bind(this, [this](const std::string& text) {
        _unsent += (_unsent.empty() ? "" : " ") + text;
        _messageFailed.dispatch();
    }));
}

// Signing in

/// It may be called as often as one likes: what is done already, or under way, isn't done again.
void TeamChat::startOfTheAppTeamChatInit() {
    if (_isInitialized || _isAskingForToken || !getTeams(_core).getCurrentTeam()) return;
    if (isAuthenticated()) initializeChat("");
    else requestToken();
}

void TeamChat::requestToken() {
    _triesAgain.stop();
    _isAskingForToken = true;
    _core->getBackendManagers()->getServerApi()->getFirebaseToken(bind(this, &TeamChat::firebaseTokenRetrieved),
                                                                  bind(this, &TeamChat::tryAgain));
}

void TeamChat::firebaseTokenRetrieved(const Dynamic& reply) {
    _isAskingForToken = false;
    if (!_core) return; // the session ends
    std::string token = readText(reply["records"]["token"]);
    if (!token.empty()) return initializeChat(token);
    MurroError::warning("TeamChat.firebaseTokenRetrieved", "no firebase token retrieved");
    tryAgain();
}

void TeamChat::tryAgain() {
    _isAskingForToken = false;
    _triesAgain = GTween::delay(TRIES_AGAIN, bind(this, &TeamChat::startOfTheAppTeamChatInit));
}

void TeamChat::joinTeamChatInit(TeamDef*) {
    handleTeamExit();
    startOfTheAppTeamChatInit();
}

/// The device may still be signed in as somebody who played on it before.
void TeamChat::initializeChat(const std::string& token) {
    if (!getTeams(_core).getCurrentTeam()) return MurroError::info("TeamChat.initializeChat - current team is null!");
    std::vector<std::string> uid = split(_teamChatExtension->getUid(), "_");
    if (isAuthenticated() && !_teamChatExtension->isTokenSet() && (uid.size() < 2 || uid[1] != Session::getUid())) {
        logout();
        if (token.empty()) return requestToken();
    }
    if (!isAuthenticated()) _teamChatExtension->login(token);
    else if (!_isInitialized) initialize();
    _isAuthenticatedChanged.dispatch();
}

/// The service may say it more than once. A room that is open stays so.
void TeamChat::onChatAuthorizationStateChanged(const std::string& state) {
    if (!isAuthenticated()) _isInitialized = false;
    if (state == "authenticate_failed") tryAgain();
    if (isAuthenticated() && !_isInitialized) initializeChat("");
    else _isAuthenticatedChanged.dispatch();
}

bool TeamChat::isAuthenticated() const { return _teamChatExtension->isAuthenticated(); }
void TeamChat::logout() { _teamChatExtension->logout(); }

// The room

/// A new room tells its newest messages, however much was said since the last one was closed. Who still wants to join is
/// told anew, too. Requests for help stay: they know what he has got.
void TeamChat::initialize() {
    std::erase_if(_chatMessages, [](const auto& entry) {
        return entry.second->getChatMessageData()->type != TeamChatMessageType::HELP_REQUEST;
    });
    _teamChatExtension->removeRooms();
    _teamChatExtension->setRoomId("team_" + formatNumber(getTeams(_core).getCurrentTeam()->teamId) + "_general");
    _teamChatExtension->createRoomIfNotExists();
    _teamChatExtension->startListenForNewMessages();
    _isInitialized = true;
    _onInitialized.dispatch();
}

void TeamChat::join() {
    _isLookedAt = true;
    _teamChatExtension->join();
}

void TeamChat::leave() {
    _isLookedAt = false;
    _asksForOlderAgain = 0;
    _teamChatExtension->leave();
}

void TeamChat::sendMessage(const std::string& text) { _teamChatExtension->sendMessage(text); }

void TeamChat::handleTeamExit() {
    _teamChatExtension->leave();
    _teamChatExtension->removeRooms();
    _teamChatExtension->setRoomId("");
    _isInitialized = false;
    _asksForOlderAgain = 0;
    _triesAgain.stop();
    _chatMessages.clear();
    _unsent.clear();
}

void TeamChat::resetRoom() {
    handleTeamExit();
    if (getTeams(_core).getCurrentTeam()) startOfTheAppTeamChatInit();
}

// Messages

void TeamChat::addInitialMessages(const Records& records) {
    if (Messages added = merge(records); !added.empty()) _initialMessagesReceived.dispatch(added);
}

void TeamChat::addChatMessages(const Records& records) {
    if (Messages added = merge(records); !added.empty()) _newMessagesReceived.dispatch(added);
}

void TeamChat::askForOlderMessages() {
    constexpr double PATIENCE = 20; // seconds; nobody tells of a page that failed, nor of one that is empty
    ChatMessageKey oldest;
    size_t texts = 0;
    for (const auto& [key, message] : _chatMessages) {
        const ChatMessageData& data = *message->getChatMessageData();
        if (data.type == TeamChatMessageType::TEXT && (!texts++ || data.key < oldest)) oldest = data.key;
    }
    if (!texts || texts >= MAX_NUMBER_OF_MESSAGES || Clock::sinceStart() < _asksForOlderAgain) return;
    _asksForOlderAgain = Clock::sinceStart() + PATIENCE;
    _teamChatExtension->getOlderMessages(oldest);
}

void TeamChat::addOlderMessages(const Records& records) {
    _asksForOlderAgain = 0;
    if (Messages added = merge(records); !added.empty()) _olderMessagesReceived.dispatch(added);
}

TeamChat::Messages TeamChat::merge(const Records& records) {
    Messages added;
    for (const Ref<ChatMessageData>& record : records) {
        if (auto known = _chatMessages.find(getKey(*record)); known != _chatMessages.end()) {
            updateExistingChatMessage(known->second, record);
            continue;
        }
        if (record->requestData && record->requestData->current_progress >= record->requestData->amount) continue;
        Ref<TeamChatMessageBase> message;
        if (record->requestData) message = make<TeamChatMessageHelpRequest>(_core, record);
        else if (record->joinRequestData) message = make<TeamChatMessageJoinRequest>(_core, record);
        else {
            message = make<TeamChatMessageText>(_core, record);
            meet(*message);
        }
        _chatMessages[getKey(*record)] = message;
        added.push_back(message);
    }
    return added;
}

/// He may have come only now: then the server tells his name.
void TeamChat::meet(const TeamChatMessageBase& message) {
    std::string id = message.getSenderId();
    if (!message.isMine() && getTeams(_core).getTeamMemberNameById(id).empty() && _strangers.insert(id).second)
        getTeams(_core).getCurrentPlayer();
}

const TeamChat::Messages& TeamChat::getChatMessagesArray() {
    _chatMessagesSorted.clear();
    for (const auto& [key, message] : _chatMessages) _chatMessagesSorted.push_back(message);
    std::stable_sort(_chatMessagesSorted.begin(), _chatMessagesSorted.end(), [](const auto& a, const auto& b) {
        return a->getChatMessageData()->key < b->getChatMessageData()->key;
    });
    if (_chatMessagesSorted.size() > MAX_NUMBER_OF_MESSAGES)
        _chatMessagesSorted.erase(_chatMessagesSorted.begin(), _chatMessagesSorted.end() - MAX_NUMBER_OF_MESSAGES);
    return _chatMessagesSorted;
}

bool TeamChat::hasUnseenMessage() const { return _isInitialized && _teamChatExtension->hasUnseenMessage(); }

/// Requests come from the game server, whose clock is another one.
void TeamChat::setAllSeen() {
    if (!_isInitialized) return;
    ChatMessageKey latest;
    for (const auto& [key, message] : _chatMessages)
        if (message->getChatMessageData()->type == TeamChatMessageType::TEXT)
            latest = std::max(latest, message->getChatMessageData()->key);
    _teamChatExtension->setLastSeenMessage(latest);
    _teamChatExtension->saveLastSeen();
}

/// What team mates gave is only taken while he looks on. Until then the message stays as it was, so that the difference
/// is told again.
void TeamChat::updateExistingChatMessage(TeamChatMessageBase* message, ChatMessageData* record) {
    if (const TeamRequestAmountItemDef* request = record->requestData) {
        int difference = truncToInt(double(request->current_progress) -
                                    message->getChatMessageData()->requestData->current_progress);
        if (!difference) return;
        if (formatNumber(request->requestedById) == Session::getUid()) {
            if (!_isLookedAt) return;
            receiveItems(message, *request, difference);
        }
    }
    message->updateMessage(record);
    _messageDataChanged.dispatch(message, false);
    if (record->requestData && record->requestData->current_progress >= record->requestData->amount)
        _chatMessages.erase(getKey(*record));
}

void TeamChat::receiveItems(TeamChatMessageBase* message, const TeamRequestAmountItemDef& request, int amount) {
    TeamsManager& teams = getTeams(_core);
    TeamRequestsLoaderCSV& table = *_core->getLoadersManager()->getTeamRequestsLoader();
    ItemDef item{table.getObjectId(request.id), table.getType(request.id), 0, request.region_id};
    item.amount = teams.getTeamDataHandler()->takeProgress(item.type, item.object_id, amount);
    if (item.amount > 0)
        _playerReceivesItem.dispatch(teams.getHelpRequestMobileAssetById(request.id), message->getGuiElement(), item);
}

// Requests

Ref<ChatMessageData> TeamChat::createRecord(const std::string& key, const std::string& text, int createdAt) const {
    Ref<ChatMessageData> record = make<ChatMessageData>();
    record->k = key;
    record->text = text;
    record->uid = Session::getUid();
    record->roomId = _teamChatExtension->getRoomId();
    record->key.seconds = createdAt;
    return record;
}

Ref<ChatMessageData> TeamChat::createHelpRecord(TeamRequestAmountItemDef* request) const {
    Ref<ChatMessageData> record =
        createRecord(getKey(*request), _core->getLoadersManager()->getTeamRequestsLoader()->getName(request->id),
                     request->createdAt);
    record->requestData = request;
    record->type = TeamChatMessageType::HELP_REQUEST;
    return record;
}

void TeamChat::addHelpRequestToMessages(TeamRequestAmountItemDef* request) {
    addChatMessages({createHelpRecord(request)});
}

void TeamChat::removeHelpRequestFromMessages(TeamRequestAmountItemDef* request) {
    auto known = _chatMessages.find({TeamChatMessageType::HELP_REQUEST, getKey(*request)});
    if (known == _chatMessages.end()) return;
    Ref<TeamChatMessageBase> message = known->second;
    _chatMessages.erase(known);
    _messageDataChanged.dispatch(message, true);
}

bool TeamChat::playerAlreadyClickedOnRequest(const TeamRequestAmountItemDef* request) const {
    return _helpRequestsAlreadyDonated.contains(getKey(*request));
}

void TeamChat::addJoinRequestToMessages(TeamJoinRequestDef* request) {
    Ref<ChatMessageData> record = createRecord(
        formatNumber(request->playerId),
        LocalizationManager::trans("GUI3353") + ": " + LanguageFormat::number(request->score), request->createdAt);
    record->joinRequestData = request;
    record->type = TeamChatMessageType::JOIN_REQUEST;
    addChatMessages({record});
}

void TeamChat::acceptJoinRequest(int playerId) { closeJoinRequest(playerId, _joinRequestAccepted); }
void TeamChat::denyJoinRequest(int playerId) { closeJoinRequest(playerId, _joinRequestDenied); }

void TeamChat::closeJoinRequest(int playerId, const GCallback1<TeamChatMessageBase*>& signal) {
    auto found = std::find_if(_chatMessages.begin(), _chatMessages.end(), [playerId](const auto& entry) {
        const TeamJoinRequestDef* request = entry.second->getChatMessageData()->joinRequestData;
        return request && request->playerId == playerId;
    });
    if (found == _chatMessages.end()) return;
    Ref<TeamChatMessageBase> message = found->second;
    _chatMessages.erase(found);
    // the server knows the answer by then
    GTween::delay(ANSWERED, bind(&getTeams(_core), &TeamsManager::getCurrentPlayer));
    signal.dispatch(message);
}

void TeamChat::donateHelpRequestSent(int requestId) {
    auto found = std::find_if(_chatMessages.begin(), _chatMessages.end(), [requestId](const auto& entry) {
        const TeamRequestAmountItemDef* request = entry.second->getChatMessageData()->requestData;
        return request && request->request_id == requestId;
    });
    if (requestId < 0 || found == _chatMessages.end()) return;
    Ref<TeamChatMessageBase> message = found->second;
    _helpRequestsAlreadyDonated.insert(found->first.second);
    _chatMessages.erase(found);
    TeamRequestAmountItemDef& request = *message->getChatMessageData()->requestData;
    request.current_progress = truncToInt(double(request.current_progress) + request.donate);
    _helpRequestDonated.dispatch(message);
}

void TeamChat::dispose_protected() {
    _teamChatExtension->dispose();
    for (const auto& [key, message] : std::exchange(_chatMessages, {})) message->dispose();
    _chatMessagesSorted.clear();
    AbstractGameObject::dispose_protected();
}
