#include "game/seasons/daily/DailyTaskCard.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/money/ads/RewardFilm.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/screens/decals/FloatingTextElement.h"
#include "game/screens/decals/RewardDrop.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/GameHelper.h"
#include "game/screens/utils/SandGlass.h"
#include "game/seasons/daily/DailyTasksManager.h"
#include "game/seasons/daily/DailyTasksTaskManager.h"

static constexpr const char* VIDEO_PLACEMENT = VideoRewardsConstants::PLACEMENT_DAILY_TASK_COOLDOWN_SPEEDUP;

DailyTaskCard::DailyTaskCard(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* holder, GUIElement* tokenTarget)
    : TaskCard(core, assetWrapper, holder, tokenTarget, "assets/daily_tasks/daily_task_single_task_prototype.xml"),
      _sandGlass(make<SandGlass>(part("daily_task_sand_glass"))) {
    addButton("confirmButton", bind(this, &DailyTaskCard::claim));
    addButton("videoButton", bind(this, &DailyTaskCard::showVideo));
    addButton("travelButton", bind(this, [this] { _task.travelToTask(_core); }));
}

DailyTasksManager& DailyTaskCard::manager() const { return *_core->getGameManagers()->getDailyTasksManager(); }

void DailyTaskCard::setData(const TaskDef& task) {
    bool isNew = task.def_id != _task.def_id;
    _task = task;
    _element->setState("default");
    if (isNew) showRewards();
    showProgress(_core->getLoadersManager()->getDailyTasksLoader()->tasks().getNameLoc(task.def_id));
    if (task.isClaimed()) {
        _element->setState("cooldown");
        showCooldown();
    } else if (task.isFinished()) {
        _element->setState("finished");
    } else if (task.isTravelAllowed(_core)) {
        _element->setState("can_travel");
    }
}

void DailyTaskCard::showRewards() {
    part("reward_holder")->disposeChildren();
    addReward(AssetManager::PATH_GRAPHICS_DAILY_TASKS, TOKEN, GameHelper::formatNumber(_task.tokens_reward));
    std::vector<ItemDef> rewards =
        _core->getLoadersManager()->getDailyTasksLoader()->tasks().getTaskRewards(_task.def_id);
    if (!rewards.empty())
        addReward(RewardIcon::getIconFolder(rewards[0].type),
                  _core->getLoadersManager()->getObjectMobileAsset(rewards[0].object_id, rewards[0].type),
                  GameHelper::formatNumber(rewards[0].amount) + "x");
}

void DailyTaskCard::addReward(const std::string& folder, const std::string& asset, const std::string& amount) {
    Ref<GUIElement> item = _assetWrapper->createGUIElement("assets/daily_tasks/daily_task_reward_item_prototype.xml");
    if (auto* skin = dynamic_cast<AssetSkin*>(item->getChildByName("item_asset", true)->getSkin())) {
        skin->setPreferred(76, 76);
        skin->attachAsset(_assetWrapper->createAsset(asset, false, folder));
    }
    GameHelper::setTextModel(item->getChildByName("amount_text", true), amount);
    part("reward_holder")->addChild(item);
}

void DailyTaskCard::showCooldown() {
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    bool isOffered = _task.isClaimed() && videos && videos->isVideoPossibleForPlacement(VIDEO_PLACEMENT),
         isWatching = _isWatching && RewardFilm::isRunning(VIDEO_PLACEMENT);
    part("videoButton")->setVisible(isOffered && !isWatching);
    part("daily_task_sand_glass")->setVisible(isWatching);
    _sandGlass->setTurning(isWatching);
    _timer.stop();
    int left = _task.getRemainingCooldownTime(
        ServerTime::now(), manager().isRunning() ? manager().getTasksTaskManager()->getNewTaskCooldown() : 0);
    GameHelper::setTextModel(part("cooldown_text"), LocalizationManager::formatTime(std::max(0, left)));
    if (left > 0 && _task.isClaimed()) _timer = GTween::delay(1, bind(this, &DailyTaskCard::showCooldown));
}

void DailyTaskCard::showVideo() {
    constexpr double HURRY = 600; // milliseconds; the task that he meant to claim may have moved to another card
    if (part("videoButton")->getSeenTime() < HURRY) return;
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    if (!videos || !RewardFilm::canWatch(*_core, VIDEO_PLACEMENT)) {
        _noFilm = make<FloatingTextElement>(_core->getPrototypesCache());
        _noFilm->setSize(420, 140); // no wider than the card
        _noFilm->animate(part("video_unavailable_text"), LocalizationManager::trans("GUI3582"));
        return;
    }
    videos->removeLastGeneratedVideoRewardID(VIDEO_PLACEMENT);
    auto reference = videos->generateVideoRewardID(VIDEO_PLACEMENT, "DT" + formatNumber(_task.def_id));
    if (!reference) return;
    int taskId = _task.def_id;
    _core->getDataManager()->scheduleDailyTaskCooldownSpeedupVideoReward(reference->generated_def_id,
                                                                         manager().getDailyTaskId(), taskId);
    auto pay = bind([taskId, reference](Core& core) {
        core.getDataManager()->processVideoRewardNewServerCode(*reference);
        DailyTasksManager& daily = *core.getGameManagers()->getDailyTasksManager();
        if (daily.isRunning()) daily.getTasksTaskManager()->speedupCooldownOnTask(taskId);
    });
    _isWatching = true;
    auto ended = bind(this, [this] {
        _isWatching = false;
        showCooldown();
    });
    RewardFilm::watch(*_core,
                      {VIDEO_PLACEMENT, Dynamic::object({{"daily_task_id", taskId}}), reference, pay, {}, ended});
    showCooldown();
}

/// The card may show another task right after that; what flies belongs to the claimed one.
void DailyTaskCard::claim() {
    TaskDef claimed = _task;
    if (claimed.isClaimed() || !claimed.isFinished()) return;
    const GPoint place = getClaimPlace();
    Ref<DailyTaskCard> hold = this;
    std::vector<ItemDef> rewards =
        _core->getLoadersManager()->getDailyTasksLoader()->tasks().getTaskRewards(claimed.def_id);
    ItemDef tokens{manager().getDailyTaskId(), ItemType::DAILY_REWARD_TOKEN, claimed.tokens_reward};
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    manager().claimTask(claimed.def_id);
    flyTokens(place, tokens, TOKEN, AssetManager::PATH_GRAPHICS_DAILY_TASKS);
    if (!rewards.empty())
        make<RewardDrop>(_core, _assetWrapper, rewards[0])
            ->setAnimateDropEndOnly(true)
            ->showAtWorldPosition(place.x + 120, place.y);
}

void DailyTaskCard::onDispose() {
    _timer.stop();
    _sandGlass->dispose();
    if (_noFilm) _noFilm->dispose();
    TaskCard::onDispose();
}
