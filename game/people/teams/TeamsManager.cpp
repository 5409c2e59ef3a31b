#include "game/people/teams/TeamsManager.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/people/chat/TeamChat.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/people/teams/screens/TeamMinipopup.h"
#include "game/screens/Greeting.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

static constexpr int UNKNOWN_MEMBER_LOGO = 32;
static constexpr double ASKS_AGAIN = 10; // seconds

// Start

void TeamsManager::init(Core* core) {
    _core = core;
    _serverApi = core->getBackendManagers()->getServerApi();
    _dataManager = core->getDataManager();
    ConfigsLoaderCSV& configs = *core->getLoadersManager()->getConfigsLoader();
    _teamMinLevel = configs.getTeamsMinLevel();
    _maxMemebers = configs.getTeamsMemberLimit();
    _listOfPossibleTeamPictureIDs = configs.getTeamsLogoGraphics();
    _listOfPossiblePlayerPictureIDs = configs.getTeamsPlayerLogoGraphics();
    _creationCost = configs.getTeamsCreationPrice();
    _joinCooldown = configs.getTeamsJoinCooldown();
    _teamChat = make<TeamChat>(core);
    _teamDataHandler = make<TeamDataHandler>(core, this);
    _dataManager->onTeamResetCallback.add(bind(this, [this](const std::string&) { resetScreen(); }));
    _memberNameEditSuccess.add(bind(this, [this] { _isRenaming = false; }));
    _memberNameEditFail.add(bind(this, &TeamsManager::memberNameFailed));
    _teamCreateFail.add(bind(this, [this](const std::string& reason) { teamFailed("GUI3367", reason); }));
    _teamEditFail.add(bind(this, [this](const std::string& reason) { teamFailed("GUI3365", reason); }));
    getCurrentPlayer();
}

/// What is on its way now may have been written before the change.
void TeamsManager::resetScreen() {
    ++_changes;
    if (_core->getActiveScreen() == ScreenType::TEAM && !std::exchange(_mustReset, true))
        _resetTeam = _currentPlayerTeam ? _currentPlayerTeam->teamId : 0;
    getCurrentPlayer();
}

/// Who is still in his team goes on reading, writing and answering.
void TeamsManager::continueResetScreen() {
    if (!std::exchange(_mustReset, false) || (_currentPlayerTeam ? _currentPlayerTeam->teamId : 0) == _resetTeam)
        return;
    _teamChat->resetRoom();
    if (_core->getActiveScreen() == ScreenType::TEAM) _core->getScreenManager()->resetActiveScreen();
}

// Questions

TeamPlayerDef* TeamsManager::findMember(int playerId) const {
    if (_currentPlayerTeam)
        for (const Ref<TeamPlayerDef>& player : _currentPlayerTeam->teamPlayers)
            if (player->playerId == playerId) return player;
    return nullptr;
}

bool TeamsManager::currentPlayerIsLeaderOfPlayerTeamById(int playerId) const {
    return currentPlayerIsLeader() && findMember(playerId);
}

bool TeamsManager::currentPlayerCanInvite() const {
    if (!_currentPlayerTeam || _currentPlayerTeam->memberCount >= _maxMemebers) return false;
    return _currentPlayerTeam->isOpen || currentPlayerIsLeader();
}

bool TeamsManager::invitationCanBeCanceled(int playerId) const {
    return _teamDataHandler && _teamDataHandler->playerWasInvitedToMyTeam(playerId);
}

std::string TeamsManager::getTeamMemberNameById(const std::string& id) const {
    const TeamPlayerDef* member = findMember(parseInt(id).value_or(0));
    return member ? member->playerName : "";
}

int TeamsManager::getTeamMemberLogoById(const std::string& id) const {
    const TeamPlayerDef* member = findMember(parseInt(id).value_or(0));
    return member ? member->playerPictureId : UNKNOWN_MEMBER_LOGO;
}

