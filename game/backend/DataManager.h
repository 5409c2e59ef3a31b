#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "game/backend/DataStackTask.h"
#include "game/backend/IConfigCustomValues.h"
#include <limits>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

class ClientCommandsManager;
class CookingEventDataManager;
class DownloadDataFormat;
class GDPRFormat;
class GTweenStep;
class IBackendCore;
class IVideoRewardsManager;
class PHP;
class StoryPassDataManager;
class TowerEventDataManager;
struct VideoRewardGeneratedId;

/// What the server knows of one event pass of the player.
struct EventPassBackendData {
    int eventPassId = 0, eventPassPremium = 0, eventPassXp = 0;
    std::vector<int> eventPassClaimedRewards, eventPassClaimedPremiumRewards;
    bool eventPassUnclaimedPopupFlag = false;
};

/// The game's gateway to its server. It logs in, keeps the player's profile, and sends everything that the player does:
/// the change has been made on the device already, a method here records it as an action, the queue sends the actions
/// in packets, one at a time, until each is confirmed.
///
/// Its sources: DataManager.cpp (life and profile), DataManagerLogin.cpp, DataManagerQueue.cpp, DataManagerReplies.cpp,
/// and the actions by subject: DataManagerMine.cpp, DataManagerVideos.cpp, DataManagerTeams.cpp,
/// DataManagerProduction.cpp, DataManagerCamp.cpp, DataManagerEvents.cpp.
class DataManager : public AbstractGameObject, public IConfigCustomValues {
public:
    static constexpr int DELAY = 6; // seconds that an action may wait for others
    static constexpr double RESEND_BASE_DELAY = 2.0;
    static constexpr int RESEND_MAX_TRIES_Int = 3;
    static constexpr double NO_REPLY_DELAY = 25;
    static const std::vector<std::string> LOGIN_MANDATORY_PARAMETERS, GENERATOR_MANDATORY_PARAMETERS;
    static inline int unload_pot_recipe_log = 0;

    explicit DataManager(IBackendCore* core);

    using UsableAmounts = std::map<int, int>; // by usable id, what is held after a claim
    using ReplyHandler = Callback<const Dynamic&>; // gets the result of one action

    // ---- Login
    GCallback0 onSuccessLoginRequest; // accepted, before anything must be agreed to
    GCallback1<const Dynamic&> onInvalidLogin, onLoginConflict;
    GCallback1<int> onSuccessLogin; // with the bonus for a paired account
    GCallback2<GDPRFormat*, int> onGDPRProblem;
    GCallback2<DownloadDataFormat*, int> onDownloadProblem;
    GCallback0 onIOError;
    void endLogin(); // nobody waits for its answer any more
    void guestLogin(const Callback<>& connectionErrorHandler);
    void portalLogin(const Callback<>& connectionErrorHandler, const std::string& login, const std::string& password,
                     const std::string& preferredLogin = "");
    void facebookLogin(const Callback<>& connectionErrorHandler, const std::string& preferredLogin = "");
    void appleLogin(const Callback<>& connectionErrorHandler, const std::string& jwtToken,
                    const std::string& preferredLogin = "");
    void fakeLogin(const Callback<>& connectionErrorHandler); // developers'
    void mobileLoginResponse_handler(const Dynamic& reply);
    void fakeLoginResponse_handler(const Dynamic& reply);
    void loginFailedHandler(const Dynamic& reply);
    void checkUserAgreements(const Dynamic& reply);
    bool checkMandatoryParameters(const std::vector<std::string>& names, const Dynamic& reply,
                                  const std::string& action);

