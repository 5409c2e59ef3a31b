#pragma once
#include "engine/tween/RunningTween.h"
#include "game/screens/templates/Tabs.h"
#include "host/wrapper/Prefab.h"
#include <functional>

class AchievementDef;
class BuilderEventProgressPopupBehaviour;
class GTweenStep;
class GlobalContract;
class ScrollView;
struct GlobalContractRegionDef;

/// One step of what a player gives. The last of a level shows the key that it pays, the very last the golden ticket.
class BuilderEventMilestoneBehaviour : public MurroBehaviour {
public:
    WeakRef<Image> BgImage, TicketImage, MedalImage, MaterialImage;
    WeakRef<RectTransform> Table, LockImage, CheckImage, DescPanel, ToolTipPanel; // `Table`: the player is here
    WeakRef<Text> ToolTipText, ContributorsText, MaterialText;
    WeakRef<wrapper::Button> BlueButton, OrangeButton;
    std::function<void()> onBlue, onOrange, onToolTip;

    void SetReached(bool reached, bool withAnimation);
    void OnBlueButtonClicked() { onBlue(); }
    void OnOrangeButtonClicked() { onOrange(); }
    void OnShowToolTipClick() { onToolTip(); }

protected:
    void OnDestroy() override;

private:
    RunningTween _actuator;
};

/// What the player gives, a stack at a time: what he has, what he gets, how far he came and how he compares with others.
class BuilderEventMeTabBehaviour : public TabBehaviour {
public:
    WeakRef<wrapper::Button> DonateButton;
    // where they are shown; they fly from and to the first
    std::vector<WeakRef<Image>> DonateMaterials, AcquireMaterials;
    WeakRef<Image> MedalImage, GoldenTicket, TokenImage, GlowImage;
    WeakRef<RectTransform> GoldenTicketLock, GoldenTicketCheck, LeftPanel, ToolTipClick;
    WeakRef<Text> DonateText, DonateAmount, AcquireAmount, AcquireText, ContributorText;
    WeakRef<ScrollView> Scroll;
    Ref<Prefab> MilestonePrefab, MilestoneBigPrefab, MilestoneTicketPrefab;

    // Buttons of the template
    void OnDonateClicked();
    void OnGoldenTicket();
    void OnContributorClick();
    void OnToolTipCloseClicked();

    void OnParentClosed() override;
    void RefreshNotch() override;

protected:
    void Start() override;

private:
    struct Progress {
        // the level that he is in, counted from 0; steps done there; all that he gave
        int level = 0, milestone = 0, total = 0;
    };
    void CreateScrollPart();
    BuilderEventMilestoneBehaviour* addMilestone(const Prefab& prefab, std::vector<int>& sizes);
    Progress CalculateProgress() const;
    enum Refreshing { SCROLLED, ANIMATED };
    void RefreshScrollPart(Refreshing how);
    void refreshLevelEnd(BuilderEventMilestoneBehaviour& milestone, int level, bool& isWaiting);
    void refreshTicket(int index, bool doAnimations);
    void setReached(BuilderEventMilestoneBehaviour& milestone, int index, bool reached, bool doAnimations);
    void RefreshTexts();
    void RefreshMyMedal();
    void AnimateAlpha(bool brighter);
    void fly(); // what he gave and got
    void openMuseum();
    void openMine();
    void openShop();
    void openToolTip();
    BuilderEventProgressPopupBehaviour* popup() const;
    const GlobalContractRegionDef& region() const;
    AchievementDef* achievement() const; // null: he has not begun
    int amountOf(int materialId) const;

    Ref<GlobalContract> _globalContract; // it may end meanwhile
    std::vector<std::vector<WeakRef<BuilderEventMilestoneBehaviour>>> _milestones; // of each level
    WeakRef<BuilderEventMilestoneBehaviour> _ticketMilestoneBehaviour;
    RunningTween _donateActuator, _refreshAchievementActuator, _alphaActuator;
};