int TeamsManager::joinCooldownRemainingTime(int leftAt) const {
    return leftAt ? std::max(0, leftAt + _joinCooldown - ServerTime::now()) : 0;
}

// Questions to the server

Callback<> TeamsManager::inSession(const Callback<>& callback) {
    return bind(this, [this, callback] {
        if (_core) callback();
    });
}

void TeamsManager::getCurrentPlayer() {
    if (!_teamDataHandler->canRequestCurrentPlayer) return;
    _asksAgain.stop();
    _teamDataHandler->canRequestCurrentPlayer = false;
    auto read = [this, changes = _changes, gifts = _teamDataHandler->getGifts().now()](const Dynamic& reply) {
        myDataRetrieved(reply, changes, gifts);
    };
    _serverApi->getMyPlayerAndTeam(answer(read), inSession(bind(this, &TeamsManager::myDataFailed)));
}

/// An answer to a question that was asked before he changed something would take the change back.
void TeamsManager::myDataRetrieved(const Dynamic& reply, int changes, int gifts) {
    _teamDataHandler->canRequestCurrentPlayer = true;
    if (isChanging()) {
        _mustAsk = true;
        return;
    }
    if (changes != _changes) return getCurrentPlayer();
    // a newcomer's answer has no records; an empty list says nothing of him
    if (reply.has("records") && readList(reply["records"]).empty()) {
        MurroError::warning("TeamDataHandler.parseMyDataFromServer", "records is empty");
        return myDataFailed();
    }
    _isKnown = true;
    _teamDataHandler->parseMyDataFromServer(reply, gifts);
    if (_currentPlayerTeam) _teamChat->startOfTheAppTeamChatInit();
    continueResetScreen();
}

/// Until he is known he can't do anything here. Afterwards the next visit asks again.
void TeamsManager::myDataFailed() {
    _teamDataHandler->canRequestCurrentPlayer = true;
    if (!_isKnown || _mustReset) _asksAgain = GTween::delay(ASKS_AGAIN, bind(this, &TeamsManager::getCurrentPlayer));
}

void TeamsManager::settle() {
    ++_changes;
    if (!isChanging() && std::exchange(_mustAsk, false)) getCurrentPlayer();
}

void TeamsManager::setCurrentPlayerTeam(TeamDef* team) {
    if (!team && _currentPlayerTeam) _teamChat->handleTeamExit();
    _currentPlayerTeam = team;
}

void TeamsManager::getChatInfo(bool withDonations, const Callback<>& answered, const Callback<>& failed) {
    if (!_currentPlayerTeam) return failed();
    auto read = [this, withDonations, answered, failed, gifts = _teamDataHandler->getGifts().now(), changes = _changes,
                 team = _currentPlayerTeam->teamId](const Dynamic& reply) {
        if (!_currentPlayerTeam || _currentPlayerTeam->teamId != team) return answered(); // he has left it since
        if (isChanging() || changes != _changes) return failed(); // it may not know yet whom he has answered
        if (withDonations) _teamDataHandler->parseChatInfoAndDonations(reply, gifts);
        else _teamDataHandler->parseChatInfoWithoutDonations(reply, gifts);
        answered();
    };
    _serverApi->getChatInfo(formatNumber(_currentPlayerTeam->teamId), answer(read), inSession(failed));
}

void TeamsManager::getMyApplications(const Callback<>& callback) {
    if (_currentPlayerTeam) return;
    auto read = [this, callback](const Dynamic& reply) {
        _teamDataHandler->parseMyApplications(reply);
        callback();
    };
    _serverApi->getMyApplications(answer(read), {});
}

void TeamsManager::getMyInvites(const TeamsCallback& callback, const Callback<>& failed) {
    if (_currentPlayerTeam) return;
    auto read = [this, callback](const Dynamic& reply) { callback(_teamDataHandler->parseMyInvites(reply)); };
    _serverApi->getMyInvites(answer(read), inSession(failed));
}