    // ---- The player's profile
    GCallback0 onGeneratorReply; // it is complete
    GCallback0 onRegionChange;
    void initGenerator(); // asks for it
    bool wasGenerator() const { return _was_generator; }
    const Dynamic& getMainXml() const { return _mainXml; }
    /// A value of the profile, as the fallback's kind; the fallback when it is missing or of another kind.
    Dynamic getMainXmlValue(const std::string& key, const Dynamic& fallback = {}) const;
    Dynamic getCampValue(const std::string& key, const Dynamic& fallback = {}) const;
    std::vector<Dynamic> getCampNpcs() const;
    int getCampMaxChild() const;
    int getTutorialId() const;
    Dynamic getInitialAdVideoLimits() const { return _mainXml["video_ad"]; }
    std::string getSegmentationBySegmentCollectionName(const std::string& name) const; // "": in no segment
    std::string getAdsSegmentName() const;
    std::optional<std::string> getConfigCustomValue(const std::string& loader, const std::string& name) override;
    bool isSkinAvailable(const std::string& skinId);
    bool isQuestFinished(int questId) const;
    bool isQuestActive(int questId, int step = 0) const;
    void removeQuestFromActive(int questId);
    int getLastRegion() const { return _lastRegion; }
    void setLastRegion(int region);
    int getLastMine() const { return _lastMine; }
    int getPaymentCount() const { return _paymentCount; }
    void setPaymentCount(int value) { _paymentCount = value; }
    int getCampState() const { return _campState; } // the camp shown: 1 or 2
    void setCampState(int value) { _campState = value; }
    int getCampStateInactive() const { return _campState == 1 ? 2 : 1; }
    int getGreenringVersion() const;
    int getServerMidnight() const { return _server_midnight; }
    double getServerNextMidnight() const;
    EventPassBackendData* createEventPassData(int id, int xp, int premium);
    EventPassBackendData* getEventPassData(int id);
    void parseEventPassRewards(const Dynamic& data, EventPassBackendData& record);

    std::vector<int> finishedQuests;
    int config_id = 0, config_intro_video_log = 0, config_campswitch_recipe_force = 0, config_payment_old = 0;
    int config_stamina_log = 0, config_disable_strict_flag = 0, config_pack_server_api = 0;
    int config_pack_disable_cooldown_log = 0;
    bool eventPassUnclaimedPopupFlag = false;
    int partner_reward_gems = 0, tessaly_promo_reward_gems = 0, news_popup = 0;
    std::string news_popup_img, news_popup_txt, news_popup_materials, news_popup_txt_experience,
        news_popup_txt_materials;
    int finder_last_time = 0;
    std::vector<std::string> finder_locations;
    std::vector<int> boughtTieredOffers, viewedTieredOffers;

    // ---- The queue of actions
    static constexpr int AT_ONCE = 0, WITHIN_DELAY = -1, UNSCHEDULED = -2;
    /// Takes an action. It leaves with the next frame, within so many seconds, or with whatever leaves next; never within
    /// this call, so what the caller credits for it right afterwards travels in the same packet.
    void addTask(DataStackTask task, int sendTime = WITHIN_DELAY);
    void initSendingTime(int seconds = WITHIN_DELAY);
    void flush(bool force = false);
    /// Sends all there is and waits until the server has it: before the app leaves, and before a restart.
    void sendEverything(double seconds = 3);
    void endFollowUps() { _hasFollowUps = false; } // answers only confirm: nobody is there any more to go on
    bool hasUnsent() const { return !_stack.empty() || _waiting_response > 0; }
    void kill(); // nothing is sent afterwards
    bool switchServerFlush(); // testers may hold everything back
    int getLastSyncResponseTimestamp() const { return _lastSyncResponseTimestamp; }
    GCallback0 onSynchronizeReply;
    /// A packet is about to leave: who has something that the server must know together with it adds that now, as
    /// `UNSCHEDULED`.
    GCallback0 onPacketLeaves;
    GCallback1<const std::string&> onTeamResetCallback;
    void stackResponseHandler(const Dynamic& data);
    void handleErrorCodeFromServer(int code, const Dynamic& response);
    void stackErrorHandler();

    // ---- What the server tells by itself
    void processClientCommands();
    ClientCommandsManager* getClientCommandsManager() const { return _clientCommandsManager.get(); }

    // ---- Features that look on
    /// Each is defined beside its class, which registers itself by that name.
    CookingEventDataManager* getCookingEventDataManager() const;
    TowerEventDataManager* getTowerEventDataManager() const;
    StoryPassDataManager* getStoryPassDataManager() const;
    Object* getFeatureData(const std::string& className) const;
    void setVideoRewardsManager(IVideoRewardsManager* manager);
    GCallback1<const Dynamic&> onCrossPromoReward; // the result of "confirm_crosspromo_reward"
    static inline std::vector<std::string> slotChanges, staminaLogs; // reported when the server refuses the action
    void trc(const std::string& text);

