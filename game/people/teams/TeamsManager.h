#pragma once
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"
#include "game/backend/records/ItemDef.h"
#include "game/backend/records/TeamRequestAmountItemDef.h"
#include "game/managers/GameManagerInstance.h"
#include "game/people/teams/TeamDef.h"

class AbstractPopup;
class Core;
class DataManager;
class Dynamic;
class GUIElement;
class GUITextLabel;
class ServerApi;
class TeamChat;
class TeamDataHandler;

/// The player among others: his member profile, his team, and all that he can do there. The server knows the teams.
///
///     TeamsManager* teams = core->getGameManagers()->getTeamsManager();
///     if (teams->currentPlayerHasTeam()) teams->getTeamById(teams->getCurrentTeam()->teamId, bind(this, &Popup::show), {});
class TeamsManager : public GameManagerInstance {
public:
    static constexpr int TEAM_LEVEL_STEP = 10; // of the level that a team asks for
    static constexpr int REQUEST_BUTTON_COOLDOWN_IN_SECONDS = 21600;

    void init(Core* core);
    void resetScreen(); // the server says that his team has changed

    // The player and his team; null: none, or the server hasn't told yet
    bool isKnown() const { return _isKnown; } // it has told
    TeamPlayerDef* getCurrentPlayerDef() const { return _currentPlayer; }
    TeamDef* getCurrentTeam() const { return _currentPlayerTeam; }
    bool currentPlayerHasTeam() const { return _currentPlayerTeam; }
    bool currentPlayerIsLeader() const { return _currentPlayer && _currentPlayer->isTeamLeader; }
    bool currentPlayerIsLeaderOfPlayerTeamById(int playerId) const; // and that one is a member
    bool currentPlayerCanInvite() const;
    bool invitationCanBeCanceled(int playerId) const;
    std::string currentPlayerCountry() const { return _currentPlayer ? _currentPlayer->country : ""; }
    std::string currentPlayerTeamCountry() const { return _currentPlayerTeam ? _currentPlayerTeam->teamCountry : ""; }
    std::string getTeamMemberNameById(const std::string& id) const; // "": no such member
    int getTeamMemberLogoById(const std::string& id) const;
    void setCurrentPlayer(TeamPlayerDef* player) {
        if (player) _currentPlayer = player;
    }
    void setCurrentPlayerTeam(TeamDef* team); // null: he is in none
    void setMyLastHelpRequestAt(int time) { _myLastHelpRequestAt = time; }

    // Settings
    int getTeamMinLevel() const { return _teamMinLevel; }
    int getMaxMembers() const { return _maxMemebers; }
    int getCreationCost() const { return _creationCost; } // coins
    const std::vector<int>& getListOfPossiblePlayerPictureIDs() const { return _listOfPossiblePlayerPictureIDs; }
    const std::vector<int>& getListOfPossibleTeamPictureIDs() const { return _listOfPossibleTeamPictureIDs; }

    // Whom he may join. Who has left a team must wait before he may join another
    int teamLeftAt() const { return _currentPlayer ? _currentPlayer->teamLeftAt : 0; }
    int joinCooldownRemainingTime(int leftAt) const; // seconds
    bool isJoinCooldownRunning() const { return joinCooldownRemainingTime(teamLeftAt()) > 0; }
    bool canJoin(const TeamDef& team) const; // there is room, and his level is high enough
    bool isInvitedTo(const TeamDef& team) const; // then he needn't apply
    int getJoinCooldownHoursDuration() const { return _joinCooldown / 3600; }

    // On its way to the server
    bool isWaitingForServer() const { return _isWaitingForServer; } // he leaves his team
    bool isNotInProcessOfJoinning() const { return _isNotInProcessOfJoinning; }

    TeamDataHandler* getTeamDataHandler() const { return _teamDataHandler; }
    TeamChat* getTeamChat() const { return _teamChat; }

    // Questions to the server. Whoever asks gets his own answer, or hears that none came. The player's applications and
    // invitations are only asked for while he has no team.
    using TeamsCallback = Callback<const std::vector<Ref<TeamDef>>&>;
    using TeamBoardCallback = Callback<const std::vector<Ref<TeamDef>>&, int>; // and the own rank; -1: unknown
    using MemberBoardCallback = Callback<const std::vector<Ref<TeamPlayerDef>>&, int>;
    void getCurrentPlayer(); // and his team: all hear the answer, from `TeamDataHandler`
    void getChatInfo(bool withDonations, const Callback<>& answered, const Callback<>& failed);
    void getMyApplications(const Callback<>& callback);
    void getMyInvites(const TeamsCallback& callback, const Callback<>& failed);
    void getInvitesSentByMyTeam();
    void getTeamById(int teamId, const Callback<TeamDef*>& callback, const Callback<>& failed);
    void getRecommendedTeams(const TeamsCallback& callback, const Callback<>& failed);
    void searchTeam(const std::string& text, const TeamsCallback& callback, const Callback<>& failed);
    void getLeaderboardTeams(const std::string& country, const TeamBoardCallback& callback, const Callback<>& failed);
    void getLeaderboardMembers(const std::string& country, const MemberBoardCallback& callback,
                               const Callback<>& failed);

