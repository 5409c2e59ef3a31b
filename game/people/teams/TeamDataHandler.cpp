#include "game/people/teams/TeamDataHandler.h"
#include "base/Dynamic.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamRequestsLoaderCSV.h"
#include "game/people/chat/TeamChat.h"
#include "game/people/chat/TeamChatMessageBase.h"
#include "game/people/teams/TeamHelper.h"
#include "game/people/teams/TeamsManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include <algorithm>

static int now() { return roundHalfUp(ServerTime::getTimestamp()); }
static int readTime(const Dynamic& value) { return TeamHelper::GetTimeFromString(readText(value)); }

TeamDataHandler::TeamDataHandler(Core* core, TeamsManager* manager) : _core(core), _teamsManager(manager) {
    TeamChat& chat = *manager->getTeamChat();
    chat.getJoinRequestDeniedCallback().add(bind(this, &TeamDataHandler::removeJoinRequestFromArray));
    chat.getJoinRequestAcceptedCallback().add(bind(this, &TeamDataHandler::removeJoinRequestFromArray));
}

// Records

Ref<TeamPlayerDef> TeamDataHandler::parseTeamPlayerDataFromServer(const Dynamic& player) {
    if (!player.isObject()) return nullptr;
    auto def = make<TeamPlayerDef>(readInt(player["player_id"]), readInt(player["logo_id"]), readText(player["name"]),
                                   readInt(player["level"]), readInt(player["score"]), readText(player["country"]),
                                   readInt(player["team_id"]), readInt(player["team_left_at"]));
    def->isTeamLeader = readText(player["badge"]) == "leader";
    def->canChangePlayerNameForFree = player.has("nameChanged") && !player["nameChanged"].toBool();
    return def->isDataInvalid ? nullptr : def;
}

Ref<TeamDef> TeamDataHandler::parseTeamDataFromServer(const Dynamic& team) {
    if (!team.isObject()) return nullptr;
    auto def = make<TeamDef>(readInt(team["id"]), readInt(team["logo_id"]), readText(team["name"]),
                             readText(team["description"]), readInt(team["member_count"]), readText(team["country"]),
                             readInt(team["is_open"]) == 1);
    for (const Dynamic& member : readList(team["members"]))
        if (Ref<TeamPlayerDef> player = parseTeamPlayerDataFromServer(member)) def->teamPlayers.push_back(player);
    def->levelReq = readInt(team["min_level"]);
    def->teamScore = readInt(team["score"]);
    return def->isDataInvalid ? nullptr : def;
}

std::vector<Ref<TeamDonationDef>> TeamDataHandler::parseDonationsSentToMeFromServer(const Dynamic& donations) {
    std::vector<Ref<TeamDonationDef>> result;
    for (const Dynamic& donation : readList(donations))
        if (int amount = readInt(donation["amount"]); amount > 0)
            result.push_back(make<TeamDonationDef>(readInt(donation["objectId"]), readText(donation["type"]), amount));
    return result;
}

/// Those to which he has given already are left out.
TeamDataHandler::HelpRequests TeamDataHandler::parseHelpRequestsFromServer(const Dynamic& helpRequests) const {
    HelpRequests result;
    for (const Dynamic& request : readList(helpRequests)) {
        const TeamRequestAmountItemDef* def =
            _core->getLoadersManager()->getTeamRequestsLoader()->getRequestByRegionAndId(
                readInt(request["regionId"]), readInt(request["defId"]),
                _core->getStoriesManager()->getActiveEvents(false, false));
        std::vector<std::string> donors = split(readText(request["donorIds"]), ",");
        if (!def || !request.has("id") || std::find(donors.begin(), donors.end(), Session::getUid()) != donors.end())
            continue;
        auto item = make<TeamRequestAmountItemDef>(def->region_id, def->amount, def->donate, def->id,
                                                   readInt(request["playerId"]), -1);
        item->createdAt = readTime(request["createdAt"]);
        item->current_progress = readInt(request["donatedAmount"]);
        item->request_id = readInt(request["id"]);
        result[item->request_id] = item;
    }
    return result;
}

