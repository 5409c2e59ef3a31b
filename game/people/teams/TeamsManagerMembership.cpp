#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/people/chat/TeamChat.h"
#include "game/people/teams/TeamDataHandler.h"
#include "game/people/teams/TeamsManager.h"
#include "game/people/teams/screens/TeamMinipopup.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "gui/text/GUITextLabel.h"
#include "gui/text/WrittenText.h"
#include <algorithm>

// Who belongs to a team, and who leads it.

static constexpr double AFTER_THE_ANSWER = 1; // seconds: the server's own copies agree then
// why it can't be done
static constexpr const char *TAKEN = "GUI3361", *NO_ANSWER = "CLMA07", *NO_LEADER = "TEAMLEADS";

static int getMyId() { return readInt(Session::getUid()); }

/// Why the name can't be had; "": it can.
static std::string readNameCheck(const Dynamic& reply) {
    std::vector<Dynamic> records = readList(reply["records"]);
    if (records.empty()) return NO_ANSWER;
    return records[0]["is_unique"].toBool() ? "" : TAKEN;
}

static Callback<> tellNoAnswer(TeamsManager* manager, TeamsManager::Failed& failed) {
    return bind(manager, [&failed] { failed.dispatch(NO_ANSWER); });
}

// The member profile

/// It becomes his when the server has confirmed it.
void TeamsManager::verifyFreePlayerName(const std::string& name, int logoId) {
    _creatingPlayer =
        make<TeamPlayerDef>(getMyId(), logoId, name, _core->getInventoryManager()->getLevel(), 0, "", 0, 0);
    _serverApi->checkTeamPlayerNameUnique(name, answer([this](const Dynamic& reply) { createNewTeamPlayer(reply); }),
                                          inSession(tellNoAnswer(this, _memberCreateFail)));
}

void TeamsManager::createNewTeamPlayer(const Dynamic& reply) {
    std::string problem = readNameCheck(reply);
    if (!problem.empty() || !_creatingPlayer) return _memberCreateFail.dispatch(problem);
    if (_currentPlayer || isChanging()) return; // an earlier check has made him one
    _dataManager->teamCreateMemeber(_creatingPlayer->playerName, _creatingPlayer->playerPictureId,
                                    awaited(bind(this, &TeamsManager::playerCreatedCallback)));
}

void TeamsManager::playerCreatedCallback(bool success, const std::string&, const std::string& country) {
    if (!success) return _memberCreateFail.dispatch(TAKEN);
    if (_creatingPlayer) _currentPlayer = std::exchange(_creatingPlayer, nullptr);
    if (!country.empty() && _currentPlayer) _currentPlayer->country = country;
    _memberCreateSuccess.dispatch();
}

void TeamsManager::editPlayerName(const std::string& name) {
    _isRenaming = true;
    _serverApi->checkTeamPlayerNameUnique(
        name, answer([this](const Dynamic& reply) { handleTeamPlayerNameUniqueWhileEditingResponse(reply); }),
        inSession(tellNoAnswer(this, _memberNameEditFail)));
}

/// He may have closed his card meanwhile, and hears of it all the same.
void TeamsManager::memberNameFailed(const std::string& reason) {
    _isRenaming = false;
    if (!reason.empty()) TeamMinipopup::showNotice(*_core, "GUI3360", reason);
}

void TeamsManager::handleTeamPlayerNameUniqueWhileEditingResponse(const Dynamic& reply) {
    std::string problem = readNameCheck(reply);
    if (!problem.empty() || !_currentPlayer) return _memberNameEditFail.dispatch(problem);
    editCurrentPlayerName(readText(readList(reply["records"])[0]["name"]));
}

void TeamsManager::editCurrentPlayerName(const std::string& name) {
    if (name.empty()) return _memberNameEditFail.dispatch(NO_ANSWER);
    bool isFree = _currentPlayer->canChangePlayerNameForFree;
    int price = _core->getLoadersManager()->getConfigsLoader()->getTeamsMemberNameChangePrice();
    if (!isFree && !checkGems(*_core, price)) return _memberNameEditFail.dispatch(""); // the gem store says why
    std::string before = std::exchange(_currentPlayer->playerName, name);
    Callback<bool> edited =
        awaited(bind(this, [this, before](bool success) { playerNameEditedCallback(success, before); }));
    if (isFree) _dataManager->teamEditMemeberNameFree(name, edited);
    else _dataManager->teamEditMemeberNamePaid(name, edited);
}