    // ---- Actions: mine, map and movement
    void getFloorData(int p_id, int p_floor, const ReplyHandler& p_callback, bool p_immidiately = false);
    void enterMine(int p_id, const ReplyHandler& p_callback);
    void leaveMine(int p_loc_id, int p_floor_id, int p_cur_col, int p_cur_row);
    void changeLevel(int p_exitId, const std::string& p_exitType);
    void enterCity(int p_id, const ReplyHandler& p_callback);
    void speedupMine(int p_locId);
    void resetMine(int p_locId);
    void ping(const Callback<>& p_callback = {});
    void finishStep(int p_questId, int p_stepId, bool p_is_last_step, const UsableAmounts& p_afterClaimUsables = {});
    void levelUpFakeAction(int p_level, const UsableAmounts& p_afterClaimUsables = {});
    void useBeacon(int p_murroX, int p_murroY, int p_beaconX, int p_beaconY, bool p_skipPathFinding = false);
    void useTeleport(int p_murroX, int p_murroY, int p_teleportX, int p_teleportY, int p_targetX, int p_targetY);
    void dragObject(int p_x, int p_y, const std::string& p_dir, const std::string& p_type);
    void manipulateObject(int p_x, int p_y, const std::string& p_dir, int p_murroX, int p_murroY);
    void digTile(int p_murroX, int p_murroY, int p_x, int p_y, double p_stamina, bool diggingLastTile,
                 bool isRefreshable, bool p_useNewChanceAlgorithm, bool p_startedRegen,
                 const UsableAmounts& p_afterClaimUsables = {});

    // ---- Actions: rewarded videos and lucky cards
    /// Attaches the id of a video that may follow. A task without one stays as it is.
    void addVideoRewardId(DataStackTask& task, const std::string& placement, const std::string& p_seed = "",
                          bool p_force = false);
    void scheduleLtfVideoReward();
    void scheduleNoEnergyVideoReward(double p_randomSeed, int p_rewardAmount, int p_loginCount, int p_stackCounter,
                                     const std::string& p_placement);
    void scheduleAchievementVideoReward(int p_achievementId, int p_achievementLevel);
    void scheduleLuckyCardsVideoReward(double p_randomSeed, int p_rewardAmount, int p_loginCount, int p_counter,
                                       int p_stackCounter, int p_rewardGenerateTimestamp = 0);
    void processVideoReward(const VideoRewardGeneratedId& p_generated_video_reward, int p_rewardGenerateTimestamp = 0,
                            const UsableAmounts& p_afterClaimUsables = {});
    void openLuckyCardsChest(int p_lucky_cards_seed);
    void confirmVideoReward(bool p_force);
    void scheduleDailyTaskCooldownSpeedupVideoReward(const std::string& p_generatedVideoReference,
                                                     int p_mainDailyTaskDefId, int p_taskDefId);
    void processVideoRewardNewServerCode(const VideoRewardGeneratedId& p_generated_video_reward);

