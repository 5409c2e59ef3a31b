#include "game/screens/rewards/RewardStage.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/AbstractPopup.h"
#include "game/screens/rewards/EventPassXp.h"
#include <algorithm>
#include <numbers>

namespace {

void turn(GUIElement* glow) {
    constexpr double RAYS = 12, TIME = 2.5; // seconds from one ray to the next
    if (!glow || !glow->getSkin()) return;
    GTween::create(glow->getSkin(), TIME)
        ->name("start")
        ->from("rotation", 0)
        ->to("rotation", 2 * std::numbers::pi / RAYS)
        ->repeat("start");
}

void jump(GUIElement* picture, double after) {
    constexpr double HIGHER = 1.35;
    auto* skin = picture ? dynamic_cast<AssetSkin*>(picture->getSkin()) : nullptr;
    if (!skin) return;
    GTween::delay(after, bind(skin, [skin] {
                      if (!skin->getAsset() || skin->getAsset()->isWanting()) return; // an hourglass keeps still
                      double x = skin->getScaleX(), y = skin->getScaleY();
                      GTween::create(skin, 0.12)
                          ->to("scaleX", x * HIGHER)
                          ->to("scaleY", y * HIGHER)
                          ->ease(GQuad::easeOut)
                          ->next(0.45)
                          ->to("scaleX", x)
                          ->to("scaleY", y)
                          ->ease(GBack::easeOut);
                  }));
}

void celebrate(AbstractPopup& popup, GUIElement& row) {
    constexpr int STARS = 18;
    constexpr double FIRST = 0.2, EACH = 0.12, A_LOOK = 0.35, RADIUS = 430; // seconds until a gift moves; pixels
    for (int i = 0; i < row.getChildCount(); ++i) {
        turn(row.getChildAt(i)->getChildByName("rewardShine", true));
        jump(row.getChildAt(i)->getChildByName("rewardImage", true), FIRST + i * EACH);
    }
    GTween::delay(A_LOOK, bind(&popup, [&popup, row = WeakRef<GUIElement>(&row)] {
                      if (row) popup.firework(row, "hviezda_zlta", STARS, RADIUS);
                  }));
}

} // namespace

bool RewardStage::isSeen(const ItemDef& reward, const LoadersManager& tables) {
    if (reward.type == ItemType::ROPE || reward.type == ItemType::DECORATION || reward.type == ItemType::CAMP_SKIN)
        return false;
    if (reward.type == ItemType::EVENTPASS_XP) return EventPassXp::isCounted();
    return reward.type != ItemType::TOKEN || tables.getTokensLoader()->getVisibility(reward.object_id) == 1;
}

std::vector<Ref<PopupRewardItemElement>> RewardStage::show(AbstractPopup& popup, const std::string& row,
                                                           const std::vector<ItemDef>& rewards,
                                                           const StageOptions& options) {
    LoadersManager& tables = *popup._core->getLoadersManager();
    GUIElement& holder = *popup.getElement(row);
    holder.disposeChildren();
    popup.clearRewardElements();
    std::vector<ItemDef> sorted = rewards;
    auto isBonus = [&](const ItemDef& reward) { return options.isBonus && options.isBonus(reward); };
    std::ranges::stable_partition(sorted, isBonus);
    std::vector<Ref<PopupRewardItemElement>> tiles;
    bool isLastBonus = false;
    for (const ItemDef& reward : sorted) {
        tiles.push_back(make<PopupRewardItemElement>(reward, isBonus(reward)));
        tiles.back()->setupReward(tables, *popup.getAssetWrapper(), PopupRewardItemElement::ON_STAGE);
        if (!isSeen(reward, tables)) continue;
        if (isLastBonus && !isBonus(reward)) PopupRewardItemElement::addRewardsSeparator(holder);
        isLastBonus = isBonus(reward);
        holder.addChild(tiles.back()->getElement());
        popup.addRewardElement(tiles.back()->getElement());
    }
    if (options.isWon) celebrate(popup, holder);
    return tiles;
}
