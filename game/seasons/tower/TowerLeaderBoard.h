#pragma once
#include "engine/tween/RunningTween.h"
#include "game/backend/records/ItemDef.h"
#include "game/screens/OpenPanel.h"
#include "game/screens/templates/Tabs.h"
#include "game/seasons/tower/TowerEventManager.h"
#include "host/wrapper/Prefab.h"

class GMouseInput;
class ObjectsPool;
class RewardsListBehaviour;
class ScrollView;
class TowerLeaderBoardTabBehaviour;

/// A player on that list.
class TowerLeaderBoardPlayer : public MurroBehaviour {
public:
    WeakRef<Text> NameText, DescText, ScoreText;
    WeakRef<Image> BgImage;

    void Set(const TowerLeaderBoardPlayerData& player, int index);
};

/// One place on the list of the best, with all who share it.
class TowerLeaderBoardItem : public MurroBehaviour {
public:
    WeakRef<Text> RankText;
    WeakRef<Image> BgImage, ChestImage;
    WeakRef<RectTransform> Rank1Image, Rank2Image, Rank3Image, CheckImage, PlayersContainer;
    Ref<Prefab> PlayerPrefab;

    void Set(const TowerLeaderBoardData& place, TowerLeaderBoardTabBehaviour& tab);
    void OnChestClicked();

private:
    WeakRef<TowerLeaderBoardTabBehaviour> _tab;
    std::vector<WeakRef<TowerLeaderBoardPlayer>> _players; // the most that it has shown
    std::vector<ItemDef> _rewards;
};

/// The best, and what they get when the tower closes.
class TowerLeaderBoardTabBehaviour : public TabBehaviour, public IScrollElementProvider, public OpenPanel {
public:
    WeakRef<ScrollView> Scroll;
    Ref<Prefab> ScrollItemPrefab;
    WeakRef<RectTransform> CountingPanel, ToolTip;
    WeakRef<Text> CountingTitleText, CountingText;
    WeakRef<RewardsListBehaviour> RewardsList;

    void showRewards(const std::vector<ItemDef>& rewards); // until the next touch
    void Update2PerSecond() override;
    Component* CreateElement(ScrollData& data) override;
    void InvalidateElement(ScrollData& data, Component* element) override;

protected:
    void Start() override;
    void OnDestroy() override;

private:
    void OnLeaderBoardLoaded(int id);
    void OnRewardClaimed();
    void ShowRewardsPopup();
    void InvalidateItems(int dataIndex, bool hide, int anchor);
    bool closePanel() override;
    void hideRewards(const GMouseInput& input);
    std::vector<Ref<TowerLeaderBoardData>> _itemsData;
    Ref<ObjectsPool> _itemsPool;
    int _myPosition = 0;
    RunningTween _delayActuator;
};
