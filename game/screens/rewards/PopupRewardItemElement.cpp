#include "game/screens/rewards/PopupRewardItemElement.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkin.h"
#include "engine/tween/GTween.h"
#include "game/backend/loaders/IObjectLoader.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/rewards/RewardIcon.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/text/GUITextLabel.h"

PopupRewardItemElement::PopupRewardItemElement(const ItemDef& item, bool canBeBonus)
    : _item(item), _canBeBonus(canBeBonus), _amount(make<RewardAmount>(item.amount)) {
    _amount->onStep.add(bind(this, &PopupRewardItemElement::setupAmount));
}

GUIElement* PopupRewardItemElement::part(const char* name) const {
    return _rewardElement ? _rewardElement->getChildByName(name, true) : nullptr;
}

void PopupRewardItemElement::setupReward(LoadersManager& loaders, ScreenAssetWrapper& assetWrapper,
                                         const std::string& style) {
    setupAsset(loaders, assetWrapper, style == ON_STAGE ? 160 : 120);
    _rewardElement->setState(style);
    setupAmount();
    if (_item.type == ItemType::BUILDING) setupBuildingStats(loaders);
}

void PopupRewardItemElement::setupAsset(LoadersManager& loaders, ScreenAssetWrapper& assetWrapper, double size) {
    _rewardElement = assetWrapper.createGUIElement("assets/popups/popup_reward_prototype.xml");
    _asset = loaders.getObjectMobileAsset(_item.object_id, _item.type,
                                          "PopupRewardItemDef.setupAsset item: " + std::to_string(_item.object_id));
    GUIElement* image = part("rewardImage");
    auto* skin = image ? dynamic_cast<AssetSkin*>(image->getSkin()) : nullptr;
    if (!skin) return;
    skin->attachAsset(assetWrapper.createAsset(_asset, false, RewardIcon::getIconFolder(_item.type)), size);
    skin->setPreferred(size, size);
}

void PopupRewardItemElement::setupAmount() {
    if (GUIElement* label = part("rewardAmount")) label->setModel(_amount->getText());
}

void PopupRewardItemElement::setupBuildingStats(LoadersManager& loaders) {
    _rewardElement->setState("building");
    IObjectLoader* table = loaders.getObjectLoader(_item.type);
    GUIElement *regeneration = part("rewardRegen"), *storage = part("rewardStorage");
    if (!table || !regeneration || !storage) return;
    auto show = [&](int value, bool isStorage) {
        if (value < 1) return;
        storage->setVisible(isStorage);
        regeneration->setVisible(!isStorage);
        make<GUITextLabel>(part(isStorage ? "rewardCapacityStorage" : "rewardCapacityRegen"),
                           GameHelper::formatNumber(value));
    };
    int perHour = table->getStaminaReg(_item.object_id);
    show(perHour < 1 ? table->getMaxStamina(_item.object_id) : perHour, perHour < 1);
}

void PopupRewardItemElement::doubleReward() {
    if (!_rewardElement) return MurroError::warning("PopupRewardItemElement", "doubleReward.getElement() is null");
    _item.amount = _amount->multiply();
    if (GUIElement* label = part("rewardAmount")) label->setState("doubled");
}

void PopupRewardItemElement::scaleUpReward() {
    GUIElement* label = part("rewardAmount");
    if (!label || !label->getSkin()) return;
    _scalingTween = GTween::create(label->getSkin(), 0.3)
                        ->next(0.5)
                        ->to("fontScale", 1, GQuad::easeIn)
                        ->next(0.5)
                        ->to("fontScale", 0.6);
}

void PopupRewardItemElement::addRewardsSeparator(GUIElement& holder) {
    Ref<GUIElement> room = make<GUIElement>();
    room->setPreferredWidth(100);
    room->setPreferredHeight(225);
    holder.addChild(room);
}

void PopupRewardItemElement::onDispose() {
    _amount->dispose();
    _scalingTween.stop();
    Object::onDispose();
}
