#pragma once
#include "game/screens/templates/HostPopup.h"
#include "game/screens/templates/Tabs.h"
#include "host/wrapper/Prefab.h"

class InfoPagesBehaviour;

/// All names of materials are to be closed.
struct CloseMaterialTooltipEvent {};

/// One of its materials. A tap tells its name.
class MaterialBehaviour : public MurroBehaviour {
public:
    WeakRef<::Image> Image;
    WeakRef<Text> AmountText, ToolTipText;
    WeakRef<RectTransform> ToolTip;
    void OnClicked();

protected:
    void Start() override;
};

/// What there is to a builder event: its mines, its materials, and how much of it the player has done.
class EventInfoTabBehaviour : public TabBehaviour {
public:
    WeakRef<Text> TitleText, DescText, DurationText, RemainingText, RemainingValueText, LocationsText, RepeatablesText,
        MaterialsText, AchievementsText, QuestsText, TreasuresText;
    WeakRef<RectTransform> MaterialsHolder;
    Ref<Prefab> MaterialPrefab;
    void Update2PerSecond() override;

protected:
    void Start() override;

private:
    void CreateEventMaterials();
    int _eventId = 0;
};

/// How it is played.
class BuilderEventHTPBehaviour : public TabBehaviour {
public:
    WeakRef<InfoPagesBehaviour> Pages;

protected:
    void Start() override;
};

/// Explains a builder event.
class EventInfoPopupBehaviour : public HostPopupBehaviour, public TemplateTabs {
public:
    WeakRef<Image> EventImage;
    MurroBehaviour* getParent() override { return this; }
    void OnCloseToolTipClick() { TriggerEvent(CloseMaterialTooltipEvent()); }
    void Update2PerSecond() override { _tabsController->Update2PerSecond(); }
    void Hide() override;

protected:
    void Awake() override;
    void Start() override;

private:
    Ref<TabsController> _tabsController;
};
