/*
 * Builds the tasks for events, offers, gifts, mail, tracking, small games, daily tasks and the
 * account. A typical method copies its arguments into one DataStackTask and picks a send time.
 * Where the answer matters, a handler travels with the task and acts only once the reply is there,
 * as with mystery boxes, the language, account deletion and the logouts. State outside the task is
 * touched in few places, chiefly Session::testerFakeLogin, which both logouts clear before they
 * queue anything.
 */
#include "base/Numbers.h"
#include "client/Config.h"
#include "client/SystemUtil.h"
#include "game/backend/DataManager.h"
#include "game/backend/IBackendCore.h"
#include "game/backend/JsonValues.h"
#include "game/backend/Session.h"

// Events, packs and offers

void DataManager::purchaseEvent(int p_eventId) {
    addTask(DataStackTask("purchase_event").with("event_id", p_eventId), SendTime::AT_ONCE);
}
// After disposal the view is dropped and no task is built.
void DataManager::viewPack(int p_packId) {
    if (!isDisposed()) addTask(DataStackTask("view_pack").with("pack_id", p_packId));
}
void DataManager::viewTieredOffer(int p_offerId) {
    addTask(DataStackTask("view_tiered_offer").with("tiered_offer_id", p_offerId), SendTime::AT_ONCE);
}
// The tier's element is written by hand, with a space before the closing bracket of both tags and
// a line break at the end. XML allows that space, so the element's name is still
// tiered_offer_tier_id.
void DataManager::buyTieredOffer(int p_offerId, int p_tierId) {
    addTask(DataStackTask("buy_tiered_offer")
                .with("tiered_offer_id", p_offerId)
                .raw("<tiered_offer_tier_id >" + formatNumber(p_tierId) + "</tiered_offer_tier_id >\n"));
}

/// The box's element has no line break after it.
static DataStackTask ofBox(const char* action, int id) {
    // The id goes in twice, once for the trace and once as the element itself. Box 12 gives the
    // trace ",12".
    return DataStackTask(action)
        .trace("," + formatNumber(id))
        .raw("<mystery_box_id>" + formatNumber(id) + "</mystery_box_id>");
}
// The reply comes after this method has returned, so the lambda holds its own copy of the
// callback. It doesn't capture the manager. The two ids are read as ints, but the items node is
// passed on as it came, and the callback has to read it.
void DataManager::openMysteryBox(int p_boxId, const Callback<int, int, const Dynamic&>& p_callback) {
    addTask(ofBox("open_mystery_box", p_boxId).onReply(bind([p_callback](const Dynamic& result) {
        p_callback(readInt(result["mystery_box_uuid"]), readInt(result["mystery_box_id"]),
                   result["mystery_box_items"]["item"]);
    })),
            SendTime::AT_ONCE);
}
// Takes the uuid that openMysteryBox hands to its callback, not the box id. Through ofBox both
// numbers travel in an element named mystery_box_id, so the action decides which of them is meant.
void DataManager::confirmMysteryBox(int p_boxUuid) {
    addTask(ofBox("confirm_mystery_box", p_boxUuid), SendTime::AT_ONCE);
}

// Gifts of partners and promotions

void DataManager::confirmPairedAccountBonus() {
    addTask(DataStackTask("confirm_paired_account_bonus"), SendTime::AT_ONCE);
}
void DataManager::addPartnerReward() { addTask(DataStackTask("add_partner_reward")); }
void DataManager::addTessalyPromoReward(const Callback<>& p_callback) {
    addTask(DataStackTask("add_tessaly_promo_reward").onGoods(p_callback), SendTime::AT_ONCE);
}
void DataManager::claimOfferWallReward(const std::string& p_rewardId) {
    addTask(DataStackTask("OfferWall:Claim").with("id", p_rewardId));
}
void DataManager::confirmCrossPromoReward(int p_promoId, const std::string& p_group, const std::string& p_platform,
                                          const ReplyHandler& p_callback) {
    addTask(DataStackTask("confirm_crosspromo_reward")
                .with("cross_promo_id", p_promoId)
                .with("group", p_group)
                .with("platform", p_platform)
                .onGoods(p_callback),
            SendTime::AT_ONCE);
}

// Messages, mail and questions

