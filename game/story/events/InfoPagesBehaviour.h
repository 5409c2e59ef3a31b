#pragma once
#include "game/story/events/EventInfoController.h"
#include "host/wrapper/Prefab.h"

/// Pages that explain something, to turn by arrows or by a swipe, with a dot for each. `InfoPagesPrefab` is their template:
/// screens and popups put it where they want it, and give it the pages.
class InfoPagesBehaviour : public MurroBehaviour, public IEventInfoBehaviour {
public:
    WeakRef<wrapper::Button> NextButton, PrevButton;
    WeakRef<ScrollView> Scroll;
    WeakRef<RectTransform> StepsHolder;
    Ref<Prefab> InfoItemPrefab, StepPrefab;

    void Open(const std::vector<EventInfoData>& pages);
    void OnPrevClicked();
    void OnNextClicked();

    wrapper::Button* NextButtonElement() override { return NextButton; }
    wrapper::Button* PrevButtonElement() override { return PrevButton; }
    std::vector<WeakRef<RectTransform>> StepsArrayElement() override { return _steps; }
    ScrollView* ScrollElement() override { return Scroll; }
    std::vector<WeakRef<EventInfoItem>> ItemsElement() override { return _items; }
    MurroBehaviour* Parent() override { return this; }

protected:
    void OnDestroy() override;

private:
    std::vector<WeakRef<RectTransform>> _steps;
    std::vector<WeakRef<EventInfoItem>> _items;
    Ref<EventInfoController> _controller;
};
