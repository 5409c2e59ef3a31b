#include "game/people/teams/chest/TeamChestTaskCard.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TeamChestsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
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
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static constexpr double BAR = 306;

TeamChestTaskCard::TeamChestTaskCard(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* holder,
                                     GUIElement* tokenTarget)
    : _core(core), _assetWrapper(assetWrapper), _tokenTarget(tokenTarget),
      _element(assetWrapper->createGUIElement("assets/team/chest/team_chest_task_prototype.xml")) {
    holder->addChild(_element);
    _buttons.push_back(Button::create(part("confirmButton"), bind(this, &TeamChestTaskCard::claim), core));
    _buttons.push_back(Button::create(
        part("cancelButton"),
        bind(this,
             [this] {
                 _core->getPopupManager()->showDialog<TaskChangePopup>(Dynamic::object({{"task_id", _task.def_id}}));
             }),
        core));
}

GUIElement* TeamChestTaskCard::part(const char* name) const { return _element->getChildByName(name, true); }
TeamChestTaskManager* TeamChestTaskCard::tasks() const {
    return _core->getGameManagers()->getTeamChestManager()->getTaskManager();
}

void TeamChestTaskCard::setData(const TaskDef& task) {
    if (task.def_id != _task.def_id) {
        GameHelper::setTextModel(
            part("task_text"), LocalizationManager::trans(
                                   _core->getLoadersManager()->getTeamChestsLoader()->tasks().getNameLoc(task.def_id)));
        showPicture("task_image", "task_" + task.type, 130);
        showPicture("token", TOKEN, 70);
        GameHelper::setTextModel(part("token_text"), std::to_string(task.tokens_reward));
    }
    _task = task;
    GameHelper::setTextModel(part("progress_text"),
                             formatNumber(task.progress) + " / " + formatNumber(task.maxProgress));
    part("progress_bar")->setVisible(task.progress > 0);
    part("progress_bar")->setPreferredWidth(roundHalfUp(BAR * task.getProgressAsFloat()));
    _element->setState(task.isFinished() ? "finished" : "not_finished");
    if (!_core->getGameManagers()->getTeamChestManager()->isRunningFirstPart()) part("cancelButton")->setVisible(false);
}

void TeamChestTaskCard::showPicture(const char* name, const std::string& picture, double width) {
    AssetSkin::show(part(name), _assetWrapper->createAsset(picture, false, PICTURES), width);
}

/// The card may show another task right after that; what flies belongs to the claimed one.
void TeamChestTaskCard::claim() {
    Ref<TeamChestTaskCard> hold = this;
    int tokens = _task.tokens_reward;
    GUIElement* button = part("confirmButton");
    double x = button->getWorldLeft() + button->getFinalWidth() / 2,
           y = button->getWorldTop() + button->getFinalHeight() / 2;
    if (!tasks() || !tasks()->claimTask(_task.def_id)) return;
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    _core->rest(); // other buttons, such as one for gems, take its place
    GTexture* token = _assetWrapper->createAsset(TOKEN, false, PICTURES)->getTexture();
    DecalContainer* layer = _core->getDecalManagerUIHD();
    int chest = _core->getGameManagers()->getTeamChestManager()->getTeamChestId();
    if (layer && token)
        layer->createDropsEnd(layer->createStaticDrops(token, x, y, 1, 1),
                              {chest, ItemType::TEAM_CHEST_MAP_TOKEN, tokens}, 1, 1, token, _tokenTarget);
}

void TeamChestTaskCard::onDispose() {
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    _element->dispose();
    Object::onDispose();
}
