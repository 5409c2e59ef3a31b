#pragma once
#include "engine/tween/RunningTween.h"
#include "game/screens/templates/HostPopup.h"
#include "game/screens/templates/Tabs.h"

/// What the player gives for the contract, and how far the regions are: a page each.
class BuilderEventProgressPopupBehaviour : public HostPopupBehaviour, public TemplateTabs {
public:
    MurroBehaviour* getParent() override { return this; }
    void keepOpen(double seconds); // what he gave is still on its way

    bool isWithoutScroll() const { return _openProperties["WithoutScroll"].toBool(); }
    bool close(); // false: it has to stay
    bool CanClose() const override { return !_backDisableActuator.isRunning(); }
    void Update2PerSecond() override;
    void RefreshNotch() override;
    void Hide() override;

protected:
    void Awake() override;
    void Start() override;

private:
    Ref<TabsController> _tabsController;
    RunningTween _backDisableActuator;
};