/// Somebody may have taken it since it was free.
void TeamsManager::playerNameEditedCallback(bool success, const std::string& before) {
    if (!success) {
        _currentPlayer->playerName = before;
        return _memberNameEditFail.dispatch(TAKEN);
    }
    int price = _core->getLoadersManager()->getConfigsLoader()->getTeamsMemberNameChangePrice();
    if (_currentPlayer->canChangePlayerNameForFree) _currentPlayer->canChangePlayerNameForFree = false;
    else if (!_core->getInventoryManager()->removeItem(ItemType::MATERIAL, ItemId::ITEM_GEM, price))
        MurroError::warning("TeamsManager.playerNameEditedCallback",
                            "Unable to remove " + formatNumber(price) + " gems for player name change");
    _memberNameEditSuccess.dispatch();
}

void TeamsManager::editPlayerLogo(int logoId, const Callback<>& done) {
    if (logoId < 1 || !_currentPlayer || _currentPlayer->playerName.empty()) return;
    _dataManager->teamEditMemeber(_currentPlayer->playerName, logoId, awaited(done));
    _currentPlayer->playerPictureId = logoId;
}

// Whom he may join

bool TeamsManager::canJoin(const TeamDef& team) const {
    return team.memberCount < _maxMemebers && _core->getInventoryManager()->getLevel() >= team.levelReq;
}

bool TeamsManager::isInvitedTo(const TeamDef& team) const {
    return std::ranges::any_of(getTeamDataHandler()->getInvitationsReceivedByMe(),
                               [&](const Ref<TeamDef>& other) { return other->teamId == team.teamId; });
}

// Founding and editing

void TeamsManager::verifyFreeTeamName(const std::string& name, const std::string& description, bool isOpen,
                                      int minLevel, int logoId, bool isEditing) {
    if (isEditing && !_currentPlayerTeam) return;
    if (!isEditing) {
        _creatingCurrentPlayerTeam = make<TeamDef>(0, logoId, name, description, 1, "", isOpen);
        if (_currentPlayer) _creatingCurrentPlayerTeam->setTeamPlayers({_currentPlayer});
    } else {
        _creatingCurrentPlayerTeam = _currentPlayerTeam->clone();
        _creatingCurrentPlayerTeam->teamName = name;
        _creatingCurrentPlayerTeam->teamDescription = description;
        _creatingCurrentPlayerTeam->isOpen = isOpen;
        _creatingCurrentPlayerTeam->teamPictureId = logoId;
    }
    _creatingCurrentPlayerTeam->levelReq = minLevel;
    if (isEditing && name == _currentPlayerTeam->teamName) return editTeamWithoutNameValidation();
    _serverApi->checkTeamNameUnique(name, answer([this, isEditing](const Dynamic& reply) {
                                        if (isEditing) editTeam(reply);
                                        else createTeam(reply);
                                    }),
                                    inSession(tellNoAnswer(this, isEditing ? _teamEditFail : _teamCreateFail)));
}

void TeamsManager::teamFailed(const char* header, const std::string& reason) {
    _creatingCurrentPlayerTeam = nullptr;
    if (!reason.empty()) TeamMinipopup::showNotice(*_core, header, reason);
}

void TeamsManager::createTeam(const Dynamic& reply) {
    std::string problem = readNameCheck(reply);
    if (!problem.empty() || !_creatingCurrentPlayerTeam) return _teamCreateFail.dispatch(problem);
    if (_currentPlayerTeam) return teamCreateRefused();
    if (_currentPlayerTryingToJoinTeam) return _teamCreateFail.dispatch(""); // one team is enough
    if (!_isNotInProcessOfJoinning) return; // it is being founded
    const TeamDef& team = *_creatingCurrentPlayerTeam;
    _isNotInProcessOfJoinning = false;
    _dataManager->teamCreate(team.teamName, team.teamDescription, team.isOpen, team.levelReq, team.teamPictureId,
                             bind(this, &TeamsManager::teamCreateSuccesfulWithDelay));
}

void TeamsManager::teamCreateSuccesfulWithDelay(int teamId) {
    GTween::delay(AFTER_THE_ANSWER, bind(this, [this, teamId] { teamCreateSuccesful(teamId); }));
}

void TeamsManager::teamCreateSuccesful(int teamId) {
    _isNotInProcessOfJoinning = true;
    settle();
    if (!_creatingCurrentPlayerTeam || !_currentPlayer) return;
    if (teamId < 1) return othersWereFaster(&TeamsManager::teamCreateRefused);
    _currentPlayer->isTeamLeader = true;
    _currentPlayerTeam = std::exchange(_creatingCurrentPlayerTeam, nullptr);
    _currentPlayerTeam->teamId = teamId;
    _core->getInventoryManager()->removeItem(ItemType::MATERIAL, ItemId::ITEM_COIN, _creationCost);
    _teamChat->joinTeamChatInit(_currentPlayerTeam);
    _teamCreateSuccess.dispatch();
}

