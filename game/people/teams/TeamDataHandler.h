#pragma once
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "game/backend/records/TeamRequestAmountItemDef.h"
#include "game/people/teams/GiftAccount.h"
#include "game/people/teams/TeamDef.h"
#include "game/people/teams/TeamDonationDef.h"
#include "game/people/teams/TeamJoinRequestDef.h"
#include <map>

class Core;
class Dynamic;
class TeamChatMessageBase;
class TeamsManager;

/// Reads what the server tells about teams, and keeps what outlives a reply: applications, invitations, requests for
/// help, gifts. `TeamsManager` asks, and hands on what is read here.
class TeamDataHandler : public AbstractGameObject {
public:
    using Teams = std::vector<Ref<TeamDef>>;
    using Players = std::vector<Ref<TeamPlayerDef>>;
    using Gifts = std::vector<Ref<TeamDonationDef>>;
    template<class Entries> struct Board {
        Entries entries; // the best first
        int rank = -1; // the player's own; -1: it wasn't told
    };

    TeamDataHandler(Core* core, TeamsManager* manager);

    // Gifts to the player that he hasn't seen
    const Gifts& getDonationsSentToMe() const { return _donationsSentToMe; }
    Gifts takeDonationsSentToMe(); // they are his now
    /// More was given to what he has asked for. Yields how much of it he hasn't got yet.
    int takeProgress(const std::string& type, int objectId, int amount);
    GiftAccount& getGifts() { return _gifts; }

    // Requests for help, by their definition
    void putRequestOnCooldown(int definitionId);
    bool canRequestHelpById(int definitionId) { return getRequestHelpTimeById(definitionId) < 0; }
    int getRequestHelpTimeById(int definitionId); // seconds until it may be asked for again; -1: now

    // Applications and invitations
    void requestJoinTeam(TeamJoinRequestDef* application);
    bool alreadyAppliedToTeam(const TeamDef* team) const { return _myApplicationsToTeams.contains(team->teamId); }
    const std::map<int, Ref<TeamJoinRequestDef>>& myApplicationsToTeams() const { return _myApplicationsToTeams; }
    const Teams& getInvitationsReceivedByMe() const { return _invitationsReceivedByMe; }
    void invitePlayer(int playerId);
    void cancelInvitation(int playerId);
    void rejectInvitation(TeamDef* team);
    bool playerWasInvitedToMyTeam(int playerId) const;
    void forgetApplicationsToMyTeam() { joinRequestsRetrieved({}); } // another one answers them now

    // Replies. `asked` is the moment of the question in the account of gifts.
    void parseMyDataFromServer(const Dynamic& reply, int asked);
    void parseChatInfoAndDonations(const Dynamic& reply, int asked);
    void parseChatInfoWithoutDonations(const Dynamic& reply, int asked);
    void parseMyApplications(const Dynamic& reply);
    const Teams& parseMyInvites(const Dynamic& reply);
    const std::vector<int>& parseInvites(const Dynamic& reply);
    static Ref<TeamDef> parseTeamDataByIdFromServer(const Dynamic& reply); // null: there is no such team
    static Teams parseRecommendedTeamsDataFromServer(const Dynamic& reply); // and those that were searched for
    static Board<Teams> parseLeaderboardTeamsDataFromServer(const Dynamic& reply);
    static Board<Players> parseLeaderboardMembersDataFromServer(const Dynamic& reply);

    bool canRequestCurrentPlayer = true; // off while the player's own data is on its way

    GCallback0& getRequestedToJoinTeamCallback() { return _requestedToJoinTeamCallback; }
    GCallback0& getInitialDonationsRetrieved() { return _initialDonationsRetrieved; } // while he looks at the chat
    GCallback0& getCurrentPlayerParsedCallback() { return _currentPlayerParsedCallback; } // his profile and team

protected:
    void dispose_protected() override;

private:
    using HelpRequests = std::map<int, Ref<TeamRequestAmountItemDef>>;
    using Applications = std::map<int, Ref<TeamJoinRequestDef>>;
    void parseChatInfo(const Dynamic& reply, int asked, bool withDonations);
    void helpRequestsRetrieved(const HelpRequests& newRequests);
    void joinRequestsRetrieved(const Applications& newApplications);
    void removeJoinRequestFromArray(TeamChatMessageBase* message);
    void take(const std::string& type, int objectId, int amount, bool wasListed);
    bool handleMyTeamNotifications(const Dynamic& notifications); // true: he has been removed from a team

    static Ref<TeamDef> parseTeamDataFromServer(const Dynamic& team);
    static Ref<TeamPlayerDef> parseTeamPlayerDataFromServer(const Dynamic& player);
    Gifts parseDonationsSentToMeFromServer(const Dynamic& donations, int asked) const; // the new ones
    HelpRequests parseHelpRequestsFromServer(const Dynamic& helpRequests) const;
    static Applications parseApplicationsToMyTeamFromServer(const Dynamic& applications);
    static std::map<int, int> parseMyHelpRequestsCooldownsFromServer(const Dynamic& requests);

    WeakRef<Core> _core;
    WeakRef<TeamsManager> _teamsManager;
    Applications _myApplicationsToTeams, _applicationsToMyTeam; // by team; by player
    HelpRequests _helpRequestsFromMyTeam; // by the request's own id
    std::map<int, int> _myHelpRequestCooldowns; // when he last asked for it
    std::vector<int> _invitationsSentByMyTeam, _invitationsRejectedByMe; // players; teams
    Teams _invitationsReceivedByMe;
    Gifts _donationsSentToMe;
    GiftAccount _gifts;
    bool _freeToProcessKickNotification = true; // off while the server takes one back
    GCallback0 _requestedToJoinTeamCallback, _initialDonationsRetrieved, _currentPlayerParsedCallback;
};
