#pragma once
#include "base/Dynamic.h"
#include "game/backend/BackendManagers.h"
#include <string>

class ServerApiCall;

/// The JSON API of the game server: one method a call. The callback gets the whole reply of a call that succeeded; of
/// one that failed it hears nothing, unless the method takes a second callback for that.
class ServerApi : public AbstractGameObject, public IBackendManagerInstance {
public:
    static inline const std::string SERVER_API = "server-api";
    using Reply = Callback<const Dynamic&>;
    using Failure = Callback<const std::string&, int>;         // text and code

    void directMessageUnread(const Reply& callback);
    void directUnconfirmedBoxes(const Reply& callback);
    void activePack(const Reply& callback);
    void getValidInquiryQuestion(const Reply& callback);
    void gdprAgree(const Reply& callback = {});
    void downloadAgree(const Reply& callback = {});
    void gdprDisagree(const Reply& callback = {});
    void crossPromo(const Reply& callback);
    void getGlobalContractProgress(int contractId, const Reply& callback);
    void getGlobalContractStats(int contractId, const Reply& callback);
    void getPriceLevel(const Reply& callback);
    void revealFindThePairCard(const Dynamic& data, const Reply& callback, const Failure& failCallback);

    // Teams
    void getMyPlayerAndTeam(const Reply& callback);
    void getTeamDetail(int teamId, const Reply& callback);
    void searchForTeam(const std::string& search, const Reply& callback);
    void getRecommendedTeams(const Reply& callback);
    void getTeamLeaderboard(const std::string& country, const Reply& callback);
    void getTeamMembersLeaderboard(const std::string& country, const Reply& callback);
    void checkTeamNameUnique(const std::string& name, const Reply& callback);
    void checkTeamPlayerNameUnique(const std::string& name, const Reply& callback);
    void getFirebaseToken(const Reply& callback);
    void getChatInfo(const std::string& teamId, const Reply& callback);
    void getMyApplications(const Reply& callback);
    void getMyInvites(const Reply& callback);
    void getInvites(int teamId, const Reply& callback);
    void getLeaderBoard(int leaderboardId, const Reply& callback, const Failure& failCallback);

    static Ref<ServerApiCall> createServerApiCall(const std::string& path, bool isPost = false,
                                                  const Dynamic& data = {}, bool isTeamCall = false);
};
