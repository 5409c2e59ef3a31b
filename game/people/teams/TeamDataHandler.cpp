#include "game/people/teams/TeamDataHandler.h"
#include "base/Dynamic.h"
#include "base/Lists.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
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
#include "game/player/inventory/InventoryManager.h"
#include "game/player/unlocks/StoriesManager.h"
#include <algorithm>

static int readTime(const Dynamic& value) { return TeamHelper::GetTimeFromString(readText(value)); }

TeamDataHandler::TeamDataHandler(Core* core, TeamsManager* manager) : _core(core), _teamsManager(manager) {
    TeamChat& chat = *manager->getTeamChat();
    chat.getJoinRequestDeniedCallback().add(bind(this, &TeamDataHandler::removeJoinRequestFromArray));
    chat.getJoinRequestAcceptedCallback().add(bind(this, &TeamDataHandler::removeJoinRequestFromArray));
    chat.onInitialized().add(bind(this, [this] { _applicationsToMyTeam.clear(); })); // an empty chat shows them anew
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

/// Gifts of a kind come as one.
TeamDataHandler::Gifts TeamDataHandler::parseDonationsSentToMeFromServer(const Dynamic& donations, int asked) const {
    std::map<std::pair<std::string, int>, int> amounts;
    for (const Dynamic& donation : readList(donations))
        if (int amount = readInt(donation["amount"]); amount > 0)
            amounts[{readText(donation["type"]), readInt(donation["objectId"])}] += amount;
    Gifts result;
    for (const auto& [kind, amount] : amounts)
        if (int rest = _gifts.restOfList(kind.first, kind.second, amount, asked); rest > 0)
            result.push_back(make<TeamDonationDef>(kind.second, kind.first, rest));
    return result;
}

/// Those to which he has given already are left out.
TeamDataHandler::HelpRequests TeamDataHandler::parseHelpRequestsFromServer(const Dynamic& helpRequests) const {
    HelpRequests result;
    TeamRequestsLoaderCSV& table = *_core->getLoadersManager()->getTeamRequestsLoader();
    std::vector<StoryDef*> events = _core->getStoriesManager()->getActiveEvents({.withTowerEvent = false});
    for (const Dynamic& request : readList(helpRequests)) {
        const TeamRequestAmountItemDef* def =
            table.getRequestByRegionAndId(readInt(request["regionId"]), readInt(request["defId"]), events);
        std::vector<std::string> donors = split(readText(request["donorIds"]), ",");
        bool hasGiven = contains(donors, Session::getUid());
        if (!def || !request.has("id") || hasGiven) continue;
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
    for (const Dynamic& entry : readList(applications)) {
        const Dynamic& member = entry["member"];
        if (!member.isObject()) continue;
        int playerId = readInt(entry["player_id"]);
        result[playerId] =
            make<TeamJoinRequestDef>(playerId, readTime(entry["created_at"]), readInt(member["score"]),
                                     readInt(member["level"]), readText(member["name"]), readInt(member["logo_id"]),
                                     readInt(entry["team_id"]), readInt(member["team_left_at"]));
    }
    return result;
}

std::map<int, int> TeamDataHandler::parseMyHelpRequestsCooldownsFromServer(const Dynamic& requests) {
    std::map<int, int> result;
    for (const Dynamic& request : readList(requests))
        result[readInt(request["defId"])] = readTime(request["lastRequestAt"]);
    return result;
}

// The player and his team

void TeamDataHandler::parseMyDataFromServer(const Dynamic& reply, int asked) {
    std::vector<Dynamic> records = readList(reply["records"]);
    Ref<TeamDef> team;
    bool wasKicked = false;
    for (const Dynamic& record : records) {
        _teamsManager->setCurrentPlayer(parseTeamPlayerDataFromServer(record["me"]));
        if (Ref<TeamDef> found = parseTeamDataFromServer(record["team"])) team = found;
        if (const Dynamic& request = record["request"]; record.has("request"))
            _teamsManager->setMyLastHelpRequestAt(request.isObject() ? readTime(request["lastRequestAt"]) : -1);
        if (record.has("requestCooldowns"))
            _myHelpRequestCooldowns = parseMyHelpRequestsCooldownsFromServer(record["requestCooldowns"]);
        if (record.has("donations")) _donationsSentToMe = parseDonationsSentToMeFromServer(record["donations"], asked);
        if (handleMyTeamNotifications(record["notifications"])) wasKicked = true;
    }
    if (team) _myApplicationsToTeams.clear(); // nobody waits for him any more
    if (!records.empty()) _teamsManager->setCurrentPlayerTeam(team);
    if (wasKicked && !team) _teamsManager->handleBeingKicked(); // else he has found another one
    _currentPlayerParsedCallback.dispatch();
}

/// Each removal from a team is told once: until the server has taken the news back, it isn't looked at again.
bool TeamDataHandler::handleMyTeamNotifications(const Dynamic& notifications) {
    bool wasKicked = false;
    for (const Dynamic& notification : readList(notifications)) {
        if (readText(notification["type"]) != "kicked" || !_freeToProcessKickNotification) continue;
        wasKicked = true;
        if (!notification.has("id")) continue;
        _freeToProcessKickNotification = false;
        _core->getDataManager()->teamRemoveNotification(readInt(notification["id"]),
                                                        bind(this, [this] { _freeToProcessKickNotification = true; }));
    }
    return wasKicked;
}

// What the chat shows

void TeamDataHandler::parseChatInfoAndDonations(const Dynamic& reply, int asked) { parseChatInfo(reply, asked, true); }
void TeamDataHandler::parseChatInfoWithoutDonations(const Dynamic& reply, int asked) {
    parseChatInfo(reply, asked, false);
}

/// While he doesn't look at the chat, its messages keep the progress that he has seen.
static bool hasSeenProgress(TeamChat& chat, const std::map<int, Ref<TeamRequestAmountItemDef>>& requests) {
    for (const Ref<TeamChatMessageBase>& message : chat.getChatMessagesArray()) {
        const TeamRequestAmountItemDef* seen = message->getChatMessageData()->requestData;
        if (!seen) continue;
        auto told = requests.find(seen->request_id);
        if (told != requests.end() && told->second->current_progress != seen->current_progress) return false;
    }
    return true;
}

/// A list that is there is complete, also when it is empty.
void TeamDataHandler::parseChatInfo(const Dynamic& reply, int asked, bool withDonations) {
    bool hasDonations = false;
    for (const Dynamic& record : readList(reply["records"])) {
        if (record.has("requests")) {
            HelpRequests requests = parseHelpRequestsFromServer(record["requests"]);
            helpRequestsRetrieved(requests);
            if (hasSeenProgress(*_teamsManager->getTeamChat(), requests)) _gifts.readProgress(asked);
        }
        if (record.has("applications"))
            joinRequestsRetrieved(parseApplicationsToMyTeamFromServer(record["applications"]));
        if (withDonations && record.has("donations")) hasDonations = true;
    }
    if (!hasDonations) return;
    for (const Dynamic& record : readList(reply["records"])) // after the progress, which may tell of the same ones
        if (record.has("donations")) _donationsSentToMe = parseDonationsSentToMeFromServer(record["donations"], asked);
    if (!_donationsSentToMe.empty()) _initialDonationsRetrieved.dispatch();
}

void TeamDataHandler::helpRequestsRetrieved(const HelpRequests& newRequests) {
    TeamChat& chat = *_teamsManager->getTeamChat();
    for (const auto& [id, request] : std::exchange(_helpRequestsFromMyTeam, newRequests))
        if (!newRequests.contains(id)) chat.removeHelpRequestFromMessages(request);
    for (const auto& [id, request] : newRequests)
        if (!chat.playerAlreadyClickedOnRequest(request)) chat.addHelpRequestToMessages(request);
}

/// Whoever has been answered or has gone elsewhere isn't listed any more, and nobody is to him who doesn't lead.
void TeamDataHandler::joinRequestsRetrieved(const Applications& newApplications) {
    TeamChat& chat = *_teamsManager->getTeamChat();
    for (const auto& [playerId, application] : Applications(_applicationsToMyTeam)) {
        if (newApplications.contains(playerId)) continue;
        _applicationsToMyTeam.erase(playerId);
        chat.denyJoinRequest(playerId); // takes the message away
    }
    for (const auto& [playerId, application] : newApplications)
        if (_applicationsToMyTeam.emplace(playerId, application).second) chat.addJoinRequestToMessages(application);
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
    }
}

const TeamDataHandler::Teams& TeamDataHandler::parseMyInvites(const Dynamic& reply) {
    _invitationsReceivedByMe.clear();
    for (const Dynamic& record : readList(reply["records"])) {
        Ref<TeamDef> team = parseTeamDataFromServer(record["team"]);
        if (!team || std::count(_invitationsRejectedByMe.begin(), _invitationsRejectedByMe.end(), team->teamId))
            continue;
        _invitationsReceivedByMe.push_back(team);
    }
    return _invitationsReceivedByMe;
}

void TeamDataHandler::rejectInvitation(TeamDef* team) {
    _invitationsRejectedByMe.push_back(team->teamId);
    std::erase(_invitationsReceivedByMe, Ref<TeamDef>(team));
}

const std::vector<int>& TeamDataHandler::parseInvites(const Dynamic& reply) {
    _invitationsSentByMyTeam.clear();
    for (const Dynamic& record : readList(reply["records"]))
        if (int playerId = readInt(record["player_id"])) _invitationsSentByMyTeam.push_back(playerId);
    return _invitationsSentByMyTeam;
}

bool TeamDataHandler::playerWasInvitedToMyTeam(int playerId) const {
    return std::count(_invitationsSentByMyTeam.begin(), _invitationsSentByMyTeam.end(), playerId) > 0;
}

void TeamDataHandler::invitePlayer(int playerId) {
    if (!playerWasInvitedToMyTeam(playerId)) _invitationsSentByMyTeam.push_back(playerId);
}

void TeamDataHandler::cancelInvitation(int playerId) { std::erase(_invitationsSentByMyTeam, playerId); }

// Other teams

Ref<TeamDef> TeamDataHandler::parseTeamDataByIdFromServer(const Dynamic& reply) {
    Ref<TeamDef> team;
    for (const Dynamic& record : readList(reply["records"]))
        if (record.has("members")) team = parseTeamDataFromServer(record);
    return team;
}

TeamDataHandler::Teams TeamDataHandler::parseRecommendedTeamsDataFromServer(const Dynamic& reply) {
    Teams teams;
    for (const Dynamic& record : readList(reply["records"]))
        if (Ref<TeamDef> team = parseTeamDataFromServer(record)) teams.push_back(team);
    return teams;
}

/// The entries of a board, and the player's own rank among them.
template<class Entries, class Parse>
static TeamDataHandler::Board<Entries> parseBoard(const Dynamic& reply, Parse parse) {
    TeamDataHandler::Board<Entries> board;
    for (const Dynamic& record : readList(reply["records"])) {
        for (const Dynamic& entry : readList(record["leaderboard"]))
            if (auto def = parse(entry)) board.entries.push_back(def);
        if (record.has("my_rank")) board.rank = readInt(record["my_rank"]);
    }
    return board;
}

TeamDataHandler::Board<TeamDataHandler::Teams>
TeamDataHandler::parseLeaderboardTeamsDataFromServer(const Dynamic& reply) {
    return parseBoard<Teams>(reply, parseTeamDataFromServer);
}

TeamDataHandler::Board<TeamDataHandler::Players>
TeamDataHandler::parseLeaderboardMembersDataFromServer(const Dynamic& reply) {
    return parseBoard<Players>(reply, parseTeamPlayerDataFromServer);
}

// Help

void TeamDataHandler::putRequestOnCooldown(int definitionId) {
    _myHelpRequestCooldowns[definitionId] = ServerTime::now();
}

int TeamDataHandler::getRequestHelpTimeById(int definitionId) {
    auto asked = _myHelpRequestCooldowns.find(definitionId);
    if (asked == _myHelpRequestCooldowns.end()) return -1;
    int cooldown = _core->getLoadersManager()->getTeamRequestsLoader()->getCooldownSeconds(definitionId);
    int left = cooldown + asked->second - ServerTime::now();
    if (left < 0) _myHelpRequestCooldowns.erase(asked);
    return std::max(left, -1);
}

// Gifts

TeamDataHandler::Gifts TeamDataHandler::takeDonationsSentToMe() {
    Gifts gifts = std::exchange(_donationsSentToMe, {});
    for (const Ref<TeamDonationDef>& gift : gifts) take(gift->type, gift->objectId, gift->amount, true);
    return gifts;
}

/// Those that wait may be the same ones. Should some be left, the server lists them again.
int TeamDataHandler::takeProgress(const std::string& type, int objectId, int amount) {
    if (amount < 1) return 0;
    int rest = _gifts.restOfProgress(type, objectId, amount);
    if (rest < 1) return 0;
    take(type, objectId, rest, false);
    std::erase_if(_donationsSentToMe,
                  [&](const Ref<TeamDonationDef>& gift) { return gift->type == type && gift->objectId == objectId; });
    return rest;
}

void TeamDataHandler::take(const std::string& type, int objectId, int amount, bool wasListed) {
    _gifts.take(type, objectId, amount, wasListed);
    _core->getInventoryManager()->addReward("TeamDataHandler.take", type, objectId, amount);
    _core->getDataManager()->teamClaimRequestDonation(type, objectId, amount, bind(this, [this] { _gifts.confirm(); }));
}

void TeamDataHandler::dispose_protected() {
    _invitationsReceivedByMe.clear();
    AbstractGameObject::dispose_protected();
}