void TeamsManager::getInvitesSentByMyTeam() {
    if (!_currentPlayerTeam) return;
    auto read = [this](const Dynamic& reply) {
        _invitesSentByMyTeamRetrievedCallback.dispatch(_teamDataHandler->parseInvites(reply));
    };
    _serverApi->getInvites(_currentPlayerTeam->teamId, answer(read), {});
}

void TeamsManager::getTeamById(int teamId, const Callback<TeamDef*>& callback, const Callback<>& failed) {
    auto read = [callback, failed](const Dynamic& reply) {
        if (Ref<TeamDef> team = TeamDataHandler::parseTeamDataByIdFromServer(reply)) callback(team);
        else failed();
    };
    _serverApi->getTeamDetail(teamId, answer(read), inSession(failed));
}

void TeamsManager::getRecommendedTeams(const TeamsCallback& callback, const Callback<>& failed) {
    auto read = [callback](const Dynamic& reply) {
        callback(TeamDataHandler::parseRecommendedTeamsDataFromServer(reply));
    };
    _serverApi->getRecommendedTeams(answer(read), inSession(failed));
}

void TeamsManager::searchTeam(const std::string& text, const TeamsCallback& callback, const Callback<>& failed) {
    auto read = [callback](const Dynamic& reply) {
        callback(TeamDataHandler::parseRecommendedTeamsDataFromServer(reply));
    };
    _serverApi->searchForTeam(text, answer(read), inSession(failed));
}

void TeamsManager::getLeaderboardTeams(const std::string& country, const TeamBoardCallback& callback,
                                       const Callback<>& failed) {
    auto read = [callback](const Dynamic& reply) {
        auto board = TeamDataHandler::parseLeaderboardTeamsDataFromServer(reply);
        callback(board.entries, board.rank);
    };
    _serverApi->getTeamLeaderboard(country, answer(read), inSession(failed));
}

void TeamsManager::getLeaderboardMembers(const std::string& country, const MemberBoardCallback& callback,
                                         const Callback<>& failed) {
    auto read = [callback](const Dynamic& reply) {
        auto board = TeamDataHandler::parseLeaderboardMembersDataFromServer(reply);
        callback(board.entries, board.rank);
    };
    _serverApi->getTeamMembersLeaderboard(country, answer(read), inSession(failed));
}

// He has been removed from his team

void TeamsManager::handleBeingKicked() {
    int leftAt = teamLeftAt(); // the server has told it, however long ago it was
    leavingSteps();
    if (leftAt) _currentPlayer->teamLeftAt = leftAt;
    _leaveCurrentTeamCallback.dispatch();
    _wasKicked = true;
    if (_core->getActiveScreen() == ScreenType::TEAM) showNotificationPopup();
}

static void greet(Core& core) { core.getGameManagers()->getTeamsManager()->showNotificationPopup(); }
static const Greeting::Register notices({.name = "team", .after = 7, .waits = false, .tell = greet});

void TeamsManager::showNotificationPopup() {
    if (_wasKicked) showKickedPopup();
}

void TeamsManager::showKickedPopup() {
    if (!_canShowKickedPopup) return;
    _canShowKickedPopup = _wasKicked = false;
    showNotice(LocalizationManager::trans("GUI3242"), LocalizationManager::trans("GUI3490"),
               bind(this, [this] { _canShowKickedPopup = true; }));
}

void TeamsManager::showNotice(const std::string& header, const std::string& text, const Callback<>& closed) {
    Dynamic data = Dynamic::object({{"headerText", header}, {"text", text}, {"singleButton", true}});
    if (closed) data.set("singleButtonHandler", closed);
    _core->getPopupManager()->showDialog<TeamMinipopup>(data, {.alwaysOnTop = true});
}

void TeamsManager::dispose_protected() {
    if (_teamChat) _teamChat->dispose();
    if (_teamDataHandler) _teamDataHandler->dispose();
    GameManagerInstance::dispose_protected();
}