void DataManager::markDirectMessageAsRead(int p_messageDefId) {
    addTask(DataStackTask("mark_direct_message_as_read").with("direct_message_def_id", p_messageDefId));
}
// The only task in this file marked UNSCHEDULED; claiming the same mail's rewards goes AT_ONCE.
// Mail ids are strings here and are passed on without being turned into numbers.
void DataManager::newsReadMail(const std::string& p_mailId) {
    addTask(DataStackTask("Mail:ReadMail", "MailReadMail").with("num_id", p_mailId), SendTime::UNSCHEDULED);
}
void DataManager::newsClaimRewards(const std::string& p_mailId) {
    addTask(DataStackTask("Mail:ClaimRewards", "MailClaimRewards").with("num_id", p_mailId), SendTime::AT_ONCE);
}
void DataManager::viewInquiryQuestion(int p_questionId) {
    addTask(DataStackTask("question_view").with("question_id", p_questionId), SendTime::AT_ONCE);
}
void DataManager::answerInquiryQuestion(int p_questionId, int p_answerId) {
    addTask(DataStackTask("question_answer").with("question_id", p_questionId).with("answer_id", p_answerId),
            SendTime::AT_ONCE);
}
// Seven ints follow each other, so a swapped pair compiles without a word; check the order at each
// call. With the usual 32-bit int, p_bytesDownloaded can hold at most 2,147,483,647, just under 2
// GiB.
void DataManager::trackLoading(const std::string& p_type, int p_loadingTime, int p_firstSession, int p_locationId,
                               int p_locationLevel, int p_locationFirstLoad, int p_bytesDownloaded, int p_order) {
    addTask(DataStackTask("track_loading")
                .with("type", p_type)
                .with("loading_time", p_loadingTime)
                .with("first_session", p_firstSession)
                .with("location_id", p_locationId)
                .with("location_level", p_locationLevel)
                .with("location_first_load", p_locationFirstLoad)
                .with("bytes_downloaded", p_bytesDownloaded)
                .with("order", p_order));
}
void DataManager::trackAnalytics(int p_storageEnergy) {
    addTask(DataStackTask("track_analytics").with("storage_energy", p_storageEnergy));
}
void DataManager::pushNotification(const std::string& p_action, const std::string& p_reference, int p_messageId) {
    addTask(DataStackTask("push_notification")
                .with("push_action", p_action)
                .with("push_ref", p_reference)
                .with("push_message_id", p_messageId),
            SendTime::AT_ONCE);
}

// Tile finder, builder event, tower

void DataManager::activateTileFinder(int p_locationId) {
    addTask(DataStackTask("activate_tile_finder").with("location_id", p_locationId), SendTime::AT_ONCE);
}
void DataManager::speedupTileFinder() { addTask(DataStackTask("speed_up_tile_finder"), SendTime::AT_ONCE); }
// Column comes before row here, the reverse of pickNpc and pickChild. A call with (5, 3, 7, false)
// sends contract 5, row 7 and column 3.
void DataManager::useContractBeacon(int p_contractId, int p_column, int p_row, bool p_skipPath) {
    addTask(DataStackTask("use_contract_beacon")
                .element("global_contract_id", p_contractId)
                .with("row", p_row)
                .with("column", p_column)
                .flag("skip_path", p_skipPath));
}
void DataManager::addContractMaterial(int p_contractId, int p_amount) {
    addTask(DataStackTask("add_contract_material").with("global_contract_id", p_contractId).with("amount", p_amount));
}
// The trace begins with a space here, not with the comma used for mystery boxes: position 4 gives
// " 4".
void DataManager::claimLedearboardReward(int p_leaderboardId, int p_position) {
    addTask(DataStackTask("Leaderboard:ClaimReward")
                .with("leaderboard_id", p_leaderboardId)
                .element("position", p_position)
                .trace(" " + formatNumber(p_position)),
            SendTime::AT_ONCE);
}

// Small games and daily tasks

void DataManager::claimFindThePairReward(int p_boardId, int p_cardId) {
    addTask(DataStackTask("find_the_pair_claim_reward").with("playboard_id", p_boardId).with("card_def_id", p_cardId),
            SendTime::AT_ONCE);
}
// Whether the game was solved is told by the action's name alone; the task has no field for it.
void DataManager::finishMiniGame(int p_miniGameId, bool p_solved) {
    addTask(DataStackTask(p_solved ? "Minigame:SolveAndFinishMinigame" : "Minigame:FinishMinigame")
                .with("minigame_def", p_miniGameId));
}
// p_instant changes only the send time. The task's content is the same either way.
void DataManager::acceptDailyTask(int p_taskId, int p_dailyTaskId, bool p_instant) {
    addTask(DataStackTask("DailyTask:AcceptTask").with("task_id", p_taskId).with("daily_task_id", p_dailyTaskId),
            p_instant ? SendTime::AT_ONCE : SendTime::WITHIN_DELAY);
}
void DataManager::finishDailyTask(int p_taskId, int p_dailyTaskId) {
    addTask(DataStackTask("DailyTask:FinishTask").with("task_id", p_taskId).with("daily_task_id", p_dailyTaskId));
}
void DataManager::claimDailyTaskMainReward(int p_rewardId, int p_dailyTaskId) {
    addTask(DataStackTask("DailyTask:ClaimReward").with("reward_id", p_rewardId).with("daily_task_id", p_dailyTaskId));
}

