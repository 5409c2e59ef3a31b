#include "game/people/teams/chest/TaskChangePopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/VideoRewardsConstants.h"
#include "game/managers/GameManagers.h"
#include "game/money/ads/ShowVideoCommand.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/people/teams/chest/TeamChestManager.h"
#include "game/people/teams/chest/TeamChestTaskManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<TaskChangePopup, AbstractPopup> registered("TaskChangePopup");

constexpr const char* PLACEMENT = VideoRewardsConstants::PLACEMENT_TEAM_CHEST_TASK_CHANGE;

TeamChestTaskManager* TaskChangePopup::tasks() const {
    return _core->getGameManagers()->getTeamChestManager()->getTaskManager();
}

void TaskChangePopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "TaskChangePopup";
    setAutoZoom();
}

void TaskChangePopup::show_protected() {
    setText("title", LocalizationManager::trans("TCH010"));
    setText("question", LocalizationManager::trans("TCH011"));
    setText("gem_text", std::to_string(tasks()->getTaskChangeGemCost()));
    setText("video_text", LocalizationManager::trans("NEF001"));
    addButton(Button::create(getElement("btn_cancel"), bind(this, &TaskChangePopup::close), _core));
    addButton(Button::create(getElement("btn_gem"), bind(this, &TaskChangePopup::changeByGem), _core));
    addButton(Button::create(getElement("btn_video"), bind(this, &TaskChangePopup::showVideo), _core));
    AbstractPopup::show_protected();
}

/// The next film may have to wait for a while.
void TaskChangePopup::update_protected(double deltaMs) {
    AbstractPopup::update_protected(deltaMs);
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    int left =
        videos && !videos->isLimitReachedForPlacement(PLACEMENT) ? videos->getRemainingCooldownSeconds(PLACEMENT) : 0;
    getElement("btn_video")->setVisible(videos && !_showVideoCommand && videos->canShowVideo(PLACEMENT));
    setText("cooldown_text", left > 0 ? LocalizationManager::formatTime(left) : "");
}

void TaskChangePopup::changeByGem() {
    if (_showVideoCommand) return;
    int cost = tasks()->getTaskChangeGemCost();
    if (!_core->getInventoryManager()->hasItem(ItemType::MATERIAL, ItemId::ITEM_GEM, cost))
        return _core->showGemScreen();
    if (tasks()->changeTask(_data["task_id"].toInt(), nullptr))
        _core->getInventoryManager()->removeItem(ItemType::MATERIAL, ItemId::ITEM_GEM, cost);
    hideDialog();
}

void TaskChangePopup::showVideo() {
    if (!_showVideoCommand)
        _showVideoCommand =
            make<ShowVideoCommand>(_core, PLACEMENT, Dynamic::object({{"daily_task_id", _data["task_id"]}}),
                                   bind(this, &TaskChangePopup::videoEnded));
}

void TaskChangePopup::videoEnded() {
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    // it calls again
    if (!_showVideoCommand || !videos ||
        (videos->isLastShownVideoInProgress() && !videos->isLastShownVideoReadyToReward()))
        return;
    std::exchange(_showVideoCommand, nullptr)->dispose();
    std::optional<VideoRewardGeneratedId> id =
        videos->isLastShownVideoReadyToReward() ? videos->getLastGeneratedVideoRewardID(PLACEMENT) : std::nullopt;
    if (!id) return;
    tasks()->changeTask(_data["task_id"].toInt(), &*id);
    hideDialog();
}

void TaskChangePopup::hide() {
    AbstractPopup::hide();
    if (_showVideoCommand) std::exchange(_showVideoCommand, nullptr)->dispose();
}
