#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "game/backend/DataManager.h"
#include "game/backend/IVideoRewardsManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/http/PHP.h"

/// The team's type may have changed meanwhile, or it is full; he leads it no more, or somebody has taken the name.
static bool isRefused(const Dynamic& result) { return readInt(result["c_code"]) == PHP::CLIENT_TEAMS_SERVER_WARNING; }
static DataStackTask::Reply unlessRefused(const Callback<bool>& callback) {
    return bind([callback](const Dynamic& result) { callback(!isRefused(result)); });
}

static Dynamic mandatory(const Dynamic& result, const char* field) {
    if (!result.has(field))
        MurroError::warning("DataManager.stackResponseHandler", result["action"].toText() + " returned no " + field);
    return result[field];
}

void DataManager::murroSkinSelectCharacter(int p_skin_id, const Callback<>& p_callback) {
    addTask(DataStackTask("murro_skin_select_character").with("skin_id", p_skin_id).onReply(p_callback),
            SendTime::AT_ONCE);
}

// The player as a member

void DataManager::teamCreateMemeber(const std::string& p_name, int p_logoId,
                                    const Callback<bool, const std::string&, const std::string&>& p_callback) {
    addTask(DataStackTask("team_create_member")
                .with("name", p_name)
                .with("logo_id", p_logoId)
                .onReply(bind([p_callback](const Dynamic& result) {
                    if (isRefused(result)) return p_callback(false, "", "");
                    std::string token = mandatory(result, "firebase_token").toText();
                    p_callback(true, token, mandatory(result, "country").toText());
                })),
            SendTime::AT_ONCE);
}
void DataManager::teamEditMemeber(const std::string& p_name, int p_logoId, const Callback<>& p_callback) {
    addTask(DataStackTask("team_edit_member").with("name", p_name).with("logo_id", p_logoId).onReply(p_callback));
}
void DataManager::teamEditMemeberNameFree(const std::string& p_name, const Callback<bool>& p_callback) {
    addTask(DataStackTask("team_change_member_name_free").with("name", p_name).onReply(unlessRefused(p_callback)));
}
void DataManager::teamEditMemeberNamePaid(const std::string& p_name, const Callback<bool>& p_callback) {
    addTask(DataStackTask("team_change_member_name").with("name", p_name).onReply(unlessRefused(p_callback)));
}
void DataManager::teamRemoveNotification(int p_notificationId, const Callback<>& p_callback) {
    addTask(DataStackTask("team_remove_notification").with("id", p_notificationId).onReply(p_callback),
            SendTime::AT_ONCE);
}

// Joining and leaving

static DataStackTask ofTeam(const char* action, int team) { return DataStackTask(action).with("team_id", team); }
static DataStackTask ofMember(const char* action, int team, int member) {
    return ofTeam(action, team).with("member_id", member);
}

void DataManager::teamSendApplication(int p_teamId) {
    addTask(ofTeam("team_send_application", p_teamId), SendTime::AT_ONCE);
}
void DataManager::teamCancelApplication(int p_teamId) {
    addTask(ofTeam("team_cancel_application", p_teamId), SendTime::AT_ONCE);
}
void DataManager::teamAcceptApplication(int p_teamId, int p_memberId, const Callback<bool>& p_callback) {
    addTask(ofMember("team_accept_application", p_teamId, p_memberId).onReply(unlessRefused(p_callback)),
            SendTime::AT_ONCE);
}
void DataManager::teamRejectApplication(int p_teamId, int p_memberId, const Callback<>& p_callback) {
    addTask(ofMember("team_reject_application", p_teamId, p_memberId).onReply(p_callback), SendTime::AT_ONCE);
}
void DataManager::teamSendInvitation(int p_teamId, int p_playerId, const Callback<>& p_callback) {
    addTask(ofMember("team_send_invitation", p_teamId, p_playerId).onReply(p_callback), SendTime::AT_ONCE);
}
void DataManager::teamCancelInvitation(int p_teamId, int p_playerId) {
    addTask(ofMember("team_cancel_invitation", p_teamId, p_playerId), SendTime::AT_ONCE);
}
void DataManager::teamAcceptInvitation(int p_teamId, const Callback<bool>& p_callback) {
    addTask(ofTeam("team_accept_invitation", p_teamId).onReply(unlessRefused(p_callback)), SendTime::AT_ONCE);
}
void DataManager::teamRejectInvitation(int p_teamId) {
    addTask(ofTeam("team_reject_invitation", p_teamId), SendTime::AT_ONCE);
}
void DataManager::teamJoin(int p_teamId, const Callback<bool>& p_callback) {
    addTask(ofTeam("team_join", p_teamId).onReply(unlessRefused(p_callback)), SendTime::AT_ONCE);
}
void DataManager::teamLeave(int p_teamId, const Callback<>& p_callback) {
    addTask(ofTeam("team_leave", p_teamId).onReply(p_callback), SendTime::AT_ONCE);
}
void DataManager::teamDelete(int p_teamId, const Callback<>& p_callback) {
    addTask(ofTeam("team_delete", p_teamId).onReply(p_callback), SendTime::AT_ONCE);
}
void DataManager::teamKickMember(int p_teamId, int p_playerId, const Callback<>& p_callback) {
    addTask(ofMember("team_kick", p_teamId, p_playerId).onReply(p_callback), SendTime::AT_ONCE);
}
void DataManager::teamTransferLeadership(int p_teamId, int p_playerId, const Callback<>& p_callback) {
    addTask(ofMember("team_transfer_leadership", p_teamId, p_playerId).onReply(p_callback), SendTime::AT_ONCE);
}