// Settings and account

void DataManager::turnOnStaminaReg() { addTask(DataStackTask("turn_on_stamina_reg")); }
void DataManager::turnOffStaminaReg() { addTask(DataStackTask("turn_off_stamina_reg")); }
// The language changes when the reply arrives, and to the one the server names, not to p_language.
// If the server settles on another, the game follows the server. _core is tested inside the
// handler because that runs later than this call.
void DataManager::changeLanguage(const std::string& p_language) {
    addTask(DataStackTask("change_player_language")
                .with("language", p_language)
                .onReply(bind(this,
                              [this](const Dynamic& result) {
                                  if (_core) _core->changeLang(result["lang"].toText());
                              })),
            SendTime::AT_ONCE);
}
void DataManager::closeStorageScreen() { addTask(DataStackTask("close_storage_screen")); }
void DataManager::changeMurroSkin(int p_skinId) {
    addTask(DataStackTask("change_murro_skin").with("murro_skin_id", p_skinId), SendTime::AT_ONCE);
}
void DataManager::saveRating() { addTask(DataStackTask("save_rating"), SendTime::AT_ONCE); }
void DataManager::saveRatingDate() { addTask(DataStackTask("save_rating_date"), SendTime::AT_ONCE); }
// The restart waits for the server's reply, so the request has been answered before restartSoon
// runs. cancelAccountDeletion works the same way.
void DataManager::requestAccountDeletion(int p_reasonId) {
    addTask(DataStackTask("Deletion:RequestDeletion")
                .with("reason_id", p_reasonId)
                .onReply(bind(this, &DataManager::restartSoon)),
            SendTime::AT_ONCE);
}
void DataManager::cancelAccountDeletion() {
    addTask(DataStackTask("Deletion:CancelDeletion").onReply(bind(this, &DataManager::restartSoon)), SendTime::AT_ONCE);
}
// The tester's login is forgotten at once, before the server has answered; the rest is left to
// logoutDevice_response. The device_id sent here is the value that addDeviceIds sends as token_id
// at login, not the one it sends as device_id.
void DataManager::logoutDevice() {
    Session::testerFakeLogin.clear();
    addTask(DataStackTask("logout_device")
                .with("device_id", AuthDeviceId::getDeviceId())
                .onReply(bind(this, &DataManager::logoutDevice_response)),
            SendTime::AT_ONCE);
}
// On the reply the callback runs first and kill() second, so the callback still finds the manager
// as it was.
void DataManager::fakeLogout(const Callback<>& p_callback) {
    Session::testerFakeLogin.clear();
    addTask(DataStackTask("fake_logout")
                .onReply(bind(this,
                              [this, p_callback] {
                                  p_callback();
                                  kill();
                              })),
            SendTime::AT_ONCE);
}
// Whatever the location, level_id is sent as 1.
void DataManager::reset(int p_locId) {
    addTask(DataStackTask("reset").with("loc_id", p_locId).with("level_id", 1), SendTime::AT_ONCE);
}

// Once the manager is disposed the report is dropped. The name comes before the type in the
// parameters but after it in the task, and both are strings, so take care when adding a call. The
// values for fps, level, fp_ver and platform are constants and say nothing about the moment of the
// error.
void DataManager::logDebugInfo(const std::string& p_info, const std::string& p_errorName,
                               const std::string& p_errorType) {
    if (isDisposed()) return;
    addTask(DataStackTask("client_error")
                .quiet()
                .element("player_id", Session::getUid())
                .element("player_name", Session::getName())
                .element("client_ver", Config::VERSION_NUMBER)
                .element("fps", 0)
                .element("info", p_info)
                .element("type", p_errorType)
                .element("name", p_errorName)
                .element("level", 0)
                .element("fp_ver", 0)
                .element("platform", "tablet"),
            SendTime::AT_ONCE);
}