    // ---- Actions: teams, team chest and skin choice. Listen first, then act; remove the listener when it was called.
    GCallback0& getMurroSkinSelectCharacterCallback() { return _murroSkinSelectCharacterCallback; }
    GCallback2<const std::string&, const std::string&>& getPlayerCreateCallback() { return _playerCreateCallback; }
    GCallback0& getTeamRemoveNotificationCallback() { return _teamRemoveNotificationCallback; }
    GCallback0& getSendApplicationCallback() { return _sendApplicationCallback; }
    GCallback0& getCancelApplicationCallback() { return _cancelApplicationCallback; }
    GCallback1<bool>& getTeamAcceptApplicationCallback() { return _acceptApplicationCallback; }
    GCallback1<int>& getRejectApplicationCallback() { return _rejectApplicationCallback; }
    GCallback1<int>& getSendRequestCallback() { return _sendRequestCallback; }
    GCallback0& getTeamEditMemberCallback() { return _teamEditMember_callback; }
    GCallback0& getTeamEditMemberNameFreeCallback() { return _teamEditMemberNameFree_callback; }
    GCallback0& getTeamEditMemberNamePaidCallback() { return _teamEditMemberNamePaid_callback; }
    GCallback1<int>& getTeamCreateCallback() { return _teamCreate_callback; }
    GCallback0& getTeamEditCallback() { return _teamEdit_callback; }
    GCallback0& getTeamKickMemberCallback() { return _teamKickMember_callback; }
    GCallback0& getTeamDeleteCallback() { return _teamDelete_callback; }
    GCallback1<bool>& getTeamJoinCallback() { return _teamJoin_callback; }
    GCallback0& getTeamLeaveCallback() { return _teamLeave_callback; }
    GCallback0& getTeamSendInvitationCallback() { return _teamSendInvitation_callback; }
    GCallback1<bool>& getTeamAcceptInvitationCallback() { return _teamAcceptInvitation_callback; }
    GCallback0& getClaimRequestDonationCallback() { return _claimRequestDonationCallback; } // for each, in their order
    void murroSkinSelectCharacter(int p_skin_id);
    void teamCreateMemeber(const std::string& p_name, int p_logoId);
    void teamRemoveNotification(int p_notificationId);
    void teamSendApplication(int p_teamId);
    void teamCancelApplication(int p_teamId);
    void teamAcceptApplication(int p_teamId, int p_memberId);
    void teamRejectApplication(int p_teamId, int p_memberId);
    void teamSendRequest(int p_teamId, int p_defId);
    void teamDonateRequest(int p_teamId, int p_requestId);
    void teamEditMemeber(const std::string& p_name, int p_logoId);
    void teamEditMemeberNameFree(const std::string& p_name);
    void teamEditMemeberNamePaid(const std::string& p_name);
    void teamCreate(const std::string& p_name, const std::string& p_description, int p_isOpen, int p_minLevel,
                    int p_logoId);
    void teamEdit(int p_teamId, const std::string& p_name, const std::string& p_description, int p_isOpen,
                  int p_minLevel, int p_logoId);
    void teamKickMember(int p_teamId, int p_playerId);
    void teamTransferLeadership(int p_teamId, int p_playerId);
    void teamDelete(int p_teamId);
    void teamJoin(int p_teamId);
    void teamLeave(int p_teamId);
    void teamSendInvitation(int p_teamId, int p_playerId);
    void teamCancelInvitation(int p_teamId, int p_playerId);
    void teamAcceptInvitation(int p_teamId);
    void teamRejectInvitation(int p_teamId);
    void teamClaimRequestDonation(const std::string& p_type, int p_objectId, int p_amount);
    void claimTeamChestTask(int p_confirmedTaskId, int p_generatedNewTaskDefId);
    /// Paid with gems unless a video was watched.
    void changeTeamChestTask(int p_canceledTaskId, int p_generatedNewTaskDefId,
                             const VideoRewardGeneratedId* p_generated_video_reward = nullptr);

    // ---- Actions: production
    void sendCaravan(int p_caravanId, int p_destId);
    void cancelCaravan(int p_caravanId);
    void speedupCaravan(int p_caravanId);
    void unloadCaravan(int p_caravanId, int p_destId);
    void startAnvilAlloy(int p_anvilId, int p_alloyId);
    void cancelAnvilAlloy(int p_anvilId);
    void speedupAnvilAlloy(int p_anvilId);
    void unloadAnvilAlloy(int p_anvilId, int p_alloyId);
    void startPotRecipe(int p_potId, int p_recipeId);
    void cancelPotRecipe(int p_potId);
    void speedupPotRecipe(int p_potId, int p_useToken);
    void unloadPotRecipe(int p_potId, double p_arrival, int p_duration, int p_recipeId,
                         const UsableAmounts& p_afterClaimUsables = {});
    void startCraftingEventProduction(int p_slotId, int p_optionId);
    void cancelCraftingEventOption(int p_slotId);
    void speedUpCraftingEventOption(int p_slotId);
    void unloadCraftingEventOption(int p_slotId);
    void activateAlloy(int p_alloyId);
    void activateRecipe(int p_recipeId);
    void activateDestination(int p_destId);
    void buyCaravan(int p_slotId);
    void buyPot(int p_slotId);
    void buyAnvil(int p_slotId);
    void buyCraftingSlot(int p_slotId);
    void claimCraftingProgressReward(int p_level);

