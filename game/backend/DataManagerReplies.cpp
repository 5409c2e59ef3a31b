/*
 * Takes in what the server says about a posted packet and decides whether the queue may go on.
 * stackResponseHandler runs the commands of an answer once, then compares its number with
 * _waiting_response; a match goes to handleTasks, which checks the actions one by one and passes
 * confirmed ones to their follow-ups. Only when all of them are confirmed is _waiting_response set
 * to 0, which lets flush send the next packet. Error codes and lost connections come in by their
 * own handlers, which either resend the packet or show an error through _core.
 */
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorage.h"
#include "engine/tween/GTween.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/IVideoRewardsManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/Session.h"
#include "game/backend/clientCommands/ClientCommandsManager.h"
#include "game/backend/http/PHP.h"
#include <algorithm>
#include <unordered_map>

namespace {
// mandatoryId and mandatoryText log under this name too.
constexpr const char* NAME = "DataManager.stackResponseHandler";
constexpr double BUSY_PAUSE = 2;       // seconds until a server that can't answer now is asked again
constexpr int TEAM_REFUSED = 11;       // the team's type changed, or it is full

/// They are the player's, though he leaves meanwhile.
bool bringsGoods(const std::string& action) {
    // These two get their follow-up even while _hasFollowUps is false.
    return action == "add_tessaly_promo_reward" || action == "confirm_crosspromo_reward";
}
}// namespace

void DataManager::stackResponseHandler(const Dynamic& data) {
    if (isDisposed()) return;
    if (_core) _core->hideNoConnectionIndicator();
    // fireAway noted that gems were dirty when it posted. The first answer afterwards clears the
    // mark, even a late one, since the packet number is looked at only below.
    if (_calledWhileGemsDirty) {
        MurroError::info("called while gems dirty");
        if (_core) _core->setGemsDirty(false);
        _calledWhileGemsDirty = false;
    }
    // If packet 7 is answered twice, the second insert fails and its commands are skipped. Number
    // 0 never enters the set, so such an answer has its commands run each time.
    int id = readInt(data["tasks_id"]);
    // A packet that was sent again may be answered again, with the same commands.
    if (id == 0 || _answered.insert(id).second) _clientCommandsManager->processResponse(data);
    if (id != 0 && id == _waiting_response) {
        // Timers and other posts of this packet end before the follow-ups run, so it isn't sent
        // again meanwhile and no second answer to it comes from them.
        disposeTimers();
        endPosts();
        handleTasks(data);
        if (data["global"]["refresh_team"].toBool()) {
            MurroError::info(" ----------------------------------------- TEAMS REFRESH TEAM "
                             "----------------------------------------- ");
            onTeamResetCallback.dispatch("");
        }
        // Set before the dispatch, so listeners already see the new time.
        _lastSyncResponseTimestamp = roundHalfUp(ServerTime::getTimestamp());
        onSynchronizeReply.dispatch();
        return;
    }
    MurroError::info("Packet disposed receivedTask: " + formatNumber(id) +
                     " waiting task: " + formatNumber(_waiting_response));
    // Any other result in an answer that isn't awaited is logged, with at most 1000 characters
    // when there is no description, and ends all sending through kill.
    if (data["result"].toText() == "OK") return;       // a late answer to a packet that is done
    std::string desc = readText(data["desc"]);
    MurroError::error(NAME, desc.empty() ? data.toText().substr(0, 1000) : desc);
    kill();
}

