#pragma once
#include "game/screens/templates/HostPopup.h"
#include "game/seasons/passes/PassManager.h"
#include "host/wrapper/Prefab.h"

class RewardsListBehaviour;
class ScrollView;
class Text;
namespace wrapper {
class Button;
}

/// Base of what opens over the screen of a pass. Its data: "PassId" and "PassType".
class PassPopupBehaviour : public HostPopupBehaviour {
protected:
    PassManager& getPassManager() const;
    PassType getPassType() const { return PassType(_openProperties["PassType"].toInt(int(PassType::STORY))); }
    PassInstance* getPass() const { return getPassManager().getPassById(_openProperties["PassId"].toInt()); }
};

/// Offers the premium track: what it brings, and its price.
class StoryPassPopupBehaviour : public PassPopupBehaviour {
public:
    WeakRef<Image> HeaderImage, ShineImage;
    WeakRef<Text> TitleText, DescText;
    WeakRef<wrapper::Button> BuyButton;
    WeakRef<RewardsListBehaviour> Rewards, RewardGroups; // the best of it, and one of each other kind
    WeakRef<RectTransform> ToolTip, ToolTipButton; // whoever buys sees no more advertising between screens

    void OnBuyClicked();
    void ShowInterstitialsTooltip();
    void HideInterstitialsTooltip();
    void Update(double deltaMilliseconds) override;

protected:
    void Start() override;

private:
    void showPrice();
};

/// What a chest can hold, and how often it does.
class StoryPassChestPopupBehaviour : public PassPopupBehaviour {
public:
    WeakRef<Text> TitleText;
    WeakRef<ScrollView> Scroll;
    WeakRef<RewardsListBehaviour> RewardsList;
    WeakRef<RectTransform> ToggleImage;

    void OnToggleButtonClick();

protected:
    void Start() override;

private:
    bool _showChances = false;
};

/// A story pass is over; its rewards can still be taken.
class StoryPassEndedPopupBehaviour : public HostPopupBehaviour {
public:
    WeakRef<RectTransform> ProgressBar, FillImage, NotifImage;
    WeakRef<Text> NotifText;

    void OnViewClicked();

protected:
    void Start() override;

private:
    int _passId = 0;
};

/// The premium track is his.
class PassActivatedPopupBehaviour : public PassPopupBehaviour {
public:
    WeakRef<Text> TitleText, DescText;

protected:
    void Start() override;
};

/// How a pass works, in pages.
class StoryPassInfoPopupBehaviour : public PassPopupBehaviour {
public:
    WeakRef<RectTransform> PagesHolder;
    Ref<Prefab> InfoPages;

protected:
    void Start() override;
};
