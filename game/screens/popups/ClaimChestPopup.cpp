#include "game/screens/popups/ClaimChestPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/spine/GUISpineSkinScalable.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/media/assets/QVTextureHelper.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "gui/effects/RotationElements.h"

static const Register<ClaimChestPopup, AbstractPopup> registered("ClaimChestPopup", [](auto& c) {
    c.method("chestBackMouseUp_handler", &ClaimChestPopup::chestBackMouseUp_handler);
});

static constexpr double OPENING = 2;                       // seconds
static constexpr double CHEST_SCALE = 3;
static constexpr int TOWER_ENERGY = 1;

void ClaimChestPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _name = "ClaimChestPopup";
    _rotationElements = make<RotationElements>();
    if (auto* rewards = dialogData["rewards"].record<std::vector<ItemDef>>()) _rewards = *rewards;
}

void ClaimChestPopup::show_protected() {
    setText("collect_text", LocalizationManager::trans("GUI0084"));
    for (const char* later : {"collect_text", "reward_holder", "chest_reward_item_lightshine"})
        getElement(later)->setVisible(false);
    addSpine();
    if (!_rewards.empty()) {
        Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(_rewards.front(), false);
        tile->setupReward(*_core->getLoadersManager(), *_assetWrapper);
        getElement("reward_holder")->addChild(tile->getElement());
        addRewardElement(tile->getElement());
    }
    _assetWrapper->loadAssets();
    addTween(GTween::delay(OPENING, bind(this, &ClaimChestPopup::reveal)));
    AbstractPopup::show_protected();
}

/// The tower's energy comes in a chest of its own.
void ClaimChestPopup::addSpine() {
    bool isTower =
        !_rewards.empty() && _rewards.front().type == ItemType::ENERGY && _rewards.front().object_id == TOWER_ENERGY;
    std::string path = isTower ? "assets/spines/battery_chest_tower" : "assets/spines/battery_chest";
    EmbeddedData* files = EmbeddedData::instance();
    Ref<GSpine> chest = make<GSpine>(files->getAsString(path + ".atlas"), QVTextureHelper::getTexture(path + ".png"));
    chest->addSkeleton("default", files->getAsString(path + ".json"));
    chest->setActiveSkeleton("default");
    chest->setAnimation(0, "open", false);
    Ref<GUISpineSkinScalable> skin = make<GUISpineSkinScalable>("", chest);
    skin->scaleX = skin->scaleY = CHEST_SCALE;
    getElement("spine_holder")->setSkin(skin);
}

void ClaimChestPopup::reveal() {
    _closeClickLocked = false;
    for (const char* now : {"collect_text", "reward_holder", "chest_reward_item_lightshine"})
        getElement(now)->setVisible(true);
    _rotationElements->createRotation("rewardClaimed", getElement("chest_reward_item_lightshine"));
}

void ClaimChestPopup::chestBackMouseUp_handler(const GMouseInput&) {
    if (_closeClickLocked || std::exchange(_claimed, true)) return;
    _useHDDecalManager = true;
    createRewardDrops(_rewards, _data["targetElementForRewards"].to<GUIElement>());
    _data["callback"]();
    hideDialog();
}

void ClaimChestPopup::hide() {
    _rotationElements->dispose();
    AbstractPopup::hide();
}
