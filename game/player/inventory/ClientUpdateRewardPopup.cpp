#include "game/player/inventory/ClientUpdateRewardPopup.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/RatingTime.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static const Register<ClientUpdateRewardPopup, AbstractPopup> registered("ClientUpdateRewardPopup");

void ClientUpdateRewardPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true;
    setAutoZoom();
}

void ClientUpdateRewardPopup::show_protected() {
    GUIElement* claim = getElement("btn_claim");
    addButton(Button::create(claim, bind(this, &ClientUpdateRewardPopup::collectReward), _core));
    if (std::string lang = LocalizationManager::getLang();
        claim && (lang == "GR" || lang == "BG" || lang == "RU")) { // longer words
        int width = truncToInt(claim->getPreferredWidth());
        claim->setPreferredWidth((width || !claim->getSkin() ? width : truncToInt(claim->getSkin()->getMinWidth())) +
                                 50);
    }
    setText("staticText", LocalizationManager::trans("UPD01"));
    setText("txt_claim_label", LocalizationManager::trans("GUI2287"));
    showRewards();
    AbstractPopup::show_protected();
}

void ClientUpdateRewardPopup::showRewards() {
    GUIElement* holder = getElement("rewards");
    LoadersManager* loaders = _core->getLoadersManager();
    if (!holder || !loaders) return;
    for (const ItemDef& reward : _rewards) {
        std::string picture =
            loaders->getObjectMobileAsset(reward.object_id, reward.type, "ClientUpdateRewardPopup.refresh");
        if (picture.empty()) continue;
        Ref<GUIElement> element = GameHelper::getPopupRewardElement(
            *loaders, reward, _assetWrapper->createAsset(picture, false, RewardIcon::getIconFolder(reward.type)));
        holder->addChild(element);
        addRewardElement(element);
    }
    _assetWrapper->loadAssets();
}

void ClientUpdateRewardPopup::collectReward() {
    createRewardDrops(_rewards);
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    if (_core->getInventoryManager())
        _core->getInventoryManager()->collectReward("ClientUpdateRewardPopup.collectReward", _rewards);
    hideDialog();
    _core->getRatingTime()->ask();
}
