#pragma once
#include "game/screens/templates/HostScreen.h"
#include "game/screens/templates/Tabs.h"

class MaterialBars;

/// The tower: how it works, its floors, its pass, its shop, and the best. Data: "tabIndex", which of them opens.
class TowerScreenBehaviour : public HostScreenBehaviour, public TemplateTabs {
public:
    static constexpr int INFO_TAB = 1, TOWER_TAB = 2, TOWERPASS_TAB = 3, SHOP_TAB = 4, LEADERBOARD_TAB = 5;
    static void open(int tabIndex);

    WeakRef<RectTransform> TimerPanel;
    WeakRef<::MaterialBars> MaterialBars;
    WeakRef<Text> EndsInText, RemainingText;

    bool PlayingUnlockAnimation = false; // of the floors; nobody leaves them meanwhile
    void RefreshTabNotification();
    void OnBackButtonClick();

    bool IsTabInteractable() const override { return !PlayingUnlockAnimation; }
    MurroBehaviour* getParent() override { return this; }

    void Hide() override;
    bool HandleSystemBackButton() override;
    std::string GetTopTitle() const override;
    void Update2PerSecond() override;
    void RefreshNotch() override;

protected:
    void Start() override;

private:
    void OnTabClicked(int index);
    void showBars();
    int getFirstTab() const;
    Ref<TabsController> _tabsController;
    int _selectedTab = 0;
};