TeamDataHandler::Applications TeamDataHandler::parseApplicationsToMyTeamFromServer(const Dynamic& applications) {
    Applications result;
    for (const Dynamic& entry : readList(applications))
        if (const Dynamic& member = entry["member"]; member.isObject())
            result[readInt(entry["player_id"])] = make<TeamJoinRequestDef>(
                readInt(entry["player_id"]), readTime(entry["created_at"]), readInt(member["score"]),
                readInt(member["level"]), readText(member["name"]), readInt(member["logo_id"]),
                readInt(entry["team_id"]), readInt(member["team_left_at"]));
    return result;
}

std::map<int, int> TeamDataHandler::parseMyHelpRequestsCooldownsFromServer(const Dynamic& requests) {
    std::map<int, int> result;
    for (const Dynamic& request : readList(requests))
        result[readInt(request["defId"])] = readTime(request["lastRequestAt"]);
    return result;
}

// The player and his team

void TeamDataHandler::parseMyDataFromServer(const Dynamic& reply) {
    canRequestCurrentPlayer = true;
    std::vector<Dynamic> records = readList(reply["records"]);
    if (reply.isNull() || (reply.has("records") && records.empty()))
        return MurroError::warning("TeamDataHandler.parseMyDataFromServer", "records is empty");
    Ref<TeamDef> team;
    for (const Dynamic& record : records) {
        _teamsManager->setCurrentPlayer(parseTeamPlayerDataFromServer(record["me"]));
        team = parseTeamDataFromServer(record["team"]);
        _teamsManager->setCurrentPlayerTeam(team);
        if (record.has("request"))
            _teamsManager->setMyLastHelpRequestAt(
                record["request"].isObject() ? readTime(record["request"]["lastRequestAt"]) : -1);
        if (record.has("requestCooldowns"))
            _myHelpRequestCooldowns = parseMyHelpRequestsCooldownsFromServer(record["requestCooldowns"]);
        if (record.has("donations")) {
            _donationsSentToMe = parseDonationsSentToMeFromServer(record["donations"]);
            _hasDonations = true;
        }
        handleMyTeamNotifications(record["notifications"]);
    }
    if (team) {
        _myApplicationsToTeams.erase(team->teamId);
        _currentPlayerTeamParsedCallback.dispatch(team);
    }
    _currentPlayerParsedCallback.dispatch();
}

/// Each removal from a team is told once: until the server has taken the news back, it isn't looked at again.
void TeamDataHandler::handleMyTeamNotifications(const Dynamic& notifications) {
    for (const Dynamic& notification : readList(notifications)) {
        if (readText(notification["type"]) != "kicked" || !_freeToProcessKickNotification) continue;
        _teamsManager->handleBeingKicked();
        if (!notification.has("id")) continue;
        _freeToProcessKickNotification = false;
        _core->getDataManager()->getTeamRemoveNotificationCallback().add(
            bind(this, &TeamDataHandler::handleKickNotification));
        _core->getDataManager()->teamRemoveNotification(readInt(notification["id"]));
    }
}

void TeamDataHandler::handleKickNotification() {
    _core->getDataManager()->getTeamRemoveNotificationCallback().remove(
        bind(this, &TeamDataHandler::handleKickNotification));
    _freeToProcessKickNotification = true;
}

// What the chat shows

void TeamDataHandler::parseChatInfoAndDonations(const Dynamic& reply) {
    parseChatInfo(reply, !_core->getDataManager()->isWaitingForClaimTeamRequestDonationResponse());
}
void TeamDataHandler::parseChatInfoWithoutDonations(const Dynamic& reply) { parseChatInfo(reply, false); }