void DataManager::teamCreate(const std::string& p_name, const std::string& p_description, int p_isOpen, int p_minLevel,
                             int p_logoId, const Callback<int>& p_callback) {
    addTask(DataStackTask("team_create")
                .with("name", p_name)
                .with("description", p_description)
                .with("is_open", p_isOpen)
                .with("min_level", p_minLevel)
                .with("logo_id", p_logoId)
                .onReply(bind([p_callback](const Dynamic& result) {
                    p_callback(isRefused(result) ? 0 : readInt(mandatory(result, "team_id")));
                })),
            SendTime::AT_ONCE);
}

void DataManager::teamEdit(int p_teamId, const std::string& p_name, const std::string& p_description, int p_isOpen,
                           int p_minLevel, int p_logoId, const Callback<bool>& p_callback) {
    addTask(ofTeam("team_edit", p_teamId)
                .with("name", p_name)
                .with("description", p_description)
                .with("is_open", p_isOpen)
                .with("min_level", p_minLevel)
                .with("logo_id", p_logoId)
                .onReply(unlessRefused(p_callback)));
}

// Helping each other

void DataManager::teamSendRequest(int p_teamId, int p_defId, const Callback<>& p_callback) {
    addTask(ofTeam("team_send_request", p_teamId).with("def_id", p_defId).onReply(p_callback), SendTime::AT_ONCE);
}
void DataManager::teamDonateRequest(int p_teamId, int p_requestId) {
    addTask(ofTeam("team_donate_request", p_teamId).with("request_id", p_requestId), SendTime::AT_ONCE);
}

void DataManager::teamClaimRequestDonation(const std::string& p_type, int p_objectId, int p_amount,
                                           const Callback<>& p_callback) {
    addTask(DataStackTask("team_claim_request_donation")
                .with("type", p_type)
                .with("object_id", p_objectId)
                .with("amount", p_amount)
                .onReply(p_callback),
            SendTime::AT_ONCE);
}

// The team chest. The device has drawn the task that follows already.

void DataManager::claimTeamChestTask(int p_confirmedTaskId, int p_generatedNewTaskDefId) {
    DataStackTask task("claim_team_chest_reward");
    task.with("task_def_id", p_confirmedTaskId).trace("," + formatNumber(p_generatedNewTaskDefId));
    if (p_generatedNewTaskDefId > 0) task.element("generated_task_def_id", p_generatedNewTaskDefId);
    addTask(task);
}

void DataManager::changeTeamChestTask(int p_canceledTaskId, int p_generatedNewTaskDefId,
                                      const VideoRewardGeneratedId* p_generated_video_reward) {
    DataStackTask task("cancel_team_chest_reward", "change_team_chest_reward," + formatNumber(p_canceledTaskId) + "," +
                                                       formatNumber(p_generatedNewTaskDefId));
    task.element("task_def_id", p_canceledTaskId);
    if (p_generated_video_reward)
        task.element("video_ad_reward_id", p_generated_video_reward->generated_def_id)
            .element("video_ad_def_id", p_generated_video_reward->def_id);
    else task.element("gems", 1);
    if (p_generatedNewTaskDefId > 0) task.element("generated_task_def_id", p_generatedNewTaskDefId);
    addTask(task);
}
