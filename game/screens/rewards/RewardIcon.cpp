#include "game/screens/rewards/RewardIcon.h"
#include "base/Register.h"
#include "game/backend/loaders/IObjectLoader.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetManager.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"

static const Register<RewardIcon, MurroBehaviour> registered("RewardIcon", [](auto& c) {
    c.template members<&RewardIcon::IconImage, &RewardIcon::EnergyImage, &RewardIcon::AmountText,
                       &RewardIcon::CountText, &RewardIcon::NameText, &RewardIcon::RegionImage, &RewardIcon::Grid2,
                       &RewardIcon::Grid3, &RewardIcon::Grid4, &RewardIcon::ChanceTooltip, &RewardIcon::ChanceText>();
});

std::string RewardIcon::getIconFolder(const std::string& type) {
    return type == ItemType::MURRO_SKIN ? AssetManager::PATH_GRAPHICS_MURRO_SKIN : AssetManager::PATH_GRAPHICS_ALL;
}

void RewardIcon::SetReward(const ItemDef& reward, LoadersManager& loaders, MurroBehaviour& assetWrapper) {
    _reward = reward;
    Ref<RewardAmount> amount = make<RewardAmount>(reward.amount);
    amount->postfix = _amount->postfix;
    amount->coefficient = _amount->coefficient;
    amount->onStep.add(bind(this, &RewardIcon::SetupAmount));
    _amount->dispose();
    _amount = amount;
    assetWrapper.LoadSpriteToImage(
        IconImage,
        loaders.getObjectMobileAsset(reward.object_id, reward.type,
                                     "RewardIcon.SetReward item: " + std::to_string(reward.object_id)),
        getIconFolder(reward.type));
    SetupAmount();
    IObjectLoader* table = reward.type == ItemType::BUILDING ? loaders.getObjectLoader(reward.type) : nullptr;
    bool regenerates = table && table->getStaminaReg(reward.object_id) > 0;
    if (!regenerates && !(table && table->getMaxStamina(reward.object_id) > 0)) return;
    EnergyImage->getUiObject()->SetActive(true);
    EnergyImage->setSprite(regenerates ? "hud_regen" : "hud_storage");
}

void RewardIcon::SetupAmount() {
    if (AmountText) AmountText->setText(_amount->getText());
}

void RewardIcon::ShowPicture(double width, double height) {
    RectTransform& place = *IconImage->getRectTransform();
    if (!_pictureWidth) _pictureWidth = place.getSizeDeltaX(), _pictureHeight = place.getSizeDeltaY();
    place.setSizeDeltaX(width ? width : _pictureWidth);
    place.setSizeDeltaY(height ? height : _pictureHeight);
}

void RewardIcon::DoubleReward() { _amount->multiply(); }

void RewardIcon::OnDestroy() {
    _amount->dispose();
    MurroBehaviour::OnDestroy();
}
