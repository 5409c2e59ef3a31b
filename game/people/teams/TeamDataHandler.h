#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "game/backend/records/TeamRequestAmountItemDef.h"
#include "game/people/teams/TeamDef.h"
#include "game/people/teams/TeamDonationDef.h"
#include "game/people/teams/TeamJoinRequestDef.h"
#include <map>

class Core;
class Dynamic;
class TeamChatMessageBase;
class TeamsManager;

/// Reads what the server tells about teams, keeps what outlives a reply (applications, invitations, requests for help,
/// gifts), and says on a signal for each kind of reply that one has been read.
class TeamDataHandler : public AbstractGameObject {
public:
    using Teams = std::vector<Ref<TeamDef>>;
    using Players = std::vector<Ref<TeamPlayerDef>>;

    TeamDataHandler(Core* core, TeamsManager* manager);

    // Gifts to the player. There is no list from when they were shown until the server sends the next.
    const std::vector<Ref<TeamDonationDef>>* getDonationsSentToMe() const {
        return _hasDonations ? &_donationsSentToMe : nullptr;
    }
    void setDonationsSentToMeToNull();
    void addItemToDonationsSentToMe(int objectId, const std::string& type, int amount);

    // Requests for help, by their definition
    void putRequestOnCooldown(int definitionId);
    bool canRequestHelpById(int definitionId) { return getRequestHelpTimeById(definitionId) < 0; }
    int getRequestHelpTimeById(int definitionId);          // seconds until it may be asked for again; -1: now

    // Applications and invitations
    void requestJoinTeam(TeamJoinRequestDef* application);
    bool alreadyAppliedToTeam(const TeamDef* team) const { return _myApplicationsToTeams.contains(team->teamId); }
    const std::map<int, Ref<TeamJoinRequestDef>>& myApplicationsToTeams() const { return _myApplicationsToTeams; }
    const Teams& getInvitationsReceivedByMe() const { return _invitationsReceivedByMe; }
    void invitePlayer(int playerId);
    void cancelInvitation(int playerId);
    void rejectInvitation(TeamDef* team);
    bool playerWasInvitedToMyTeam(int playerId) const;

    // Replies
    void parseMyDataFromServer(const Dynamic& reply);
    void parseChatInfoAndDonations(const Dynamic& reply);
    void parseChatInfoWithoutDonations(const Dynamic& reply);
    void parseMyApplications(const Dynamic& reply);
    void parseMyInvites(const Dynamic& reply);
    void parseInvites(const Dynamic& reply);
    void parseTeamDataByIdFromServer(const Dynamic& reply);
    void parseRecommendedTeamsDataFromServer(const Dynamic& reply);
    void parseLeaderboardTeamsDataFromServer(const Dynamic& reply);
    void parseLeaderboardMembersDataFromServer(const Dynamic& reply);

    bool canRequestCurrentPlayer = true;                   // off while the player's own data is on its way

    // players that his team invited
    GCallback1<const std::vector<int>&>& getInvitesRetrievedCallback() { return _invitesRetrieved; }
    GCallback1<const Teams&>& getMyInvitesRetrievedCallback() { return _myInvitesRetrieved; }
    // for each that is not known yet
    GCallback0& getMyApplicationsRetrievedCallback() { return _myApplicationsRetrieved; }
    GCallback0& getRequestedToJoinTeamCallback() { return _requestedToJoinTeamCallback; }
    GCallback0& getChatInfoParsedCallback() { return _chatInfoParsedCallback; }
    GCallback1<const std::vector<Ref<TeamDonationDef>>&>& getInitialDonationsRetrieved() {
        return _initialDonationsRetrieved;
    }
    GCallback0& getCurrentPlayerParsedCallback() { return _currentPlayerParsedCallback; }
    GCallback1<TeamDef*>& getCurrentPlayerTeamParsedCallback() { return _currentPlayerTeamParsedCallback; }
    GCallback1<TeamDef*>& getTeamByIdCallback() { return _getTeamByIdCallback; }
    GCallback1<const Teams&>& getRecommendedTeamsCallback() { return _getRecommendedTeamsCallback; }
    GCallback1<const Teams&>& getSearchTeamCallback() { return _searchTeamCallback; }
    GCallback0& getNoRecommendedTeamsFoundCallback() { return _noRecommendedTeamsFoundCallback; }
    // and the own rank; -1: unknown
    GCallback2<const Teams&, int>& getLeaderboardTeamsCallback() { return _getLeaderboardTeamsCallback; }
    GCallback2<const Players&, int>& getLeaderboardMembersCallback() { return _getLeaderboardMembersCallback; }

protected:
    void dispose_protected() override;

private:
    using HelpRequests = std::map<int, Ref<TeamRequestAmountItemDef>>;
    using Applications = std::map<int, Ref<TeamJoinRequestDef>>;
    void parseChatInfo(const Dynamic& reply, bool withDonations);
    void helpRequestsRetrieved(const HelpRequests& newRequests);
    void joinRequestsRetrieved(const Applications& newApplications);
    void removeJoinRequestFromArray(TeamChatMessageBase* message);
    void handleMyTeamNotifications(const Dynamic& notifications);
    void handleKickNotification();

    static Ref<TeamDef> parseTeamDataFromServer(const Dynamic& team);
    static Ref<TeamPlayerDef> parseTeamPlayerDataFromServer(const Dynamic& player);
    static std::vector<Ref<TeamDonationDef>> parseDonationsSentToMeFromServer(const Dynamic& donations);
    HelpRequests parseHelpRequestsFromServer(const Dynamic& helpRequests) const;
    static Applications parseApplicationsToMyTeamFromServer(const Dynamic& applications);
    static std::map<int, int> parseMyHelpRequestsCooldownsFromServer(const Dynamic& requests);

    WeakRef<Core> _core;
    WeakRef<TeamsManager> _teamsManager;
    Applications _myApplicationsToTeams, _applicationsToMyTeam;        // by team; by player
    HelpRequests _helpRequestsFromMyTeam;                              // by the request's own id
    std::map<int, int> _myHelpRequestCooldowns;                        // when he last asked for it
    std::vector<int> _invitationsSentByMyTeam, _invitationsRejectedByMe;   // players; teams
    Teams _invitationsReceivedByMe;
    std::vector<Ref<TeamDonationDef>> _donationsSentToMe;
    bool _hasDonations = true;
    bool _freeToProcessKickNotification = true;                        // off while the server takes one back

    GCallback1<const std::vector<int>&> _invitesRetrieved;
    GCallback1<const Teams&> _myInvitesRetrieved, _getRecommendedTeamsCallback, _searchTeamCallback;
    GCallback0 _myApplicationsRetrieved, _requestedToJoinTeamCallback, _chatInfoParsedCallback,
        _currentPlayerParsedCallback, _noRecommendedTeamsFoundCallback;
    GCallback1<const std::vector<Ref<TeamDonationDef>>&> _initialDonationsRetrieved;
    GCallback1<TeamDef*> _currentPlayerTeamParsedCallback, _getTeamByIdCallback;
    GCallback2<const Teams&, int> _getLeaderboardTeamsCallback;
    GCallback2<const Players&, int> _getLeaderboardMembersCallback;
};
