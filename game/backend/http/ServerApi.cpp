#include "game/backend/http/ServerApi.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/log/MurroError.h"
#include "game/backend/Session.h"
#include "game/backend/http/ServerApiCall.h"

namespace {

void get(const std::string& path, const ServerApi::Reply& callback) {
    ServerApi::createServerApiCall(path)->onComplete(callback)->process();
}

/// The player looks at the page that it fills.
void team(const std::string& path, const ServerApi::Reply& callback, const ServerApi::Failure& failed,
          double patience = 10) { // seconds, for each of its tries
    Ref<ServerApiCall> call = ServerApi::createServerApiCall(path, false, {}, true);
    call->setSilenceLimit(patience);
    call->onComplete(callback)->onFailed(failed)->process();
}

/// He waits with his new name.
void name(const std::string& path, const ServerApi::Reply& callback, const ServerApi::Failure& failed) {
    team(path, callback, failed, 5);
}

const std::string& player() { return Session::getUid(); }

} // namespace

Ref<ServerApiCall> ServerApi::createServerApiCall(const std::string& path, bool isPost, const Dynamic& data,
                                                  bool isTeamCall) {
    MurroError::info("api:" + path + " post:" + (isPost ? "true" : "false") + " data:" + data.toText("null"));
    std::string url = Session::path_server + SERVER_API + "/" + path + (contains(path, "?") ? "&" : "?") +
                      "client_version=" + Config::VERSION_NUMBER;
    return make<ServerApiCall>(url, isPost, Session::verification_key, data, path, isTeamCall);
}

void ServerApi::directMessageUnread(const Reply& callback) { get("direct-messages/unread/" + player(), callback); }
void ServerApi::directUnconfirmedBoxes(const Reply& callback) { get("mystery-box/unconfirmed/" + player(), callback); }
void ServerApi::activePack(const Reply& callback) { get("active-packs/" + player(), callback); }
void ServerApi::getValidInquiryQuestion(const Reply& callback) { get("valid-inquiry-question/" + player(), callback); }
void ServerApi::gdprAgree(const Reply& callback) { get("gdpr/agree/" + player(), callback); }
void ServerApi::downloadAgree(const Reply& callback) { get("additional-download/accept/" + player(), callback); }
void ServerApi::gdprDisagree(const Reply& callback) { get("gdpr/disagree/" + player(), callback); }
void ServerApi::crossPromo(const Reply& callback) { get("cross-promo/" + player(), callback); }
void ServerApi::getPriceLevel(const Reply& callback) { get("price-level/" + player(), callback); }

void ServerApi::getGlobalContractProgress(int contractId, const Reply& callback) {
    get("global-contract-progress/" + formatNumber(contractId), callback);
}

void ServerApi::getGlobalContractStats(int contractId, const Reply& callback) {
    get("global-contract/player-rank/" + player() + "/" + formatNumber(contractId), callback);
}

void ServerApi::revealFindThePairCard(const Dynamic& data, const Reply& callback, const Failure& failCallback) {
    constexpr double PATIENCE = 10; // seconds: the player looks at the card
    Ref<ServerApiCall> call = createServerApiCall("find-the-pair/" + player() + "/flip-card", true, data);
    call->setSilenceLimit(PATIENCE);
    call->onComplete(callback)->onFailed(failCallback)->process();
}

void ServerApi::getMyPlayerAndTeam(const Reply& callback, const Failure& failed) { team("teams/my", callback, failed); }
void ServerApi::getTeamDetail(int teamId, const Reply& callback, const Failure& failed) {
    team("teams/detail?team_id=" + formatNumber(teamId), callback, failed);
}
void ServerApi::searchForTeam(const std::string& search, const Reply& callback, const Failure& failed) {
    team("teams/search?search=" + urlEncode(search), callback, failed);
}
void ServerApi::getRecommendedTeams(const Reply& callback, const Failure& failed) {
    team("teams/recommended", callback, failed);
}
void ServerApi::getTeamLeaderboard(const std::string& country, const Reply& callback, const Failure& failed) {
    team("teams/team-leaderboard?country=" + country, callback, failed);
}
void ServerApi::getTeamMembersLeaderboard(const std::string& country, const Reply& callback, const Failure& failed) {
    team("teams/member-leaderboard?country=" + country, callback, failed);
}
void ServerApi::checkTeamNameUnique(const std::string& wanted, const Reply& callback, const Failure& failed) {
    name("teams/is-team-name-unique?name=" + urlEncode(wanted), callback, failed);
}
void ServerApi::checkTeamPlayerNameUnique(const std::string& wanted, const Reply& callback, const Failure& failed) {
    name("teams/is-member-name-unique?name=" + urlEncode(wanted), callback, failed);
}
void ServerApi::getFirebaseToken(const Reply& callback, const Failure& failed) {
    team("teams/get-firebase-token", callback, failed);
}
void ServerApi::getChatInfo(const std::string& teamId, const Reply& callback, const Failure& failed) {
    team("teams/chat-info?team_id=" + teamId, callback, failed);
}
void ServerApi::getMyApplications(const Reply& callback, const Failure& failed) {
    team("teams/my-applications", callback, failed);
}
void ServerApi::getMyInvites(const Reply& callback, const Failure& failed) {
    team("teams/my-invitations", callback, failed);
}
void ServerApi::getInvites(int teamId, const Reply& callback, const Failure& failed) {
    team("teams/invitations?team_id=" + formatNumber(teamId), callback, failed);
}

void ServerApi::getLeaderBoard(int leaderboardId, const Reply& callback, const Failure& failCallback) {
    team("query/get-leaderboard-table?leaderboard_id=" + formatNumber(leaderboardId), callback, failCallback);
}
