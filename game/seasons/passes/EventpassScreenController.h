#pragma once
#include "game/seasons/passes/PassManager.h"
#include "game/seasons/passes/PassRewardCards.h"
#include "host/wrapper/Prefab.h"

class ObjectsPool;
class ScrollView;
struct VideoAdsDef;
namespace wrapper {
class Button;
}

/// The track of any pass: its levels beside each other with what they pay, the chest at their end, and the offer of the
/// premium rewards. Screens put it where they want it:
///
///     Track->InstantiatePrefab(Holder)->GetComponent<EventpassScreenController>()->Open(passId, PassType::STORY);
class EventpassScreenController : public MurroBehaviour, public IScrollElementProvider {
public:
    WeakRef<RectTransform> SidePanel;
    WeakRef<ScrollView> Scroll;
    WeakRef<Image> HeaderImage;
    WeakRef<Text> ProgressValueText, PremiumText, OfferText, BoughtText;
    std::vector<WeakRef<Text>> BoonTexts; // pairs: something that the premium track brings, and more on it
    WeakRef<wrapper::Button> BuyButton;
    Ref<Prefab> PassRewardCardPrefab, PassReccurentRewardPrefab;

    void Open(int passId, PassType passType, bool hideBuyButton = false);
    void HideBuyButton(); // it is too late to buy
    PassInstance* getPass() const { return _pass; }
    static PassManager& getPassManager(PassType type);

    // its cards call these. A film, or the premium track, may double a free reward
    void claim(int levelIndex, EventPassReward& cell);
    void OnPassClaimRecurrentClicked();
    void OnBuyClicked();
    Callback<> onClaimed; // a reward was taken

    Component* CreateElement(ScrollData& data) override;
    void InvalidateElement(ScrollData& data, Component* element) override;
    void OnReturnToPool(Component* element) override;

protected:
    void OnDestroy() override;

private:
    const VideoAdsDef* getVideo(const PassMilestoneRewardDef& reward) const; // the film that would double it, or null
    void claimOthers(int levelIndex, const PassMilestoneRewardDef& claimed);
    void offerVideo(int levelIndex, EventPassReward& cell);
    void credit(int levelIndex, int rewardIndex, const VideoAdsDef* film = nullptr);
    void showClaimed(const ItemDef& item, EventPassReward* cell);
    void createRewards();
    void sendShopOpened() const; // to the statistics
    int getFirstIndex() const; // what he wants to see first
    void InvalidateItems(int dataIndex, bool hide, int anchor);
    void InvalidateBuyButton();
    void PremiumBought_handler(int passId);
    void LoadAssets();
    std::vector<Ref<EventPassRewardData>> _rewards;
    Ref<ObjectsPool> _itemsPool;
    Ref<PassInstance> _pass;
    PassType _passType = PassType::EVENT;
    WeakRef<EventPassReccurentRewardCard> _recurrentItem;
    bool _hideBuyButton = false, _claiming = false;
};
