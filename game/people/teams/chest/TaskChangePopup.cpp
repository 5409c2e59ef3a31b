#include "game/people/teams/chest/TaskChangePopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/RewardFilm.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/people/teams/chest/TeamChestManager.h"
#include "game/people/teams/chest/TeamChestTaskManager.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/screens/utils/SandGlass.h"

static const Register<TaskChangePopup, AbstractPopup> registered("TaskChangePopup");

constexpr const char* PLACEMENT = VideoRewardsConstants::PLACEMENT_TEAM_CHEST_TASK_CHANGE;

TeamChestTaskManager* TaskChangePopup::tasks() const {
    return _core->getGameManagers()->getTeamChestManager()->getTaskManager();
}

void TaskChangePopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void TaskChangePopup::show_protected() {
    setText("title", LocalizationManager::trans("TCH010"));
    setText("question", LocalizationManager::trans("TCH011"));
    setText("gem_text", GameHelper::formatNumber(tasks()->getTaskChangeGemCost()));
    setText("video_text", LocalizationManager::trans("NEF001"));
    addButton(Button::create(getElement("btn_cancel"), bind(this, &TaskChangePopup::close), _core));
    addButton(Button::create(getElement("btn_gem"), bind(this, &TaskChangePopup::changeByGem), _core));
    _videoButton = addButton(Button::create(getElement("btn_video"), bind(this, &TaskChangePopup::showVideo), _core));
    _sandGlass = make<SandGlass>(getElement("sand_glass"));
    AbstractPopup::show_protected();
}

bool TaskChangePopup::isWatching() const { return RewardFilm::isRunning(PLACEMENT); }

/// The next film may have to wait for a while.
void TaskChangePopup::update_protected(double deltaMs) {
    AbstractPopup::update_protected(deltaMs);
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    bool wasLast = videos && videos->isLimitReachedForPlacement(PLACEMENT); // of this day
    int left = videos && !wasLast ? videos->getRemainingCooldownSeconds(PLACEMENT) : 0;
    const TeamChestManager& chest = *_core->getGameManagers()->getTeamChestManager();
    if (!chest.isRunningFirstPart() && !isWatching()) return hideDialog(); // no task counts any more
    constexpr int LONGEST_FILM = 90; // seconds: one that ends too late brings nothing
    bool canWatch = RewardFilm::canWatch(*_core, PLACEMENT) && chest.getSecondsToChange() > LONGEST_FILM;
    _videoButton->setEnabledWithGrayscale(canWatch);
    _videoButton->setVisible(!isWatching());
    _sandGlass->setTurning(isWatching());
    getElement("sand_glass")->setVisible(isWatching());
    getElement("video_unavailable_text")->setVisible(!canWatch && !isWatching() && left <= 0);
    setText("video_unavailable_text", LocalizationManager::trans(wasLast ? "VID003" : "GUI3582"));
    setText("video_text", left > 0 ? LocalizationManager::formatTime(left) : LocalizationManager::trans("NEF001"));
}

void TaskChangePopup::changeByGem() {
    if (isWatching()) return;
    int cost = tasks()->getTaskChangeGemCost();
    if (!checkGems(*_core, cost)) return;
    if (tasks()->changeTask(_data["task_id"].toInt(), nullptr))
        _core->getInventoryManager()->removeItem(ItemType::MATERIAL, ItemId::ITEM_GEM, cost);
    hideDialog();
}

/// The id that pays for the change is made before the film, so that nobody watches it for nothing.
void TaskChangePopup::showVideo() {
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    if (!videos || !RewardFilm::canWatch(*_core, PLACEMENT)) return;
    int task = _data["task_id"].toInt();
    videos->removeLastGeneratedVideoRewardID(PLACEMENT);
    std::optional<VideoRewardGeneratedId> id = videos->generateVideoRewardID(PLACEMENT, "TC" + std::to_string(task));
    if (!id) return;
    auto pay = bind([task, id](Core& core) {
        TeamChestTaskManager* tasks = core.getGameManagers()->getTeamChestManager()->getTaskManager();
        if (tasks) tasks->changeTask(task, &*id);
    });
    RewardFilm::watch(*_core, {PLACEMENT, Dynamic::object({{"daily_task_id", task}}), id, pay,
                               bind(this, &TaskChangePopup::hideDialog)});
}
