#include "game/people/teams/TeamsManager.h"
#include "base/Numbers.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/people/chat/TeamChat.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include <algorithm>

static constexpr int UNKNOWN_MEMBER_LOGO = 32;

// Start

void TeamsManager::init(Core* core) {
    _core = core;
    _serverApi = core->getBackendManagers()->getServerApi();
    _dataManager = core->getDataManager();
    _teamChat = make<TeamChat>(core);
    _teamDataHandler = make<TeamDataHandler>(core, this);
    _teamDataHandler->getCurrentPlayerParsedCallback().add(bind(this, &TeamsManager::continueInit));
    _dataManager->onTeamResetCallback.add(bind(this, [this](const std::string&) { resetScreen(); }));
    getCurrentPlayer();
}

void TeamsManager::continueInit() {
    _teamDataHandler->getCurrentPlayerParsedCallback().remove(bind(this, &TeamsManager::continueInit));
    if (_currentPlayer) _teamChat->startOfTheAppTeamChatInit();
    ConfigsLoaderCSV& configs = *_core->getLoadersManager()->getConfigsLoader();
    _teamMinLevel = configs.getTeamsMinLevel();
    _maxMemebers = configs.getTeamsMemberLimit();
    _listOfPossibleTeamPictureIDs = configs.getTeamsLogoGraphics();
    _listOfPossiblePlayerPictureIDs = configs.getTeamsPlayerLogoGraphics();
    _creationCost = configs.getTeamsCreationPrice();
    _joinCooldown = configs.getTeamsJoinCooldown();
}

void TeamsManager::resetScreen() {
    if (_core->getActiveScreen() != ScreenType::TEAM) return;
    _teamDataHandler->getCurrentPlayerParsedCallback().removeAll();
    _teamDataHandler->getCurrentPlayerParsedCallback().add(bind(this, &TeamsManager::continueResetScreen));
    _currentPlayerTeam = nullptr;
    getCurrentPlayer();
}

void TeamsManager::continueResetScreen() {
    _teamDataHandler->getCurrentPlayerParsedCallback().remove(bind(this, &TeamsManager::continueResetScreen));
    _teamChat->resetRoom();
    _core->getScreenManager()->resetActiveScreen();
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
    return leftAt ? std::max(0, leftAt + _joinCooldown - truncToInt(ServerTime::getTimestamp())) : 0;
}

// Questions to the server

void TeamsManager::getCurrentPlayer() {
    if (!_teamDataHandler->canRequestCurrentPlayer) return;
    _teamDataHandler->canRequestCurrentPlayer = false;
    _serverApi->getMyPlayerAndTeam(bind(_teamDataHandler.get(), &TeamDataHandler::parseMyDataFromServer));
}

void TeamsManager::getCurrentPlayerTeam(const Callback<TeamDef*>& callback) {
    _teamDataHandler->getCurrentPlayerTeamParsedCallback().addOnce(callback);
    _serverApi->getMyPlayerAndTeam(bind(_teamDataHandler.get(), &TeamDataHandler::parseMyDataFromServer));
}

void TeamsManager::getMyApplications(const Callback<>& callback) {
    if (_currentPlayerTeam) return;
    _teamDataHandler->getMyApplicationsRetrievedCallback().addOnce(callback);
    _serverApi->getMyApplications(bind(_teamDataHandler.get(), &TeamDataHandler::parseMyApplications));
}

void TeamsManager::getMyInvites(const TeamsCallback& callback) {
    if (_currentPlayerTeam) return;
    _teamDataHandler->getMyInvitesRetrievedCallback().addOnce(callback);
    _serverApi->getMyInvites(bind(_teamDataHandler.get(), &TeamDataHandler::parseMyInvites));
}

void TeamsManager::getInvitesSentByMyTeam() {
    if (!_currentPlayerTeam) return;
    _teamDataHandler->getInvitesRetrievedCallback().addOnce(bind(this, [this](const std::vector<int>& playerIds) {
        _invitesSentByMyTeamRetrievedCallback.dispatch(playerIds);
    }));
    _serverApi->getInvites(_currentPlayerTeam->teamId, bind(_teamDataHandler.get(), &TeamDataHandler::parseInvites));
}

void TeamsManager::getTeamById(int teamId, const Callback<TeamDef*>& callback) {
    _teamDataHandler->getTeamByIdCallback().addOnce(callback);
    _serverApi->getTeamDetail(teamId, bind(_teamDataHandler.get(), &TeamDataHandler::parseTeamDataByIdFromServer));
}

void TeamsManager::getRecommendedTeams(const TeamsCallback& callback) {
    _teamDataHandler->getRecommendedTeamsCallback().addOnce(callback);
    _serverApi->getRecommendedTeams(
        bind(_teamDataHandler.get(), &TeamDataHandler::parseRecommendedTeamsDataFromServer));
}

void TeamsManager::searchTeam(const std::string& text, const TeamsCallback& callback) {
    _teamDataHandler->getSearchTeamCallback().addOnce(callback);
    _serverApi->searchForTeam(text,
                              bind(_teamDataHandler.get(), &TeamDataHandler::parseRecommendedTeamsDataFromServer));
}

void TeamsManager::getLeaderboardTeams(const std::string& country,
                                       const Callback<const std::vector<Ref<TeamDef>>&, int>& callback) {
    _teamDataHandler->getLeaderboardTeamsCallback().addOnce(callback);
    _serverApi->getTeamLeaderboard(country,
                                   bind(_teamDataHandler.get(), &TeamDataHandler::parseLeaderboardTeamsDataFromServer));
}

void TeamsManager::getLeaderboardMembers(const std::string& country,
                                         const Callback<const std::vector<Ref<TeamPlayerDef>>&, int>& callback) {
    _teamDataHandler->getLeaderboardMembersCallback().addOnce(callback);
    _serverApi->getTeamMembersLeaderboard(
        country, bind(_teamDataHandler.get(), &TeamDataHandler::parseLeaderboardMembersDataFromServer));
}

// He has been removed from his team

void TeamsManager::handleBeingKicked() {
    if (_currentPlayerTeam) _leaveCurrentTeamCallback.dispatch();
    leavingSteps();
    _wasKicked = true;
    if (_core->getActiveScreen() == ScreenType::TEAM) showNotificationPopup();
}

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
    _core->getPopupManager()->showDialog("TeamMinipopup", data, {.alwaysOnTop = true, .delay = 1});
}

void TeamsManager::dispose_protected() {
    if (_teamChat) _teamChat->dispose();
    if (_teamDataHandler) _teamDataHandler->dispose();
    GameManagerInstance::dispose_protected();
}