void DataManager::handleTasks(const Dynamic& data) {
    // The server's own count is the measure: the packet passes only if as many actions came back
    // OK.
    int count = readInt(data["tasks_count"]), good = 0;
    bool noError = true;
    std::string invalid;
    // Bounded by the size of the answer as well, so a count that is too high can't make the loop
    // run on.
    for (int i = 0; i < std::min(count, data.size()); ++i) {
        Dynamic task = data["task_" + formatNumber(i)];
        // A missing entry adds nothing to good. With a count of 3 and task_1 absent, good ends at
        // 2 and the packet is refused.
        if (task.isNull()) continue;
        std::string action = task["action"].toText(), result = task["result"].toText();
        if (result == "OK") {
            ++good;
            // Runs before the later entries are looked at, so a confirmed action has had its
            // follow-up even if the packet as a whole is refused.
            if (_hasFollowUps || bringsGoods(action)) handleTaskAction(task, action);
        } else if (result == "ERROR") {
            // reportTaskError has then shown the error already, and the general message below is
            // left out.
            noError = false;
            reportTaskError(task, action);
        } else {
            MurroError::info("Invalid: " + task.toJson());
            invalid += (invalid.empty() ? "" : ", ") + action;
        }
    }
    // Otherwise the packet stays awaited: nothing more is sent, and the error view offers to start anew.
    _isRefused = good != count;
    // Setting this to 0 releases the queue. It also overwrites the -1 of a kill called by a
    // follow-up; _killed stays set.
    if (!_isRefused) _waiting_response = 0;
    else if (noError && _core)
        _core->serverError(_core->getText("CLMA07"),
                           formatNumber(good) + " != " + formatNumber(count) + " Invalid tasks:\n" +
                               (invalid.empty() ? "null" : invalid),
                           0, "", "invalid server resposne");
}

void DataManager::reportTaskError(const Dynamic& task, const std::string& action) {
    // Clearing the lines after the warning keeps them out of the next report.
    auto report = [](const char* name, std::vector<std::string>& lines, const char* delimiter) {
        MurroError::warning(name, join(lines, delimiter), false);
        lines.clear();
    };
    std::string desc = task["desc"].toText();
    // The collected slot changes are sent along only if unloading a pot has failed, logging is on
    // and there is something to report.
    if (action == "unload_pot_recipe" && unload_pot_recipe_log == 1 && !slotChanges.empty())
        report("unload_pot_recipe", slotChanges, ";");
    // The cause is recognised by the wording of the server's description, so a changed text there
    // would silently end this report.
    if (config_stamina_log == 1 && contains(desc, "insufficient stamina") && !staminaLogs.empty())
        report("insufficient_stamina", staminaLogs, "|");
    if (_core) _core->serverError(_core->getText("CLMA07"), desc, 0, task["error_key"].toText());
}

int DataManager::mandatoryId(const Dynamic& task, const std::string& action, const char* field) {
    // A missing field only brings a warning; the value is read and returned all the same, and the
    // caller's follow-up goes on.
    if (!task.has(field)) MurroError::warning(NAME, action + " returned no " + field);
    return readInt(task[field]);
}

std::string DataManager::mandatoryText(const Dynamic& task, const std::string& action, const char* field) {
    if (!task.has(field)) MurroError::warning(NAME, action + " returned no " + field);
    return task[field].toText();
}

