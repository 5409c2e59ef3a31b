#pragma once
#include "engine/tween/RunningTween.h"
#include "game/backend/records/ItemDef.h"
#include "game/screens/rewards/RewardAmount.h"

class GUIElement;
class LoadersManager;
class ScreenAssetWrapper;

/// The tile of one reward in popups that are made from prototypes. The popup adds `getElement()` to a row.
class PopupRewardItemElement : public Object {
public:
    static constexpr const char* ON_STAGE = "amount_white"; // the style on a dark ground, see `RewardStage`
    PopupRewardItemElement(const ItemDef& item, bool canBeBonus);
    /// Builds the tile. `style` is a state of its prototype.
    void setupReward(LoadersManager& loaders, ScreenAssetWrapper& assetWrapper, const std::string& style = "default");
    void setAmountPostfix(const std::string& postfix) { _amount->postfix = postfix; }
    void setDoubleRewardCoefficient(double coefficient) { _amount->coefficient = coefficient; }
    void setupAmount();
    void doubleReward(); // a bonus multiplies it; the amount counts up
    void scaleUpReward(); // the amount swells once

    const ItemDef& getItem() const { return _item; } // as doubled
    bool canBeBonus() const { return _canBeBonus; }
    GUIElement* getElement() const { return _rewardElement.get(); }
    const std::string& getAsset() const { return _asset; }

    /// For sorting: those that a bonus can double come first.
    static bool isBonusFirst(const PopupRewardItemElement& a, const PopupRewardItemElement& b) {
        return a._canBeBonus && !b._canBeBonus;
    }
    static void addRewardsSeparator(GUIElement& holder); // room between groups of tiles

protected:
    void onDispose() override;

private:
    GUIElement* part(const char* name) const;
    void setupAsset(LoadersManager& loaders, ScreenAssetWrapper& assetWrapper, double size);
    void setupBuildingStats(LoadersManager& loaders);
    ItemDef _item;
    std::string _asset;
    bool _canBeBonus;
    Ref<RewardAmount> _amount;
    Ref<GUIElement> _rewardElement;
    RunningTween _scalingTween;
};