    // The member profile. A name is checked with the server first.
    void verifyFreePlayerName(const std::string& name, int logoId); // creates it
    void editPlayerName(const std::string& name); // once for nothing, then for gems
    bool isRenaming() const { return _isRenaming; } // the answer may come long after his card was closed
    bool canChangePlayerNameForFree() const { return _currentPlayer && _currentPlayer->canChangePlayerNameForFree; }
    void editPlayerLogo(int logoId, const Callback<>& done);

    // Founding, joining, leaving
    void verifyFreeTeamName(const std::string& name, const std::string& description, bool isOpen, int minLevel,
                            int logoId, bool isEditing);
    /// As he wants it, until its name is checked and it is founded; null: none.
    const TeamDef* getAwaitedTeam() const { return _creatingCurrentPlayerTeam; }
    void joinTeam(TeamDef* team); // an open one
    void requestJoinTeam(TeamDef* team); // a closed one
    void acceptInvitation(TeamDef* team);
    void rejectInvitation(TeamDef* team);
    void leaveCurrentTeam();
    void deleteCurrentTeam();

    // Leading
    void invitePlayerHandler(int playerId);
    void cancelInvitation(int playerId);
    void acceptJoinRequest(int playerId);
    void denyJoinRequest(int playerId);
    void removePlayerFromTeam(int playerId);
    TeamPlayerDef* transferLeadership(int playerId); // the member; null: there is none

    // Helping each other
    TeamRequestAmountDef* getRequestItems(int regionId); // what may be asked for
    bool canRequestHelp() const;
    int getRequestHelpBtnCooldown() const; // seconds
    void requestHelp(int id);
    void donateHelpRequest(int requestId);
    void addCoinsAndXpForHelpingTeammate(GUIElement* sourceElement, const std::vector<ItemDef>& items);
    std::string getHelpRequestMobileAssetById(int id) const;
    int getHelpRequestRegionBadgeIdById(int id) const;

    // He has been removed from his team
    void handleBeingKicked();
    void showNotificationPopup(); // tells him, if he doesn't know yet

    // For the popup that says how long he has to wait: called each frame with the popup and the label of its text
    void onUpdateCreateWarningPopup(AbstractPopup* popup, GUITextLabel* label);
    void onUpdateJoinWarningPopup(AbstractPopup* popup, GUITextLabel* label);
    static void onUpdateAcceptRequestWarningPopup(GUITextLabel* label, int seconds);