/// What follows once the server has confirmed an action. Most need nothing.
void DataManager::handleTaskAction(const Dynamic& task, const std::string& action) {
    using FollowUp = void (*)(DataManager&, const Dynamic& task, const std::string& action);
    // Built once, at the first call. The entries are plain function pointers and can't capture
    // anything, so the manager comes in as a parameter.
    static const std::unordered_map<std::string, FollowUp> FOLLOW_UPS = {
        {"accept_gift", [](DataManager&, const Dynamic&, const std::string&) { MurroError::info("Confirming gift!"); }},
        {"add_tessaly_promo_reward",
         [](DataManager& m, const Dynamic&, const std::string&) { std::exchange(m._tessalyPromoCallback, {})(); }},
        {"change_level",
         [](DataManager& m, const Dynamic& task, const std::string&) {
             MurroError::info("change_level");
             // Shares its callback with enter_mine, so whoever sets _enterMineCallback must cope
             // with the answers to both.
             m._enterMineCallback(task);
         }},
        {"change_player_language",
         [](DataManager& m, const Dynamic& task, const std::string&) {
             if (m._core) m._core->changeLang(task["lang"].toText());
         }},
        {"confirm_crosspromo_reward",
         [](DataManager& m, const Dynamic& task, const std::string&) { m.onCrossPromoReward.dispatch(task); }},
        {"Deletion:CancelDeletion", [](DataManager& m, const Dynamic&, const std::string&) { m.restartSoon(); }},
        {"Deletion:RequestDeletion", [](DataManager& m, const Dynamic&, const std::string&) { m.restartSoon(); }},
        {"enter_city",
         [](DataManager& m, const Dynamic& task, const std::string&) {
             MurroError::info("Selecting city");
             m._enterCityCallback(task);
         }},
        {"enter_mine",
         [](DataManager& m, const Dynamic& task, const std::string&) {
             MurroError::info("enter_mine");
             m._enterMineCallback(task);
         }},
        {"fake_logout",
         [](DataManager& m, const Dynamic&, const std::string&) {
             // The member is emptied before the call, so the callback runs once and may set a new
             // one. kill comes last, after the callback has had its turn.
             std::exchange(m._fakeLogoutCallback, {})();
             MurroError::info("User logged out!");
             m.kill();
         }},
        {"get_floor_data",
         [](DataManager& m, const Dynamic& task, const std::string&) {
             MurroError::info("get_floor_data");
             m._getFloorDataCallback(task);
         }},
        {"logout_device", [](DataManager& m, const Dynamic&, const std::string&) { m.logoutDevice_response(); }},
        {"murro_skin_select_character",
         [](DataManager& m, const Dynamic&, const std::string&) { m._murroSkinSelectCharacterCallback.dispatch(); }},
        {"open_mystery_box",
         [](DataManager& m, const Dynamic& task, const std::string&) {
             m._mysteryBoxOpenCallback(readInt(task["mystery_box_uuid"]), readInt(task["mystery_box_id"]),
                                       task["mystery_box_items"]["item"]);
         }},
        {"ping",
         [](DataManager& m, const Dynamic&, const std::string&) {
             // One confirmed ping serves all waiting callbacks, and a second ping in the same
             // packet finds the list empty. They are taken from the back, so the newest is
             // scheduled first.
             for (; !m._pingCallbacks.empty(); m._pingCallbacks.pop_back()) GTween::delay(0, m._pingCallbacks.back());
         }},
        {"process_waiting_rewards",
         [](DataManager& m, const Dynamic& task, const std::string&) {
             if (m._videoRewardsManager) m._videoRewardsManager->parseVideoAdLimit(task);
         }},
        {"reset", [](DataManager&, const Dynamic&, const std::string&) { MurroError::info("Reseting mine plan!"); }},
        {"reset_city", [](DataManager&, const Dynamic&, const std::string&) { MurroError::info("Reseting city!"); }},
        {"visit_camp", [](DataManager&, const Dynamic&, const std::string&) { MurroError::info("Visiting friend!"); }},

        {"team_accept_application",
         [](DataManager& m, const Dynamic& task, const std::string&) {
             // Code 11 gives false; any other code counts as accepted, as the task itself was OK.
             // Joining and accepting an invitation work alike.
             m._acceptApplicationCallback.dispatch(readInt(task["c_code"]) != TEAM_REFUSED);
         }},
        {"team_join",
         [](DataManager& m, const Dynamic& task, const std::string&) {
             m._teamJoin_callback.dispatch(readInt(task["c_code"]) != TEAM_REFUSED);
         }},
        {"team_accept_invitation",
         [](DataManager& m, const Dynamic& task, const std::string&) {
             m._teamAcceptInvitation_callback.dispatch(readInt(task["c_code"]) != TEAM_REFUSED);
         }},
        {"team_change_member_name",
         [](DataManager& m, const Dynamic&, const std::string&) { m._teamEditMemberNamePaid_callback.dispatch(); }},
        {"team_change_member_name_free",
         [](DataManager& m, const Dynamic&, const std::string&) { m._teamEditMemberNameFree_callback.dispatch(); }},
        {"team_claim_request_donation",
         [](DataManager& m, const Dynamic&, const std::string&) { m._claimRequestDonationCallback.dispatch(); }},
        {"team_create",
         [](DataManager& m, const Dynamic& task, const std::string& action) {
             m._teamCreate_callback.dispatch(m.mandatoryId(task, action, "team_id"));
         }},
        {"team_create_member",
         [](DataManager& m, const Dynamic& task, const std::string& action) {
             // Read into a variable first because C++ doesn't fix the order in which arguments are
             // evaluated; this way a warning about the token comes before one about the country.
             std::string token = m.mandatoryText(task, action, "firebase_token");
             m._playerCreateCallback.dispatch(token, m.mandatoryText(task, action, "country"));
         }},
        {"team_delete", [](DataManager& m, const Dynamic&, const std::string&) { m._teamDelete_callback.dispatch(); }},
        {"team_edit", [](DataManager& m, const Dynamic&, const std::string&) { m._teamEdit_callback.dispatch(); }},
        {"team_edit_member",
         [](DataManager& m, const Dynamic&, const std::string&) { m._teamEditMember_callback.dispatch(); }},
        {"team_kick",
         [](DataManager& m, const Dynamic&, const std::string&) { m._teamKickMember_callback.dispatch(); }},
        {"team_leave", [](DataManager& m, const Dynamic&, const std::string&) { m._teamLeave_callback.dispatch(); }},
        {"team_reject_application",
         [](DataManager& m, const Dynamic& task, const std::string& action) {
             m._rejectApplicationCallback.dispatch(m.mandatoryId(task, action, "member_id"));
         }},
        {"team_remove_notification",
         [](DataManager& m, const Dynamic&, const std::string&) { m._teamRemoveNotificationCallback.dispatch(); }},
        {"team_send_invitation",
         [](DataManager& m, const Dynamic&, const std::string&) { m._teamSendInvitation_callback.dispatch(); }},
        {"team_send_request",
         [](DataManager& m, const Dynamic& task, const std::string&) {
             // Without a request_id the listeners hear nothing, and no warning is logged, unlike
             // with mandatoryId.
             if (task.has("request_id")) m._sendRequestCallback.dispatch(readInt(task["request_id"]));
         }},
    };
    auto found = FOLLOW_UPS.find(action);
    // An action without an entry is simply done.
    if (found != FOLLOW_UPS.end()) found->second(*this, task, action);
}