void TeamDataHandler::parseChatInfo(const Dynamic& reply, bool withDonations) {
    HelpRequests requests;
    Applications applications;
    std::vector<Ref<TeamDonationDef>> donations;
    for (const Dynamic& record : readList(reply["records"])) {
        if (record.has("requests")) requests = parseHelpRequestsFromServer(record["requests"]);
        if (record.has("applications")) applications = parseApplicationsToMyTeamFromServer(record["applications"]);
        if (record.has("donations")) donations = parseDonationsSentToMeFromServer(record["donations"]);
    }
    if (!requests.empty()) helpRequestsRetrieved(requests);
    joinRequestsRetrieved(applications);
    if (withDonations && !donations.empty() && !_hasDonations) _initialDonationsRetrieved.dispatch(donations);
    _chatInfoParsedCallback.dispatch();
}

/// Requests that are gone go from the chat too, when the server lists fewer than before.
void TeamDataHandler::helpRequestsRetrieved(const HelpRequests& newRequests) {
    size_t knownBefore = _helpRequestsFromMyTeam.size();
    TeamChat& chat = *_teamsManager->getTeamChat();
    for (const auto& [id, request] : newRequests) {
        _helpRequestsFromMyTeam[id] = request;
        if (!chat.playerAlreadyClickedOnRequest(request)) chat.addHelpRequestToMessages(request);
    }
    if (newRequests.size() >= knownBefore) return;
    for (const auto& [id, request] : HelpRequests(_helpRequestsFromMyTeam))
        if (!newRequests.contains(id)) {
            chat.removeHelpRequestFromMessages(request);
            _helpRequestsFromMyTeam.erase(id);
        }
}

void TeamDataHandler::joinRequestsRetrieved(const Applications& newApplications) {
    for (const auto& [playerId, application] : newApplications)
        if (_applicationsToMyTeam.emplace(playerId, application).second)
            _teamsManager->getTeamChat()->addJoinRequestToMessages(application);
}

void TeamDataHandler::removeJoinRequestFromArray(TeamChatMessageBase* message) {
    _applicationsToMyTeam.erase(ReflectUtil::stringToInt(message->getChatMessageData()->k));
}

// Applications and invitations

void TeamDataHandler::requestJoinTeam(TeamJoinRequestDef* application) {
    _myApplicationsToTeams[application->teamId] = application;
    _requestedToJoinTeamCallback.dispatch();
}

/// Here the record tells of the team that he applied to.
void TeamDataHandler::parseMyApplications(const Dynamic& reply) {
    for (const Dynamic& entry : readList(reply["records"])) {
        const Dynamic& team = entry["team"];
        int teamId = readInt(entry["team_id"]);
        if (!team.isObject() || _myApplicationsToTeams.contains(teamId)) continue;
        _myApplicationsToTeams[teamId] = make<TeamJoinRequestDef>(
            readInt(entry["player_id"]), readTime(entry["created_at"]), readInt(team["score"]),
            readInt(team["min_level"]), readText(team["name"]), readInt(team["logo_id"]), teamId, 0);
        _myApplicationsRetrieved.dispatch();
    }
}

void TeamDataHandler::parseMyInvites(const Dynamic& reply) {
    _invitationsReceivedByMe.clear();
    for (const Dynamic& record : readList(reply["records"]))
        if (Ref<TeamDef> team = parseTeamDataFromServer(record["team"]))
            if (std::find(_invitationsRejectedByMe.begin(), _invitationsRejectedByMe.end(), team->teamId) ==
                _invitationsRejectedByMe.end())
                _invitationsReceivedByMe.push_back(team);
    _myInvitesRetrieved.dispatch(_invitationsReceivedByMe);
}

void TeamDataHandler::rejectInvitation(TeamDef* team) {
    _invitationsRejectedByMe.push_back(team->teamId);
    std::erase(_invitationsReceivedByMe, Ref<TeamDef>(team));
}

void TeamDataHandler::parseInvites(const Dynamic& reply) {
    _invitationsSentByMyTeam.clear();
    for (const Dynamic& record : readList(reply["records"]))
        if (int playerId = readInt(record["player_id"])) _invitationsSentByMyTeam.push_back(playerId);
    if (!_invitationsSentByMyTeam.empty()) _invitesRetrieved.dispatch(_invitationsSentByMyTeam);
}