    // ---- Actions: camp, shop, inventory, people and quests
    void addUsablesForTracking(DataStackTask& task, const UsableAmounts& usables) { task.usables(usables); }
    void addGhostWalkFlag(DataStackTask& task) { task.ghost(); }
    void unlockBuildline(int p_lineId, const std::string& p_payment, const UsableAmounts& p_afterClaimUsables = {});
    void purchaseFromShop(int p_saleId, bool p_special);
    void purchaseBuildingFromShop(int p_saleId, bool p_special, int p_lineId, int p_slot);
    void useUsable(int p_usableId, int p_amount, int p_storedEnergy, int p_amountBeforeUse);
    void pickNpc(int p_row, int p_column, int p_heroRow, int p_heroColumn);
    void pickChild(int p_row, int p_column, int p_heroRow, int p_heroColumn);
    void talkToNpc(int p_npcId);
    void acceptQuest(int p_questId);
    void removeBuilding(int p_instanceId);
    void moveBuilding(int p_instanceId, int p_lineId, int p_slot);
    void placeBuilding(int p_buildingId, int p_lineId, int p_slot, int p_isInstance);
    void sellItem(int p_id, const std::string& p_type);
    void switchCamp();
    void confirmDailyReward(int p_rewardOrderId, const UsableAmounts& p_afterClaimUsables = {});
    void confirmAchievement(int p_achievementId, int p_level, int p_progress, int p_videoDefId = 0,
                            const std::string& p_videoRewardId = "0", const UsableAmounts& p_afterClaimUsables = {});
    void confirmTreasure(int p_collectionId);
    void confirmEventpassReward(int p_passId, int p_levelId, bool p_premium, int p_clientSeed = 0, bool p_video = false,
                                const std::string& p_placement = "");
    void forceFinishQuestStep(int p_questId, bool p_isLastStep);

    // ---- Actions: events, passes, daily tasks, news and account
    void purchaseEvent(int p_eventId);
    void viewPack(int p_packId);
    void viewTieredOffer(int p_offerId);
    void buyTieredOffer(int p_offerId, int p_tierId);
    void openMysteryBox(int p_boxId, const Callback<int, int, const Dynamic&>& p_callback); // box uuid, id, its items
    void confirmMysteryBox(int p_boxUuid);
    void confirmPairedAccountBonus();
    void addPartnerReward();
    void addTessalyPromoReward(const Callback<>& p_callback);
    void claimOfferWallReward(const std::string& p_rewardId);
    void confirmCrossPromoReward(int p_promoId, const std::string& p_group, const std::string& p_platform);
    void markDirectMessageAsRead(int p_messageDefId);
    void newsReadMail(const std::string& p_mailId);
    void newsClaimRewards(const std::string& p_mailId);
    void viewInquiryQuestion(int p_questionId);
    void answerInquiryQuestion(int p_questionId, int p_answerId);
    void trackLoading(const std::string& p_type, int p_loadingTime, int p_firstSession, int p_locationId,
                      int p_locationLevel, int p_locationFirstLoad, int p_bytesDownloaded, int p_order);
    void trackAnalytics(int p_storageEnergy); // what he could still eat
    void pushNotification(const std::string& p_action, const std::string& p_reference, int p_messageId);
    void activateTileFinder(int p_locationId);
    void speedupTileFinder();
    void useContractBeacon(int p_contractId, int p_column, int p_row, bool p_skipPath = false);
    void addContractMaterial(int p_contractId, int p_amount);
    void claimLedearboardReward(int p_leaderboardId, int p_position);
    void claimFindThePairReward(int p_boardId, int p_cardId);
    void finishMiniGame(int p_miniGameId, bool p_solved); // solved: by itself, for the player
    void acceptDailyTask(int p_taskId, int p_dailyTaskId, bool p_instant);
    void finishDailyTask(int p_taskId, int p_dailyTaskId);
    void claimDailyTaskMainReward(int p_rewardId, int p_dailyTaskId);
    void turnOnStaminaReg();
    void turnOffStaminaReg();
    void changeLanguage(const std::string& p_language);
    void closeStorageScreen();
    void changeMurroSkin(int p_skinId);
    void saveRating();
    void saveRatingDate();
    void requestAccountDeletion(int p_reasonId);
    void cancelAccountDeletion();
    void logoutDevice();
    void fakeLogout(const Callback<>& p_callback = {});
    void logDebugInfo(const std::string& p_info, const std::string& p_errorName, const std::string& p_errorType);
    void reset(int p_locId);

protected:
    void dispose_protected() override;

private:
    // Queue
    void sendStack();
    void fireAway();
    void endPosts(); // of the packet under way: it is done with
    void handOver();
    void resendHandler();
    void pauseBeforeResend();
    void callFireAway();
    void resendHandlerAfterTimeout();
    void disposeTimers();
    void flushTicker(bool) { flush(); }
    int bySwitch() const; // when camp switches and production starts leave: a setting of the profile
    std::string checksum() const;

