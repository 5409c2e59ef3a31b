#pragma once
#include "engine/GCallback.h"
#include "engine/tween/RunningTween.h"
#include "game/screens/templates/MurroBehaviour.h"

class RectTransform;
class Text;

/// The card of the newer shop for gems that leads to the offer wall. While that pays more, it says so and counts down.
class OfferwallProductBehaviour : public MurroBehaviour {
public:
    WeakRef<Text> DescText, CountDownText, PromotionBadgeText, PromotionDescText;
    WeakRef<RectTransform> CountDownHolder, FreeRibbonHolder, PromotionBadgeHolder, PromotionDescHolder;

    void RefreshOfferwall();
    GCallback0& GetClickCallback() { return _clickCallback; }
    void OnOfferwallClicked() { _clickCallback.dispatch(); } // templates name it

private:
    void RefreshPromotionCountdown();
    GCallback0 _clickCallback;
    RunningTween _refreshPromotionStep;
};