bool TeamDataHandler::playerWasInvitedToMyTeam(int playerId) const {
    return std::find(_invitationsSentByMyTeam.begin(), _invitationsSentByMyTeam.end(), playerId) !=
           _invitationsSentByMyTeam.end();
}
void TeamDataHandler::invitePlayer(int playerId) {
    if (!playerWasInvitedToMyTeam(playerId)) _invitationsSentByMyTeam.push_back(playerId);
}
void TeamDataHandler::cancelInvitation(int playerId) { std::erase(_invitationsSentByMyTeam, playerId); }

// Other teams

void TeamDataHandler::parseTeamDataByIdFromServer(const Dynamic& reply) {
    Ref<TeamDef> team;
    for (const Dynamic& record : readList(reply["records"]))
        if (record.has("members")) team = parseTeamDataFromServer(record);
    if (team) _getTeamByIdCallback.dispatch(team);
}

/// Recommended teams and those that were searched for come alike.
void TeamDataHandler::parseRecommendedTeamsDataFromServer(const Dynamic& reply) {
    Teams teams;
    for (const Dynamic& record : readList(reply["records"]))
        if (Ref<TeamDef> team = parseTeamDataFromServer(record)) teams.push_back(team);
    if (teams.empty()) return _noRecommendedTeamsFoundCallback.dispatch();
    _getRecommendedTeamsCallback.dispatch(teams);
    _searchTeamCallback.dispatch(teams);
}

void TeamDataHandler::parseLeaderboardTeamsDataFromServer(const Dynamic& reply) {
    Teams teams;
    int rank = -1;
    for (const Dynamic& record : readList(reply["records"])) {
        for (const Dynamic& entry : readList(record["leaderboard"]))
            if (Ref<TeamDef> team = parseTeamDataFromServer(entry)) teams.push_back(team);
        if (record.has("my_rank")) rank = readInt(record["my_rank"]);
    }
    if (teams.empty())
        return MurroError::warning("TeamDataHandler.parseLeaderboardTeamsDataFromServer",
                                   "Data of teams could not be parsed");
    _getLeaderboardTeamsCallback.dispatch(teams, rank);
}

void TeamDataHandler::parseLeaderboardMembersDataFromServer(const Dynamic& reply) {
    Players players;
    int rank = -1;
    for (const Dynamic& record : readList(reply["records"])) {
        for (const Dynamic& entry : readList(record["leaderboard"]))
            if (Ref<TeamPlayerDef> player = parseTeamPlayerDataFromServer(entry)) players.push_back(player);
        if (record.has("my_rank")) rank = readInt(record["my_rank"]);
    }
    if (!players.empty()) _getLeaderboardMembersCallback.dispatch(players, rank);
}

// Help

void TeamDataHandler::putRequestOnCooldown(int definitionId) { _myHelpRequestCooldowns[definitionId] = now(); }

int TeamDataHandler::getRequestHelpTimeById(int definitionId) {
    auto asked = _myHelpRequestCooldowns.find(definitionId);
    if (asked == _myHelpRequestCooldowns.end()) return -1;
    int left =
        _core->getLoadersManager()->getTeamRequestsLoader()->getCooldownSeconds(definitionId) + asked->second - now();
    if (left < 0) _myHelpRequestCooldowns.erase(asked);
    return std::max(left, -1);
}

void TeamDataHandler::setDonationsSentToMeToNull() {
    _donationsSentToMe.clear();
    _hasDonations = false;
}

void TeamDataHandler::addItemToDonationsSentToMe(int objectId, const std::string& type, int amount) {
    if (_hasDonations) _donationsSentToMe.push_back(make<TeamDonationDef>(objectId, type, amount));
}

void TeamDataHandler::dispose_protected() {
    _invitationsReceivedByMe.clear();
    AbstractGameObject::dispose_protected();
}
