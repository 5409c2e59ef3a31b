#pragma once
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"
#include "game/seasons/games/cards/LuckyCardsCard.h"
#include <vector>

/// The layer with the chest of the lucky cards: what may be in it, or how it opens and what it gives.
class LuckyCardsChestSection : public Object {
public:
    LuckyCardsChestSection(GUIElement* holder, Core* core, ScreenAssetWrapper* assetWrapper)
        : _holder(holder), _core(core), _assetWrapper(assetWrapper) {}
    void drawPossibleRewards();
    void openChest(const LuckyCardsSeed& seed);
    void clear();
    bool isCloseAllowed() const { return _closeAllowed; } // not while it opens
    const std::vector<RandomRewardItemDef>& getRewardedItems() const { return _chestRewards; }
    std::vector<GUIElement*> getCards() const;
    GCallback0 onFinished; // all of its cards are turned

protected:
    void onDispose() override;

private:
    std::vector<int> getPools() const;
    void wait(double seconds, void (LuckyCardsChestSection::*step)());
    void setChestOpenedState();
    void displayRewardedItems();
    void showCards();
    void finishAnimation();
    WeakRef<GUIElement> _holder;
    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assetWrapper;
    RunningTween _actuator;
    std::vector<RandomRewardItemDef> _chestRewards;
    std::vector<Ref<LuckyCardsCardItem>> _rewardedItems;
    bool _closeAllowed = true, _possibleRewardsDrawn = false;
};