void DataManager::restartSoon() {
    kill();
    if (!_core) return;
    // The delayed call is bound to the core and holds its own pointer, so it doesn't depend on
    // this manager still being there after the 2 seconds.
    IBackendCore* core = _core;
    GTween::delay(2, bind(core, [core] { core->restart(); }));
}

void DataManager::logoutDevice_response() {
    // The id and the stored login go before _core is checked, so they are cleared even without
    // one, and before the restart, which would otherwise find the old login.
    Session::setUid("");
    if (IPersistentStorage* settings = PersistentStorage::getByKey("QV")) {
        settings->storeString("login", "");
        settings->storeString("password", "");
    }
    if (!_core) return;
    _core->deviceLoggedOut();
    _core->restart();
}

void DataManager::handleErrorCodeFromServer(int code, const Dynamic& response) {
    disposeTimers();
    endPosts();
    // What isn't the server's answer, such as a hotel's login page, has refused nothing: the packet leaves once more when
    // the game starts anew, and counts once.
    bool isServers = response["error_code"].toText() != "CLMA07";
    // sendEverything doesn't keep a refused packet for the next start. The teams warning is left
    // out because that packet is resent, and the flag is set before the _core check so that it
    // holds without one.
    _isRefused = isServers && _waiting_response > 0 && code != PHP::CLIENT_TEAMS_SERVER_WARNING;
    if (!_core) return;
    if (code == PHP::CLIENT_INVALID_VERSION || code == PHP::CLIENT_INCOMPATIBLE_CONTENT) _core->errorNewServerVersion();
    else if (code == PHP::CLIENT_TEAMS_SERVER_WARNING) {
        _core->errorTeamsServerWarning();
        // Goes through the usual counting, so a server that stays busy uses up the tries like a
        // lost connection. Before the profile has arrived, the generator call is repeated after
        // BUSY_PAUSE instead.
        if (_waiting_response > 0) resendHandler();    // the actions in it still count
        else if (!_was_generator) GTween::delay(BUSY_PAUSE, bind(this, &DataManager::callGenerator_ioError));
    } else {
        // The player's text is chosen by the code, while the whole response goes along as the
        // description.
        _core->serverError(_core->getText(PHP::getErrorMsgFromErrorCode(code)), response.toText(), code,
                           response["error_key"].toText());
    }
}

void DataManager::stackErrorHandler() {
    if (isDisposed()) return;
    if (_core) _core->showNoConnectionIndicator();
    // Clearing _timer is also the signal that ends the wait in sendEverything, which then decides
    // itself about a later resend.
    if (_isLeaving) disposeTimers();                       // this try doesn't count
    else resendHandler();
}
