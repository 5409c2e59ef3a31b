#pragma once
#include "game/backend/records/CookingEventDefs.h"
#include "game/screens/templates/HostScreen.h"
#include "game/screens/templates/Tabs.h"
#include "host/wrapper/Prefab.h"

class CookingRoadGame;
class RewardIcon;
class ScrollView;

/// Where one cooks: the kitchen with the sack of ingredients, what the points pay, and the game itself.
class CookingEventScreen : public HostScreenBehaviour, public TemplateTabs {
public:
    static constexpr int COOKING_TAB = 1, REWARDS_TAB = 2;

    WeakRef<Text> RemainingText;
    WeakRef<CookingRoadGame> Game;
    WeakRef<RectTransform> InfoPanel, InfoHolder;
    Ref<Prefab> InfoPages;

    MurroBehaviour* getParent() override { return this; }

    void OnBackButtonClick();
    void OnInfoClicked(); // opens and closes what explains the event, or the game
    void Hide() override;
    std::string GetTopTitle() const override;
    bool HandleSystemBackButton() override;
    void Update2PerSecond() override;

protected:
    void Start() override;

private:
    void gameFinished();
    bool closeOrStop();
    WeakRef<UiObject> _infoPages;
    Ref<TabsController> _tabsController;
};

/// The kitchen: to the mine for ingredients, and to the pot.
class CookingTab : public TabBehaviour {
public:
    WeakRef<Text> SackText, TicketText, MineText, CookText, MineTimeText, CookTimeText, TitleText;
    WeakRef<wrapper::Button> MineButton, CookButton;
    WeakRef<RectTransform> GemImage, MineGemImage;
    WeakRef<Text> MineCostText; // gems for the garden before its time
    WeakRef<RectTransform> Ingredients; // their row
    Ref<Prefab> IngredientPrefab;

    void OnMineClicked();
    void OnCookClicked();
    void Update2PerSecond() override;

protected:
    void Start() override;

private:
    void refreshMineButton();
    void refreshCookButton();
    int getPrice() const;
};

/// An ingredient, and how many the player has.
class CookingIngredientBehaviour : public MurroBehaviour {
public:
    WeakRef<::Image> Image;
    WeakRef<Text> AmountText;
    WeakRef<RectTransform> Highlight;
    void Set(const CookingEventItemDef& item, const std::string& amount, MurroBehaviour& parent);
};

/// What a score pays.
class CookingEventLevelRewardElement : public MurroBehaviour {
public:
    WeakRef<RewardIcon> Icon;
    WeakRef<Text> ScoreText;
    WeakRef<RectTransform> Highlight, CheckImage, FillImage;
    void Set(const CookingEventLevelRewardDef& level, MurroBehaviour& parent);
    void Refresh(int score); // as far as it has been counted
    void OnClick();

private:
    CookingEventLevelRewardDef _level;
};

/// All scores that pay something.
class RewardsTab : public TabBehaviour {
public:
    WeakRef<ScrollView> Scroll;
    WeakRef<Text> ScoreText;
    Ref<Prefab> RewardPrefab;
    void Show() override;
    void Update(double deltaMilliseconds) override;
    void Update2PerSecond() override;

protected:
    void Start() override;

private:
    int getCurrentIndex() const; // of the level that the score is in
    void refresh();
    std::vector<WeakRef<CookingEventLevelRewardElement>> _rewardElements;
    int _countedFrom = 0;
    double _counting = 0; // milliseconds left of the count from the old score to the new
};
