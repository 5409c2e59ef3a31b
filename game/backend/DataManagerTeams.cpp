#include "base/Numbers.h"
#include "game/backend/DataManager.h"
#include "game/backend/IVideoRewardsManager.h"

void DataManager::murroSkinSelectCharacter(int p_skin_id) {
    addTask(DataStackTask("murro_skin_select_character").with("skin_id", p_skin_id), AT_ONCE);
}

// The player as a member

void DataManager::teamCreateMemeber(const std::string& p_name, int p_logoId) {
    addTask(DataStackTask("team_create_member").with("name", p_name).with("logo_id", p_logoId), AT_ONCE);
}
void DataManager::teamEditMemeber(const std::string& p_name, int p_logoId) {
    addTask(DataStackTask("team_edit_member").with("name", p_name).with("logo_id", p_logoId));
}
void DataManager::teamEditMemeberNameFree(const std::string& p_name) {
    addTask(DataStackTask("team_change_member_name_free").with("name", p_name));
}
void DataManager::teamEditMemeberNamePaid(const std::string& p_name) {
    addTask(DataStackTask("team_change_member_name").with("name", p_name));
}
void DataManager::teamRemoveNotification(int p_notificationId) {
    addTask(DataStackTask("team_remove_notification").with("id", p_notificationId), AT_ONCE);
}

// Joining and leaving

static DataStackTask ofTeam(const char* action, int team) { return DataStackTask(action).with("team_id", team); }
static DataStackTask ofMember(const char* action, int team, int member) {
    return ofTeam(action, team).with("member_id", member);
}

void DataManager::teamSendApplication(int p_teamId) { addTask(ofTeam("team_send_application", p_teamId), AT_ONCE); }
void DataManager::teamCancelApplication(int p_teamId) { addTask(ofTeam("team_cancel_application", p_teamId), AT_ONCE); }
void DataManager::teamAcceptApplication(int p_teamId, int p_memberId) {
    addTask(ofMember("team_accept_application", p_teamId, p_memberId), AT_ONCE);
}
void DataManager::teamRejectApplication(int p_teamId, int p_memberId) {
    addTask(ofMember("team_reject_application", p_teamId, p_memberId), AT_ONCE);
}
void DataManager::teamSendInvitation(int p_teamId, int p_playerId) {
    addTask(ofMember("team_send_invitation", p_teamId, p_playerId), AT_ONCE);
}
void DataManager::teamCancelInvitation(int p_teamId, int p_playerId) {
    addTask(ofMember("team_cancel_invitation", p_teamId, p_playerId), AT_ONCE);
}
void DataManager::teamAcceptInvitation(int p_teamId) { addTask(ofTeam("team_accept_invitation", p_teamId), AT_ONCE); }
void DataManager::teamRejectInvitation(int p_teamId) { addTask(ofTeam("team_reject_invitation", p_teamId), AT_ONCE); }
void DataManager::teamJoin(int p_teamId) { addTask(ofTeam("team_join", p_teamId), AT_ONCE); }
void DataManager::teamLeave(int p_teamId) { addTask(ofTeam("team_leave", p_teamId), AT_ONCE); }
void DataManager::teamDelete(int p_teamId) { addTask(ofTeam("team_delete", p_teamId), AT_ONCE); }
void DataManager::teamKickMember(int p_teamId, int p_playerId) {
    addTask(ofMember("team_kick", p_teamId, p_playerId), AT_ONCE);
}
void DataManager::teamTransferLeadership(int p_teamId, int p_playerId) {
    addTask(ofMember("team_transfer_leadership", p_teamId, p_playerId), AT_ONCE);
}

void DataManager::teamCreate(const std::string& p_name, const std::string& p_description, int p_isOpen, int p_minLevel,
                             int p_logoId) {
    addTask(DataStackTask("team_create")
                .with("name", p_name)
                .with("description", p_description)
                .with("is_open", p_isOpen)
                .with("min_level", p_minLevel)
                .with("logo_id", p_logoId),
            AT_ONCE);
}

void DataManager::teamEdit(int p_teamId, const std::string& p_name, const std::string& p_description, int p_isOpen,
                           int p_minLevel, int p_logoId) {
    addTask(ofTeam("team_edit", p_teamId)
                .with("name", p_name)
                .with("description", p_description)
                .with("is_open", p_isOpen)
                .with("min_level", p_minLevel)
                .with("logo_id", p_logoId));
}

// Helping each other

void DataManager::teamSendRequest(int p_teamId, int p_defId) {
    addTask(ofTeam("team_send_request", p_teamId).with("def_id", p_defId), AT_ONCE);
}
void DataManager::teamDonateRequest(int p_teamId, int p_requestId) {
    addTask(ofTeam("team_donate_request", p_teamId).with("request_id", p_requestId), AT_ONCE);
}

void DataManager::teamClaimRequestDonation(const std::string& p_type, int p_objectId, int p_amount) {
    addTask(DataStackTask("team_claim_request_donation")
                .with("type", p_type)
                .with("object_id", p_objectId)
                .with("amount", p_amount),
            AT_ONCE);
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
