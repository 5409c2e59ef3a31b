#pragma once
#include "game/screens/templates/Tabs.h"
#include "host/wrapper/Prefab.h"

class ScrollView;

/// A region in the contest.
class BuilderEventRegionBehaviour : public UIBehaviour {
public:
    WeakRef<Image> RegionImage, BgImage, Bg2Image, ProgressFill;
    WeakRef<RectTransform> Rank1Image, Rank2Image, Rank3Image;
    WeakRef<Text> RegionNameText, RankText, ScoreText;
};

/// The contest: all regions, the best first, the player's own in another colour.
class BuilderEventRegionsTabBehaviour : public TabBehaviour {
public:
    WeakRef<ScrollView> Scroll;
    Ref<Prefab> ScrollItemPrefab;

protected:
    void Start() override;

private:
    void RefreshRegions();
};