    // Replies
    void handleTasks(const Dynamic& data);
    void handleTaskAction(const Dynamic& task, const std::string& action);
    void reportTaskError(const Dynamic& task, const std::string& action);
    int mandatoryId(const Dynamic& task, const std::string& action, const char* field);
    std::string mandatoryText(const Dynamic& task, const std::string& action, const char* field);
    void restartSoon();
    void logoutDevice_response();

    // Login and profile
    Ref<PHP> loginRequest(const std::string& action, const Callback<>& connectionErrorHandler);
    void sendLogin(PHP& php);
    void askLogin(PHP& php);
    void addLoginVariables(PHP& php);
    void addDeviceIds(PHP& php);
    void trackLoginVariables(PHP& php);
    void callGenerator();
    void callGenerator_ioError();
    void generatorReply(const Dynamic& reply);
    void finishGenerator();

    std::vector<DataStackTask> _stack; // not sent yet
    bool _serverFlush = true;
    double _time_to_send = std::numeric_limits<double>::infinity();
    int _waiting_response = 0; // the packet under way; 0: none, -1: killed
    WeakRef<GTweenStep> _timer, _resendTimer;
    int _tasks_id = 0;
    bool _killed = false, _ignoreFlush = false;
    bool _isRefused = false; // the packet under way: it isn't sent again
    bool _isLeaving = false, _hasFollowUps = true;
    std::string _tasks; // the packet under way, for the next try
    int _resend_count = 0;
    std::vector<Ref<PHP>> _posts; // of that packet: any answer counts, but only the newest one's failure
    int _postNumber = 0;
    std::set<int> _answered; // packets whose commands have come
    Ref<PHP> _login; // the one that counts
    bool _loginWaits = false; // until all that the old player did has arrived
    bool _holdsActions = false; // the login is asked for: the old player's session may have ended
    int _lastSyncResponseTimestamp = 0;
    bool _calledWhileGemsDirty = false;

    WeakRef<IBackendCore> _core;
    Ref<ClientCommandsManager> _clientCommandsManager;
    WeakRef<IVideoRewardsManager> _videoRewardsManager;
    std::map<std::string, Ref<Object>> _featureData;

    Dynamic _mainXml, _customConfigValues;
    std::vector<std::string> _availableSkins;
    bool _was_generator = false;
    int _lastRegion = 0, _lastMine = 0, _paymentCount = 0, _campState = 0, _generator_retry_count = 0;
    int _server_midnight = 0;
    std::vector<std::unique_ptr<EventPassBackendData>> _eventPassList;

    ReplyHandler _enterMineCallback, _getFloorDataCallback, _enterCityCallback;
    Callback<int, int, const Dynamic&> _mysteryBoxOpenCallback;
    Callback<> _tessalyPromoCallback, _fakeLogoutCallback;
    std::vector<Callback<>> _pingCallbacks;
    GCallback0 _murroSkinSelectCharacterCallback, _teamRemoveNotificationCallback, _sendApplicationCallback,
        _cancelApplicationCallback, _teamEditMember_callback, _teamEditMemberNameFree_callback,
        _teamEditMemberNamePaid_callback, _teamEdit_callback, _teamKickMember_callback, _teamDelete_callback,
        _teamLeave_callback, _teamSendInvitation_callback, _claimRequestDonationCallback;
    GCallback1<bool> _acceptApplicationCallback, _teamJoin_callback, _teamAcceptInvitation_callback;
    GCallback1<int> _rejectApplicationCallback, _sendRequestCallback, _teamCreate_callback;
    GCallback2<const std::string&, const std::string&> _playerCreateCallback;
};
