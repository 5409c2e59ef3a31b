#pragma once
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"
#include "game/seasons/games/cards/LuckyCardsCard.h"
#include <vector>

/// The table of the lucky cards. It shows what the next video can win; after that video it shuffles, deals, lets the
/// player pick, and turns to the next rarity.
class LuckyCardsCardSection : public Object {
public:
    LuckyCardsCardSection(GUIElement* holder, Core* core, ScreenAssetWrapper* assetWrapper,
                          LuckyCardsController* controller);
    // whichever card is picked
    void setObtainedReward(const RandomRewardItemDef& reward) { _obtainedReward = reward; }
    void shuffleCardsStart();
    void refreshCards(); // a new day has begun
    bool isAnimatingSelection() const { return _animatingSelect; } // from the pick to the next cards

    GCallback0 onStateChanged; // the controller's
    GCallback1<LuckyCardsCardItem*> onAddItem; // the picked card shows its reward
    GCallback0 onSelectionFinished;

protected:
    void onDispose() override;

private:
    void draw();
    void setState(LuckyCardsController::State state);
    void displayChoosing();
    void cardSelect(LuckyCardsCardItem* selected);
    void checkToShowNextRarity(double delay);
    void animateNextRarity();
    void markSelectionAsFinished();
    int getBestItem() const; // the rarest glows

    WeakRef<GUIElement> _holder;
    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assetWrapper;
    WeakRef<LuckyCardsController> _controller;
    std::vector<RandomRewardItemDef> _videoRewardItems;
    std::vector<Ref<LuckyCardsCardItem>> _cardItems;
    Ref<LuckyCardsShuffleAnimation> _mainCard;
    std::optional<RandomRewardItemDef> _obtainedReward;
    RunningTween _animateActuator;
    bool _animatingSelect = false;
};
