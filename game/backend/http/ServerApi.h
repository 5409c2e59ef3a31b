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
    using Failure = Callback<const std::string&, int>; // text and code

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

    // Teams. One of the two is called, once.
    void getMyPlayerAndTeam(const Reply& callback, const Failure& failed);
    void getTeamDetail(int teamId, const Reply& callback, const Failure& failed);
    void searchForTeam(const std::string& search, const Reply& callback, const Failure& failed);
    void getRecommendedTeams(const Reply& callback, const Failure& failed);
    void getTeamLeaderboard(const std::string& country, const Reply& callback, const Failure& failed);
    void getTeamMembersLeaderboard(const std::string& country, const Reply& callback, const Failure& failed);
    void checkTeamNameUnique(const std::string& name, const Reply& callback, const Failure& failed);
    void checkTeamPlayerNameUnique(const std::string& name, const Reply& callback, const Failure& failed);
    void getFirebaseToken(const Reply& callback, const Failure& failed);
    void getChatInfo(const std::string& teamId, const Reply& callback, const Failure& failed);
    void getMyApplications(const Reply& callback, const Failure& failed);
    void getMyInvites(const Reply& callback, const Failure& failed);
    void getInvites(int teamId, const Reply& callback, const Failure& failed);
    void getLeaderBoard(int leaderboardId, const Reply& callback, const Failure& failCallback);

    static Ref<ServerApiCall> createServerApiCall(const std::string& path, bool isPost = false,
                                                  const Dynamic& data = {}, bool isTeamCall = false);
};
