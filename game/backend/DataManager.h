#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include "game/backend/DataStackTask.h"
#include "game/backend/IConfigCustomValues.h"
#include "game/backend/Profile.h"
#include <map>
#include <string>
#include <vector>

class ActionQueue;
class ClientCommandsManager;
class CookingEventDataManager;
class DownloadDataFormat;
class FeatureData;
class GDPRFormat;
class IBackendCore;
class IVideoRewardsManager;
class Login;
class StoryPassDataManager;
class TowerEventDataManager;
struct VideoRewardGeneratedId;

/// The game's gateway to its server. What the player does has been done on the device already: a method here, one for
/// each action, tells the server. Who waits for the answer gives a callback with it.
///
///     core->getDataManager()->enterMine(mine, bind(this, &MineLoader::mapLoaded_handler));
///
/// Three parts do the work: `Login` (who plays), `Profile` (what the server knows of him), and `ActionQueue`, which takes
/// the actions there and the answers back. The actions stand by subject in DataManagerMine.cpp, DataManagerVideos.cpp,
/// DataManagerTeams.cpp, DataManagerProduction.cpp, DataManagerCamp.cpp and DataManagerEvents.cpp.
class DataManager : public AbstractGameObject, public IConfigCustomValues {
public:
    explicit DataManager(IBackendCore* core);

    using UsableAmounts = std::map<int, int>; // by usable id, what is held after a claim
    using ReplyHandler = DataStackTask::Reply; // gets the result of one action

    // ---- Login
    GCallback0 onSuccessLoginRequest; // accepted, before anything must be agreed to
    GCallback1<const Dynamic&> onInvalidLogin, onLoginConflict;
    GCallback1<int> onSuccessLogin; // with the bonus for a paired account
    GCallback2<GDPRFormat*, int> onGDPRProblem;
    GCallback2<DownloadDataFormat*, int> onDownloadProblem;
    GCallback0 onIOError;
    void guestLogin(const Callback<>& connectionErrorHandler);
    void portalLogin(const Callback<>& connectionErrorHandler, const std::string& login, const std::string& password,
                     const std::string& preferredLogin = "");
    void facebookLogin(const Callback<>& connectionErrorHandler, const std::string& preferredLogin = "");
    void appleLogin(const Callback<>& connectionErrorHandler, const std::string& jwtToken,
                    const std::string& preferredLogin = "");
    void fakeLogin(const Callback<>& connectionErrorHandler); // developers'
    void endLogin(); // nobody waits for its answer any more

    // ---- The player's profile
    GCallback0 onGeneratorReply; // it is complete
    GCallback0 onRegionChange;
    void initGenerator() { _profile->initGenerator(); } // asks for it
    bool wasGenerator() const { return _profile->isHere(); }
    Profile& getProfile() const { return *_profile; }
    const Dynamic& getMainXml() const { return _profile->getMainXml(); }
    /// A value of the profile, as the fallback's kind; the fallback when it is missing or of another kind.
    Dynamic getMainXmlValue(const std::string& key, const Dynamic& fallback = {}) const {
        return _profile->getMainXmlValue(key, fallback);
    }
    std::optional<std::string> getConfigCustomValue(const std::string& loader, const std::string& name) override {
        return _profile->getConfigCustomValue(loader, name);
    }
    std::string getSegmentationBySegmentCollectionName(const std::string& name) const { // "": in no segment
        return _profile->getSegmentationBySegmentCollectionName(name);
    }
    bool isSkinAvailable(const std::string& skinId) const { return _profile->isSkinAvailable(skinId); }
    bool isQuestFinished(int questId) const { return _profile->isQuestFinished(questId); }
    bool isQuestActive(int questId, int step = 0) const { return _profile->isQuestActive(questId, step); }
    int getLastRegion() const { return _profile->lastRegion; }
    void setLastRegion(int region);
    int getLastMine() const { return _profile->lastMine; }
    int getPaymentCount() const { return _profile->paymentCount; }
    void setPaymentCount(int value) { _profile->paymentCount = value; }
    int getCampState() const { return _profile->campState; } // the camp shown: 1 or 2
    void setCampState(int value) { _profile->campState = value; }
    int getCampStateInactive() const { return getCampState() == 1 ? 2 : 1; }
    int getTutorialId() const;
    int getGreenringVersion() const;
    Dynamic getInitialAdVideoLimits() const { return getMainXml()["video_ad"]; }
    std::string getAdsSegmentName() const {
        return getSegmentationBySegmentCollectionName("ironsource_significant_ecpm_segments");
    }
    double getServerNextMidnight() const { return _profile->getServerNextMidnight(); }

    // ---- The queue of actions
    /// Takes an action. It leaves with the next frame, within so many seconds, or with whatever leaves next; never within
    /// this call, so what the caller credits for it right afterwards travels in the same packet.
    void addTask(const DataStackTask& task, int sendTime = SendTime::WITHIN_DELAY);
    void initSendingTime(int seconds = SendTime::WITHIN_DELAY);
    void flush(bool force = false);
    /// Sends all there is and waits until the server has it: before the app leaves, and before a restart.
    void sendEverything(double seconds = 3);
    void endFollowUps(); // answers only confirm: nobody is there any more to go on
    bool hasUnsent() const;
    void kill(); // nothing is sent afterwards
    bool switchServerFlush(); // testers may hold everything back
    int getLastSyncResponseTimestamp() const;
    /// A packet is about to leave: who has something that the server must know together with it adds that now, as
    /// `UNSCHEDULED`.
    GCallback0 onPacketLeaves;
    GCallback0 onSynchronizeReply; // one has arrived
    GCallback2<const std::string&, const std::string&> onRefusal; // of an action, and why: the game is about to end
    GCallback1<const std::string&> onTeamResetCallback;
    void handleErrorCodeFromServer(int code, const Dynamic& response);

