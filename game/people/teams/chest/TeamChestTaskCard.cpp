/*
 * Shows one team chest task on a card and lets the player hand it in or ask for another. setData()
 * fills the card and keeps a copy of the task in _task, which both buttons read when pressed, so
 * they act on the task shown last. Claiming is decided by the chest's task manager; the card only
 * plays the sound and the flight once that has agreed.
 */
#include "game/people/teams/chest/TeamChestTaskCard.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamChestsLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/people/teams/chest/TaskChangePopup.h"
#include "game/people/teams/chest/TeamChestManager.h"
#include "game/people/teams/chest/TeamChestTaskManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/GameHelper.h"

TeamChestTaskCard::TeamChestTaskCard(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* holder,
                                     GUIElement* tokenTarget)
    : TaskCard(core, assetWrapper, holder, tokenTarget, "assets/team/chest/team_chest_task_prototype.xml") {
    addButton("confirmButton", bind(this, &TeamChestTaskCard::claim));
    addButton("cancelButton", bind(this, [this] {
                  _core->getPopupManager()->showDialog<TaskChangePopup>(Dynamic::object({{"task_id", _task.def_id}}));
              }));
}

TeamChestTaskManager* TeamChestTaskCard::tasks() const {
    return _core->getGameManagers()->getTeamChestManager()->getTaskManager();
}

void TeamChestTaskCard::setData(const TaskDef& task) {
    // Pictures and reward hang on the definition alone, so they are set again only for another id.
    // Progress and state below are refreshed on each call.
    if (task.def_id != _task.def_id) {
        showPicture("task_image", "task_" + task.type, 130);
        showPicture("token", TOKEN, 70);
        GameHelper::setTextModel(part("token_text"), GameHelper::formatNumber(task.tokens_reward));
    }
    // Stored after the comparison above, which still needs the former id.
    _task = task;
    showProgress(_core->getLoadersManager()->getTeamChestsLoader()->tasks().getNameLoc(task.def_id));
    _element->setState(task.isFinished() ? "finished" : "not_finished");
    // In the last hours a task can't be changed any more; changeTask() would refuse it too.
    if (!_core->getGameManagers()->getTeamChestManager()->isRunningFirstPart()) part("cancelButton")->setVisible(false);
}

void TeamChestTaskCard::showPicture(const char* name, const std::string& picture, double width) {
    AssetSkin::show(part(name), _assetWrapper->createAsset(picture, false, PICTURES), width);
}

/// The card may show another task right after that; what flies belongs to the claimed one.
void TeamChestTaskCard::claim() {
    // Keeps the card alive to the end of the method, even if claiming makes its other owners let
    // go of it.
    Ref<TeamChestTaskCard> hold = this;
    const GPoint place = getClaimPlace();
    int tokens = _task.tokens_reward;
    if (!tasks() || !tasks()->claimTask(_task.def_id)) return;
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    int chest = _core->getGameManagers()->getTeamChestManager()->getTeamChestId();
    // claimTask() has already credited the tokens through addMapTokens(), so they must not be
    // added again here.
    flyTokens(place, {chest, ItemType::TEAM_CHEST_MAP_TOKEN, tokens}, TOKEN, PICTURES);
}