void TeamsManager::othersWereFaster(void (TeamsManager::*tell)()) {
    _teamDataHandler->getCurrentPlayerParsedCallback().addOnce(bind(this, tell));
    getCurrentPlayer();
}

/// Somebody has taken the name, or a team has taken him in.
void TeamsManager::teamCreateRefused() {
    _teamCreateFail.dispatch(_currentPlayerTeam ? "" : TAKEN);
    if (_currentPlayerTeam) welcome();
}

void TeamsManager::editTeam(const Dynamic& reply) {
    if (std::string problem = readNameCheck(reply); !problem.empty()) return _teamEditFail.dispatch(problem);
    editTeamWithoutNameValidation();
}

void TeamsManager::editTeamWithoutNameValidation() {
    if (!_creatingCurrentPlayerTeam || !currentPlayerIsLeader()) return _teamEditFail.dispatch(NO_LEADER);
    _currentPlayerTeam = std::exchange(_creatingCurrentPlayerTeam, nullptr);
    const TeamDef& team = *_currentPlayerTeam;
    _dataManager->teamEdit(team.teamId, team.teamName, team.teamDescription, team.isOpen, team.levelReq,
                           team.teamPictureId, awaited(bind(this, [this](bool success) {
                               if (success) _teamEditSuccess.dispatch();
                               else _teamEditFail.dispatch(currentPlayerIsLeader() ? TAKEN : NO_LEADER);
                           })));
}

// Joining

void TeamsManager::joinTeam(TeamDef* team) {
    _isNotInProcessOfJoinning = false;
    _currentPlayerTryingToJoinTeam = team;
    _dataManager->teamJoin(team->teamId, bind(this, &TeamsManager::getMyNewTeamOnJoinWithDelay));
}

void TeamsManager::acceptInvitation(TeamDef* team) {
    _isNotInProcessOfJoinning = false;
    _currentPlayerTryingToJoinTeam = team;
    _dataManager->teamAcceptInvitation(team->teamId, bind(this, &TeamsManager::getMyNewTeamOnJoinWithDelay));
}

void TeamsManager::getMyNewTeamOnJoinWithDelay(bool success) {
    GTween::delay(AFTER_THE_ANSWER, bind(this, [this, success] { getMyNewTeamOnJoin(success); }));
}

void TeamsManager::getMyNewTeamOnJoin(bool success) {
    _isNotInProcessOfJoinning = true;
    settle();
    Ref<TeamDef> team = std::exchange(_currentPlayerTryingToJoinTeam, nullptr);
    if (!success || !team) return othersWereFaster(&TeamsManager::teamJoinRefused);
    _currentPlayerTeam = team;
    if (_currentPlayer) team->teamPlayers.push_back(_currentPlayer);
    ++team->memberCount;
    welcome();
    _teamChat->joinTeamChatInit(team);
    _teamJoinSuccess.dispatch();
    getCurrentPlayer(); // with its members
}

/// Another team has taken him in, or this one takes nobody any more.
void TeamsManager::teamJoinRefused() {
    if (_currentPlayerTeam) return welcome();
    showNotice(LocalizationManager::trans("GUI3493"), LocalizationManager::trans("GUI3494"));
    _failedToJoinTeamDueToTypeChange.dispatch();
}

void TeamsManager::welcome() {
    showNotice(LocalizationManager::trans("GUI3357"),
               LocalizationManager::trans("GUI3358") + "\n" + asWritten(cleanWritten(_currentPlayerTeam->teamName)));
}

void TeamsManager::requestJoinTeam(TeamDef* team) {
    if (!_currentPlayer) return;
    _dataManager->teamSendApplication(team->teamId);
    const TeamPlayerDef& me = *_currentPlayer;
    _teamDataHandler->requestJoinTeam(make<TeamJoinRequestDef>(getMyId(), ServerTime::now(), me.playerScore,
                                                               me.playerLevel, me.playerName, me.playerPictureId,
                                                               team->teamId, me.teamLeftAt));
}

void TeamsManager::rejectInvitation(TeamDef* team) {
    Ref<TeamDef> held = team;
    _teamDataHandler->rejectInvitation(team);
    _dataManager->teamRejectInvitation(team->teamId);
}

// Leaving