    // ---- What the server tells by itself
    void processClientCommands();
    ClientCommandsManager* getClientCommandsManager() const { return _clientCommandsManager.get(); }

    // ---- Features with a share of their own, each defined beside its class
    CookingEventDataManager* getCookingEventDataManager() const;
    TowerEventDataManager* getTowerEventDataManager() const;
    StoryPassDataManager* getStoryPassDataManager() const;
    void setVideoRewardsManager(IVideoRewardsManager* manager);

    // ---- Actions: mine, map and movement
    void getFloorData(int p_id, int p_floor, const ReplyHandler& p_callback, bool p_immidiately = false);
    void enterMine(int p_id, const ReplyHandler& p_callback);
    void leaveMine(int p_loc_id, int p_floor_id, int p_cur_col, int p_cur_row);
    void changeLevel(int p_exitId, const std::string& p_exitType, const ReplyHandler& p_callback = {});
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

    // ---- Actions: teams, team chest and skin choice. The callback says that the server has done it; false: it wasn't
    // possible any more, since others were faster.
    void murroSkinSelectCharacter(int p_skin_id, const Callback<>& p_callback = {});
    /// The callback gets the token of the chat, too, and his country.
    void teamCreateMemeber(const std::string& p_name, int p_logoId,
                           const Callback<bool, const std::string&, const std::string&>& p_callback = {});
    void teamRemoveNotification(int p_notificationId, const Callback<>& p_callback = {});
    void teamSendApplication(int p_teamId);
    void teamCancelApplication(int p_teamId);
    void teamAcceptApplication(int p_teamId, int p_memberId, const Callback<bool>& p_callback = {});
    void teamRejectApplication(int p_teamId, int p_memberId, const Callback<>& p_callback = {});
    void teamSendRequest(int p_teamId, int p_defId, const Callback<>& p_callback = {});
    void teamDonateRequest(int p_teamId, int p_requestId);
    void teamEditMemeber(const std::string& p_name, int p_logoId, const Callback<>& p_callback = {});
    void teamEditMemeberNameFree(const std::string& p_name, const Callback<bool>& p_callback = {});
    void teamEditMemeberNamePaid(const std::string& p_name, const Callback<bool>& p_callback = {});
    void teamCreate(const std::string& p_name, const std::string& p_description, int p_isOpen, int p_minLevel,
                    int p_logoId, const Callback<int>& p_callback = {}); // with the new team's id; 0: none
    void teamEdit(int p_teamId, const std::string& p_name, const std::string& p_description, int p_isOpen,
                  int p_minLevel, int p_logoId, const Callback<bool>& p_callback = {});
    void teamKickMember(int p_teamId, int p_playerId, const Callback<>& p_callback = {});
    void teamTransferLeadership(int p_teamId, int p_playerId, const Callback<>& p_callback = {});
    void teamDelete(int p_teamId, const Callback<>& p_callback = {});
    void teamJoin(int p_teamId, const Callback<bool>& p_callback = {});
    void teamLeave(int p_teamId, const Callback<>& p_callback = {});
    void teamSendInvitation(int p_teamId, int p_playerId, const Callback<>& p_callback = {});
    void teamCancelInvitation(int p_teamId, int p_playerId);
    void teamAcceptInvitation(int p_teamId, const Callback<bool>& p_callback = {});
    void teamRejectInvitation(int p_teamId);
    void teamClaimRequestDonation(const std::string& p_type, int p_objectId, int p_amount,
                                  const Callback<>& p_callback = {});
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
    void openMysteryBox(int p_boxId,
                        const Callback<int, int, const Dynamic&>& p_callback = {}); // box uuid, id, its items
    void confirmMysteryBox(int p_boxUuid);
    void confirmPairedAccountBonus();
    void addPartnerReward();
    void addTessalyPromoReward(const Callback<>& p_callback = {});
    void claimOfferWallReward(const std::string& p_rewardId);
    void confirmCrossPromoReward(int p_promoId, const std::string& p_group, const std::string& p_platform,
                                 const ReplyHandler& p_callback = {});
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
    template<class T> T* getFeature() const {
        for (const Ref<FeatureData>& each : _features)
            if (auto* found = dynamic_cast<T*>(each.get())) return found;
        return nullptr;
    }
    void profileArrived();
    void restartSoon();
    void logoutDevice_response();
    int bySwitch() const; // when camp switches and production starts leave: a setting of the profile

    WeakRef<IBackendCore> _core;
    Ref<ActionQueue> _queue;
    Ref<Login> _login;
    Ref<Profile> _profile;
    Ref<ClientCommandsManager> _clientCommandsManager;
    WeakRef<IVideoRewardsManager> _videoRewardsManager;
    std::vector<Ref<FeatureData>> _features;
};
