#include "game/screens/rewards/RewardsListBehaviour.h"
#include "base/Register.h"
#include "client/log/MurroError.h"
#include "game/backend/loaders/IObjectLoader.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/screens/rewards/EventPassXp.h"
#include "game/screens/rewards/RewardIcon.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>
#include <stdexcept>

static const Register<RewardsListBehaviour, MurroBehaviour> registered("RewardsListBehaviour", [](auto& c) {
    c.property("RewardPrefab", &RewardsListBehaviour::RewardPrefab);
});

namespace {

template<class T> void activate(const WeakRef<T>& part, bool value) {
    if (part) part->getUiObject()->SetActive(value);
}

void badge(const WeakRef<Image>& image, const std::string& sprite) {
    activate(image, true);
    if (image) image->setSprite(sprite);
}

} // namespace

void RewardsListBehaviour::ShowRewards(const std::vector<ItemDef>& rewards, MurroBehaviour& parent,
                                       LoadersManager& loaders) {
    for (const ItemDef& reward : rewards) ShowReward(reward, parent, loaders);
}

void RewardsListBehaviour::ShowRewards(const std::vector<RandomRewardItemDef>& rewards, MurroBehaviour& parent,
                                       LoadersManager& loaders, int totalChance) {
    for (const RandomRewardItemDef& reward : rewards) {
        RewardIcon* icon = ShowReward(reward, parent, loaders);
        if (icon && icon->ChanceText && totalChance > 0)
            icon->ChanceText->setText(LanguageFormat::percent(100.0 * reward.chance / totalChance, 1));
    }
}

RewardIcon* RewardsListBehaviour::ShowReward(const ItemDef& reward, MurroBehaviour& parent, LoadersManager& loaders) {
    if (reward.type == ItemType::DECORATION || (reward.type == ItemType::EVENTPASS_XP && !EventPassXp::isCounted()))
        return nullptr;
    _parent = &parent;
    RewardIcon* icon = GetRewardElement();
    Fill(*icon, reward, parent, loaders);
    return icon;
}

void RewardsListBehaviour::Fill(RewardIcon& icon, const ItemDef& reward, MurroBehaviour& parent,
                                LoadersManager& loaders) {
    activate(icon.EnergyImage, false);
    activate(icon.IconImage, true);
    activate(icon.AmountText, true);
    activate(icon.RegionImage, false);
    for (const WeakRef<RectTransform>& part : {icon.ChanceTooltip, icon.Grid2, icon.Grid3, icon.Grid4})
        activate(part, false);
    icon.IconImage->setPreserveAspect(true);
    icon.ShowPicture();
    parent.StopLoadSpriteToImage(icon.IconImage);

    std::string amount = reward.type == ItemType::MURRO_SKIN
                             ? ""
                             : loaders.getObjectStringAmount(reward.object_id, reward.type, reward.amount);
    size_t count = amount.find('x') + 1; // "3x 120": three of 120
    icon.CountText->setText(amount.substr(0, count));
    activate(icon.CountText, count > 0);
    icon.AmountText->setText(count ? amount.substr(std::min(count + 1, amount.size())) : amount);

    if (reward.type == ItemType::BUILDING) ShowBuilding(icon, reward, loaders);
    if (reward.type == ItemType::USABLE) {
        IObjectLoader* table = loaders.getObjectLoader(reward.type);
        bool isFood = table && table->getAction(reward.object_id) == "add_stamina"; // tea saves time
        badge(icon.EnergyImage, isFood ? "shop_usable_energy" : "ico_time");
        ShowRegion(icon, reward.region_id);
    }
    parent.LoadSpriteToImage(icon.IconImage,
                             loaders.getObjectMobileAsset(reward.object_id, reward.type, "RewardsListBehaviour"),
                             RewardIcon::getIconFolder(reward.type));
}

void RewardsListBehaviour::ShowRegion(RewardIcon& icon, int region) {
    if (region > 0) badge(icon.RegionImage, "region_badge_" + std::to_string(region));
}

void RewardsListBehaviour::ShowBuilding(RewardIcon& icon, const ItemDef& reward, LoadersManager& loaders) {
    IObjectLoader* table = loaders.getObjectLoader(reward.type);
    if (!table) return;
    badge(icon.EnergyImage, table->getStaminaReg(reward.object_id) >= 1 ? "hud_regen" : "hud_storage");
    ShowRegion(icon, reward.region_id);
    if (!icon.Grid2) return;
    int rows = table->getRows(reward.object_id), columns = table->getColumns(reward.object_id);
    RectTransform* grid = rows == 2 ? icon.Grid2 : rows == 3 ? icon.Grid3 : rows == 4 ? icon.Grid4 : nullptr;
    if (!grid)
        return MurroError::warning("RewardsListBehaviour.ShowBuilding",
                                   "Invalid rows for building " + std::to_string(reward.object_id));
    grid->getUiObject()->SetActive(true);
    double height = grid->getSizeDeltaY();
    icon.ShowPicture(height * columns / rows, height);
    for (const Ref<UiObject>& cell : grid->getUiObject()->getChildren()) cell->SetActive(columns-- > 0);
}

RewardIcon* RewardsListBehaviour::GetRewardElement() {
    if (_shown == _tiles.size()) {
        Ref<UiObject> tile = RewardPrefab->InstantiatePrefab(getTransform());
        RewardIcon* icon = tile->GetComponent<RewardIcon>();
        if (!icon) throw std::runtime_error(RewardPrefab->getName() + " has no RewardIcon on its root");
        _tiles.push_back(icon);
    }
    RewardIcon* icon = _tiles[_shown++];
    icon->getUiObject()->SetActive(true);
    return icon;
}

void RewardsListBehaviour::ReturnElementsToPool() {
    while (_shown > 0) {
        RewardIcon* icon = _tiles[--_shown];
        if (!icon) continue;
        if (_parent) _parent->StopLoadSpriteToImage(icon->IconImage);
        icon->getUiObject()->SetActive(false);
    }
}

std::vector<GUIElement*> RewardsListBehaviour::GetElements() const {
    std::vector<GUIElement*> elements;
    for (size_t i = 0; i < _shown; ++i)
        if (_tiles[i] && _tiles[i]->getUiObject()->isActiveSelf()) elements.push_back(_tiles[i]->GetGUIElement());
    return elements;
}

void RewardsListBehaviour::ShowNames(const std::vector<ItemDef>& rewards, LoadersManager& loaders) {
    for (size_t i = 0; i < std::min(_shown, rewards.size()); ++i) {
        RewardIcon& icon = *_tiles[i];
        activate(icon.AmountText, false), activate(icon.CountText, false), activate(icon.EnergyImage, false);
        activate(icon.NameText, true);
        icon.NameText->setText(
            LocalizationManager::trans(loaders.getObjectNameLoc2(rewards[i].object_id, rewards[i].type)));
    }
}

void RewardsListBehaviour::ShowChances(bool visible) {
    for (size_t i = 0; i < _shown; ++i)
        if (_tiles[i]) activate(_tiles[i]->ChanceTooltip, visible);
}
