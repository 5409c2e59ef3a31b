#pragma once
#include "game/screens/templates/MurroBehaviour.h"
#include "game/seasons/passes/PassInstance.h"
#include "host/wrapper/ScrollPoolHelper.h"

class EventpassScreenController;
class PassInstance;
class RectTransform;
class RewardAmount;
class Text;

/// One card of a pass's track. A level that pays more than one reward of a kind has more of them.
struct EventPassRewardData : ScrollData {
    int OrderIndex = 0; // of its level among those of the pass
    int FreeIndex = -1, PremiumIndex = -1; // of the rewards on it among those of the level; -1: none
    bool BeginsLevel = true, EndsLevel = true;
    int Progress = 0; // from where on the level is reached
    bool Reached = false, Last = false;
    bool Recurrent = false; // the chest behind the last level
    bool UsePool() const override { return !Recurrent; }
};

/// One reward of a pass: on its track, or in the popup that sells it.
class EventPassReward : public MurroBehaviour {
public:
    WeakRef<Image> RewardImage, EnergyImage, RegionBadgeImage, BasicBg;
    WeakRef<Text> Amount2Text, CountText; // "120" of "3x 120"
    WeakRef<Text> Amount1Text; // where a name stands below it
    WeakRef<RectTransform> HighlightedBg, LockImage, ClaimedImage, Shine;

    /// `parent` loads the picture.
    void set(const PassMilestoneRewardDef& reward, int rewardIndex, bool readyToClaim, bool hasPremium,
             MurroBehaviour& parent);
    void OnReturnToPool();
    void DoubleAnimation(int amount); // counts up to that
    void OnClick() { onClicked(); }
    Callback<> onClicked;
    int getRewardIndex() const { return _rewardIndex; }

private:
    int _rewardIndex = 0, _amount = 0, _worth = 0; // the last: of one piece, as its card says
    Ref<RewardAmount> _counting;
    WeakRef<MurroBehaviour> _parentBehaviour;
};

/// A level: the reward for all, its piece of the progress bar, and the reward that has to be bought.
class EventPassRewardCard : public MurroBehaviour {
public:
    WeakRef<RectTransform> FillPanel, ReachedMark;
    WeakRef<Image> BgImage;
    WeakRef<Text> ProgressText;
    WeakRef<EventPassReward> FreeReward, PremiumReward;

    void SetData(const EventPassRewardData& data, PassInstance& pass, EventpassScreenController& track);
    void OnReturnToPool();

private:
    void initProgressBar(const EventPassRewardData& data, const PassInstance& pass);
};

/// The chest that fills again and again.
class EventPassReccurentRewardCard : public MurroBehaviour {
public:
    WeakRef<Text> TitleText, DescText, ProgressValueText, CountText;
    WeakRef<RectTransform> ProgressBar, ProgressFill, LockImage, OrangeBg, InfoIcon;
    WeakRef<Image> ChestImage;

    void SetReccurentData(PassInstance& pass, EventpassScreenController& track);
    void InvalidateReccurentReward();
    void OnRecurrentClicked();

private:
    WeakRef<PassInstance> _pass;
    WeakRef<EventpassScreenController> _track;
};