void TeamsManager::leavingSteps() {
    _currentPlayerTeam = nullptr;
    _teamChat->handleTeamExit();
    if (!_currentPlayer) return;
    _currentPlayer->isTeamLeader = false;
    _currentPlayer->teamLeftAt = ServerTime::now();
}

void TeamsManager::leaveCurrentTeam() {
    if (!_currentPlayerTeam) return; // he has been removed while he thought it over
    _isWaitingForServer = true;
    _dataManager->teamLeave(_currentPlayerTeam->teamId, bind(this, &TeamsManager::teamLeaveHandler));
    leavingSteps();
}

void TeamsManager::teamLeaveHandler() {
    _isWaitingForServer = false;
    settle();
    _leaveCurrentTeamCallback.dispatch();
}

void TeamsManager::deleteCurrentTeam() {
    if (!_currentPlayerTeam || !currentPlayerIsLeader()) return;
    _isWaitingForServer = true;
    _dataManager->teamDelete(_currentPlayerTeam->teamId, bind(this, &TeamsManager::teamDeleteHandler));
    leavingSteps();
}

void TeamsManager::teamDeleteHandler() {
    _isWaitingForServer = false;
    settle();
    _deleteCurrentTeamCallback.dispatch();
}

// Leading

void TeamsManager::invitePlayerHandler(int playerId) {
    if (!currentPlayerCanInvite()) return;
    _teamDataHandler->invitePlayer(playerId);
    _dataManager->teamSendInvitation(_currentPlayerTeam->teamId, playerId,
                                     bind(this, &TeamsManager::getInvitesSentByMyTeam));
}

void TeamsManager::cancelInvitation(int playerId) {
    if (!currentPlayerCanInvite()) return;
    _teamDataHandler->cancelInvitation(playerId);
    _dataManager->teamCancelInvitation(_currentPlayerTeam->teamId, playerId);
}

void TeamsManager::acceptJoinRequest(int playerId) {
    if (playerId < 1 || !_currentPlayerTeam || !currentPlayerIsLeader()) return;
    _dataManager->teamAcceptApplication(_currentPlayerTeam->teamId, playerId, awaited(bind(this, [this](bool success) {
                                            if (!success) _acceptJoinRequestFailedCallback.dispatch();
                                        })));
    _teamChat->acceptJoinRequest(playerId);
}

void TeamsManager::denyJoinRequest(int playerId) {
    if (playerId < 1 || !_currentPlayerTeam || !currentPlayerIsLeader()) return;
    _dataManager->teamRejectApplication(_currentPlayerTeam->teamId, playerId, awaited(Callback<>()));
    _teamChat->denyJoinRequest(playerId);
}

void TeamsManager::removePlayerFromTeam(int playerId) {
    Ref<TeamPlayerDef> member = findMember(playerId);
    if (!member) return;
    --_currentPlayerTeam->memberCount;
    _currentPlayerTeam->teamScore -= member->playerScore;
    _dataManager->teamKickMember(_currentPlayerTeam->teamId, playerId, awaited(Callback<>()));
    std::erase(_currentPlayerTeam->teamPlayers, member);
}

TeamPlayerDef* TeamsManager::transferLeadership(int playerId) {
    TeamPlayerDef* member = findMember(playerId);
    if (!member || !currentPlayerIsLeader() || playerId == getMyId()) return member;
    member->isTeamLeader = true;
    _dataManager->teamTransferLeadership(_currentPlayerTeam->teamId, playerId, awaited(Callback<>()));
    _currentPlayer->isTeamLeader = false;
    if (TeamPlayerDef* me = findMember(getMyId())) me->isTeamLeader = false;
    _teamDataHandler->forgetApplicationsToMyTeam();
    return member;
}

// Warnings that count down

void TeamsManager::onUpdateCreateWarningPopup(AbstractPopup* popup, GUITextLabel* label) {
    updateWarningPopup(popup, label, "GUI3501");
}
void TeamsManager::onUpdateJoinWarningPopup(AbstractPopup* popup, GUITextLabel* label) {
    updateWarningPopup(popup, label, "GUI3496");
}

void TeamsManager::updateWarningPopup(AbstractPopup* popup, GUITextLabel* label, const char* text) {
    int seconds = joinCooldownRemainingTime(teamLeftAt());
    if (seconds < 1) return _core->getPopupManager()->hideDialog(popup);
    if (label) label->setText(LocalizationManager::trans(text) + "\n" + LocalizationManager::formatTime(seconds));
}

void TeamsManager::onUpdateAcceptRequestWarningPopup(GUITextLabel* label, int seconds) {
    if (label) label->setText(LocalizationManager::trans("GUI3499") + "\n" + LocalizationManager::formatTime(seconds));
}