    // Those that failed tell the key of a text that says why
    using Failed = GCallback1<const std::string&>;
    GCallback0& getTeamEditSuccess() { return _teamEditSuccess; }
    Failed& getTeamEditFail() { return _teamEditFail; }
    GCallback0& getTeamCreateSuccess() { return _teamCreateSuccess; }
    Failed& getTeamCreateFail() { return _teamCreateFail; }
    GCallback0& getMemberCreateSuccess() { return _memberCreateSuccess; }
    Failed& getMemberCreateFail() { return _memberCreateFail; }
    GCallback0& getMemberNameEditSuccess() { return _memberNameEditSuccess; }
    Failed& getMemberNameEditFail() { return _memberNameEditFail; }
    GCallback0& getTeamJoinSuccess() { return _teamJoinSuccess; }
    GCallback1<bool>& getRequestPutOnCooldown() { return _requestPutOnCooldown; }
    GCallback0& getLeaveCurrentTeamCallback() { return _leaveCurrentTeamCallback; }
    GCallback0& getDeleteCurrentTeamCallback() { return _deleteCurrentTeamCallback; }
    GCallback0& getAcceptJoinRequestFailed() { return _acceptJoinRequestFailedCallback; }
    GCallback1<const std::vector<int>&>& getInvitesSentByMyTeamRetrievedCallback() {
        return _invitesSentByMyTeamRetrievedCallback;
    }
    // he could not join
    GCallback0& getTeamJoinCallback() { return _failedToJoinTeamDueToTypeChange; }
    /// The icon, the element that it comes from, what he got.
    GCallback3<const std::string&, GUIElement*, const ItemDef&>& getAddedCoinsAndXpForHelpingTeammateCallback() {
        return _addedCoinsAndXpForHelpingTeammateCallback;
    }

protected:
    void dispose_protected() override;

private:
    // Nobody is told of an answer that comes while the session ends
    Callback<> inSession(const Callback<>& callback);
    template<class Read> Callback<const Dynamic&> answer(Read read) {
        return bind(this, [this, read](const Dynamic& reply) {
            if (_core) read(reply);
        });
    }
    /// Makes the answer to a change. Until it comes, what the server says of his profile and team may be old.
    template<class... Args> Callback<Args...> awaited(const Callback<Args...>& then) {
        ++_changes;
        ++_awaited;
        return bind(this, [this, then](Args... args) {
            --_awaited;
            settle();
            then(std::forward<Args>(args)...);
        });
    }
    void settle(); // a change is through
    bool isChanging() const { return _awaited || _isWaitingForServer || !_isNotInProcessOfJoinning; }
    void myDataRetrieved(const Dynamic& reply, int changes, int gifts);
    void myDataFailed();
    void continueResetScreen();
    void createNewTeamPlayer(const Dynamic& reply);
    void playerCreatedCallback(bool success, const std::string& token, const std::string& country);
    void handleTeamPlayerNameUniqueWhileEditingResponse(const Dynamic& reply);
    void editCurrentPlayerName(const std::string& name);
    void playerNameEditedCallback(bool success, const std::string& before);
    void createTeam(const Dynamic& reply);
    void teamCreateSuccesfulWithDelay(int teamId);
    void teamCreateSuccesful(int teamId);
    void othersWereFaster(void (TeamsManager::*tell)()); // which is called when his team is known as it is now
    void teamCreateRefused();
    void teamJoinRefused();
    void editTeam(const Dynamic& reply);
    void editTeamWithoutNameValidation();
    void getMyNewTeamOnJoinWithDelay(bool success);
    void getMyNewTeamOnJoin(bool success);
    void memberNameFailed(const std::string& reason);
    void teamFailed(const char* header, const std::string& reason);
    void welcome(); // to his new team
    void leavingSteps();
    void teamLeaveHandler();
    void teamDeleteHandler();
    void putRequestOnCooldown(int id);
    void showKickedPopup();
    void showNotice(const std::string& header, const std::string& text, const Callback<>& closed = {});
    void updateWarningPopup(AbstractPopup* popup, GUITextLabel* label, const char* text);
    TeamPlayerDef* findMember(int playerId) const;

    WeakRef<Core> _core;
    WeakRef<ServerApi> _serverApi;
    WeakRef<DataManager> _dataManager;
    Ref<TeamPlayerDef> _currentPlayer, _creatingPlayer; // the second isn't confirmed yet
    Ref<TeamDef> _currentPlayerTeam;
    bool _isKnown = false, _mustReset = false, _mustAsk = false; // the last: an answer was too old
    int _resetTeam = 0; // his team before
    int _changes = 0, _awaited = 0; // of his profile and team; those that the server has yet to confirm
    RunningTween _asksAgain;
    Ref<TeamDef> _currentPlayerTryingToJoinTeam, _creatingCurrentPlayerTeam;
    bool _isRenaming = false, _isNotInProcessOfJoinning = true, _isWaitingForServer = false;
    std::vector<int> _listOfPossiblePlayerPictureIDs, _listOfPossibleTeamPictureIDs;
    int _creationCost = 0, _joinCooldown = 0, _teamMinLevel = 0, _maxMemebers = 0;
    int _myLastHelpRequestAt = 0;
    Ref<TeamRequestAmountDef> _requestItems;
    Ref<TeamDataHandler> _teamDataHandler;
    Ref<TeamChat> _teamChat;
    bool _wasKicked = false; // and doesn't know yet
    bool _canShowKickedPopup = true;

    GCallback0 _teamEditSuccess, _teamCreateSuccess, _memberCreateSuccess, _memberNameEditSuccess, _teamJoinSuccess,
        _leaveCurrentTeamCallback, _deleteCurrentTeamCallback, _acceptJoinRequestFailedCallback,
        _failedToJoinTeamDueToTypeChange;
    Failed _teamEditFail, _teamCreateFail, _memberCreateFail, _memberNameEditFail;
    GCallback1<bool> _requestPutOnCooldown;
    GCallback1<const std::vector<int>&> _invitesSentByMyTeamRetrievedCallback;
    GCallback3<const std::string&, GUIElement*, const ItemDef&> _addedCoinsAndXpForHelpingTeammateCallback;
};
