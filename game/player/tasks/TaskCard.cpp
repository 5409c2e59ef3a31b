#include "game/player/tasks/TaskCard.h"
#include "base/Numbers.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/decals/DecalContainer.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static constexpr double BAR = 306;

TaskCard::TaskCard(Core* core, ScreenAssetWrapper* assetWrapper, GUIElement* holder, GUIElement* tokenTarget,
                   const std::string& prototype)
    : _core(core), _assetWrapper(assetWrapper), _element(assetWrapper->createGUIElement(prototype)),
      _tokenTarget(tokenTarget) {
    holder->addChild(_element);
}

GUIElement* TaskCard::part(const char* name) const { return _element->getChildByName(name, true); }

void TaskCard::addButton(const char* name, const Callback<>& click) {
    _buttons.push_back(Button::create(part(name), click, _core));
}

void TaskCard::showProgress(const std::string& nameLoc) {
    GameHelper::setTextModel(part("task_text"), LocalizationManager::trans(nameLoc));
    GameHelper::setTextModel(part("progress_text"), GameHelper::formatNumber(_task.progress) + " / " +
                                                        GameHelper::formatNumber(_task.maxProgress));
    part("progress_bar")->setVisible(_task.progress > 0);
    part("progress_bar")->setPreferredWidth(roundHalfUp(BAR * _task.getProgressAsFloat()));
}

GPoint TaskCard::getClaimPlace() const {
    const GUIElement* button = part("confirmButton");
    return {button->getWorldLeft() + button->getFinalWidth() / 2, button->getWorldTop() + button->getFinalHeight() / 2};
}

void TaskCard::flyTokens(const GPoint& from, const ItemDef& tokens, const std::string& picture,
                         const std::string& folder) {
    GTexture* token = _assetWrapper->createAsset(picture, false, folder)->getTexture();
    DecalContainer* layer = _core->getDecalManagerUIHD();
    if (layer && token)
        layer->createDropsEnd(layer->createStaticDrops(token, from.x, from.y, 1, 1), tokens, 1, 1, token, _tokenTarget);
}

void TaskCard::onDispose() {
    for (const Ref<Button>& button : std::exchange(_buttons, {})) button->dispose();
    _element->dispose();
    Object::onDispose();
}
