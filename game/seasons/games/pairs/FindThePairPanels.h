#pragma once
#include "engine/tween/RunningTween.h"
#include "game/story/events/EventInfoController.h"
#include "host/wrapper/Component.h"
#include <optional>

class BaseAssetsWrapper;
class FindThePairCardBehaviour;
class FindThePairManager;
class GTweenStep;

// The panels within the board's popup. It shows and hides them.

/// A found pair slides together into one reward, which waits to be claimed.
class FindThePairClaimPopupBehaviour : public UIBehaviour {
public:
    WeakRef<FindThePairCardBehaviour> LeftCard, RightCard, MiddleCard;
    WeakRef<RectTransform> ClaimButton;
    WeakRef<Image> ShineImage;

    void Setup(int cardDefId, FindThePairManager* manager, const Callback<>& claimCallback, MurroBehaviour* parent,
               Core* core, BaseAssetsWrapper* assetWrapper);
    void onSystemBackButton(); // claims, once that is possible
    void OnClaimClicked(); // templates name it
    void stop();

protected:
    void OnDestroy() override;

private:
    void resetToStartPosition();
    void animateCardsToMiddle();
    void displayMiddleCard();
    void displayClaimButton();
    void rotateShining();
    void disposeAllTweens();

    WeakRef<FindThePairManager> _manager;
    Callback<> _claimCallback;
    int _cardId = 0;
    std::optional<double> _originalLeftX, _originalRightX;
    std::vector<WeakRef<GTweenStep>> _tweens;
    RunningTween _shineRotationTween;
    bool _claimButtonDisplayed = false;
};

/// How it is played, in three pages.
class FindThePairInfoPopupBehaviour : public MurroBehaviour, public IEventInfoBehaviour {
public:
    WeakRef<wrapper::Button> NextButton, PrevButton;
    WeakRef<ScrollView> Scroll;
    std::vector<WeakRef<EventInfoItem>> Items;
    std::vector<WeakRef<RectTransform>> StepsArray;
    WeakRef<RectTransform> Content;

    wrapper::Button* NextButtonElement() override { return NextButton; }
    wrapper::Button* PrevButtonElement() override { return PrevButton; }
    std::vector<WeakRef<RectTransform>> StepsArrayElement() override { return StepsArray; }
    ScrollView* ScrollElement() override { return Scroll; }
    std::vector<WeakRef<EventInfoItem>> ItemsElement() override { return Items; }
    MurroBehaviour* Parent() override { return this; }

    // Templates name them
    void OnPrevClicked() {
        if (_controller) _controller->OnPrevClicked();
    }
    void OnNextClicked() {
        if (_controller) _controller->OnNextClicked();
    }
    void OnClickBlocker() {} // takes what would reach the board
    void OnCloseButtonClick();

protected:
    void Start() override;
    void OnDestroy() override;

private:
    Ref<EventInfoController> _controller;
};

/// From the next turn on it costs gems.
class FindThePairGemWarningPopupBehaviour : public UIBehaviour {
public:
    WeakRef<Text> WarningText;
    void OnCloseButtonClick(); // templates name it

protected:
    void Start() override;
};
