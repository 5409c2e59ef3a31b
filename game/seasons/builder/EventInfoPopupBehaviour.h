#pragma once
#include "game/screens/templates/HostPopup.h"
#include "game/screens/templates/Tabs.h"
#include "host/wrapper/Prefab.h"

class InfoPagesBehaviour;

/// One of its materials.
class MaterialBehaviour : public MurroBehaviour {
public:
    WeakRef<::Image> Image;
    WeakRef<Text> NameText;
};

/// What there is to a builder event: its mines, its materials, and how much of it the player has done.
class EventInfoTabBehaviour : public TabBehaviour {
public:
    WeakRef<Text> TitleText, DescText, RemainingText, LocationsText, RepeatablesText, AchievementsText, QuestsText,
        TreasuresText;
    WeakRef<RectTransform> MaterialsHolder;
    Ref<Prefab> MaterialPrefab;
    void Update2PerSecond() override;

protected:
    void Start() override;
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
    MurroBehaviour* getParent() override { return this; }
    void Update2PerSecond(double /*deltaMs*/) override { _tabsController->Update2PerSecond(); }
    void Hide() override;

protected:
    void Awake() override;
    void Start() override;

private:
    Ref<TabsController> _tabsController;
};
