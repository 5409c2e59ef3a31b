#include "engine/Engine.h"
#include "engine/gui/GUIElement.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/records/ItemType.h"
#include "game/screens/rewards/EventPassXp.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/rewards/RewardsListBehaviour.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/RectTransform.h"
#include "host/wrapper/Text.h"
#include <algorithm>
#include <gtest/gtest.h>

namespace {

const char* const TILE = "o:go_1\no:rt_1\no:cls_1|RewardIcon\nr|IconImage|img_1\nr|EnergyImage|img_2\nr|AmountText|txt_"
                         "1\nr|CountText|txt_2\nr|ChanceTooltip|rt_6\nr|ChanceText|txt_3\n"
                         "o:go_2\np:go_1\no:img_1\no:go_3\np:go_1\no:img_2\no:go_4\np:go_1\no:txt_1\no:go_5\np:go_1\no:"
                         "txt_2\no:go_6\np:go_1\no:rt_6\no:go_7\np:go_6\no:txt_3\n";

struct PassOfEachEvent : EventPassXp {
    bool isXPEventPassActive() const override { return true; }
    bool isActivePassAndCorrectXPEvent(int) const override { return true; }
    bool allowEventpassXPRewardsByEventId(int) const override { return true; }
};

struct Rewards : testing::Test {
    Ref<LoadersManager> loaders = make<LoadersManager>();
    Ref<UiObject> root;
    RewardsListBehaviour* list = nullptr;
    Rewards() {
        HostEngineWrapper::Initialize();
        HostEngineWrapper::SetPrefabSource([](const std::string&) { return TILE; });
        root = make<UiObject>("list");
        list = root->AddComponent<RewardsListBehaviour>();
        list->RewardPrefab = make<Prefab>("Tile");
    }
    ~Rewards() override {
        HostEngineWrapper::Destroy(root);
        HostEngineWrapper::Dispose();
        HostEngineWrapper::SetPrefabSource(nullptr);
        Engine::instance().disposeAll();
    }
    std::vector<RewardIcon*> tiles() const {
        std::vector<RewardIcon*> shown = root->GetComponentsInChildren<RewardIcon>();
        std::erase_if(shown, [](RewardIcon* icon) { return !icon->getUiObject()->isActiveSelf(); });
        return shown;
    }
    static void pass(double seconds) {
        for (int i = 0; i < seconds * 50; ++i) Engine::instance().frame(20);
    }
};

TEST_F(Rewards, OnlyThoseThatThePlayerSeesHaveATile) {
    std::vector<ItemDef> rewards = {{1, ItemType::DECORATION, 1},
                                    {2, ItemType::SYSTEM, 1500},
                                    {0, ItemType::EVENTPASS_XP, 10},
                                    {1, ItemType::SYSTEM, 7}};
    list->ShowRewards(rewards, *list, *loaders);
    ASSERT_EQ(tiles().size(), 2u);
    EXPECT_EQ(tiles()[0]->AmountText->getText(), "1,500");
    EXPECT_FALSE(tiles()[0]->CountText->getUiObject()->isActiveSelf());
    EXPECT_EQ(list->GetElements(),
              (std::vector<GUIElement*>{tiles()[0]->GetGUIElement(), tiles()[1]->GetGUIElement()}));
    list->ReturnElementsToPool();
    EXPECT_TRUE(tiles().empty());
    PassOfEachEvent pass;
    list->ShowRewards(rewards, *list, *loaders);
    EXPECT_EQ(tiles().size(), 3u);
    EXPECT_EQ(root->getChildren().size(), 3u); // two were used again
}

TEST_F(Rewards, CountsStandApartFromTheirWorth) {
    list->ShowRewards({{5, ItemType::USABLE, 3}}, *list, *loaders);
    ASSERT_EQ(tiles().size(), 1u);
    EXPECT_EQ(tiles()[0]->CountText->getText(), "3x");
    EXPECT_TRUE(tiles()[0]->EnergyImage->getUiObject()->isActiveSelf());
}

TEST_F(Rewards, ChancesAreSharesOfAll) {
    std::vector<RandomRewardItemDef> rewards(2);
    for (auto& reward : rewards) reward.type = ItemType::SYSTEM, reward.object_id = 1;
    rewards[0].chance = 15;
    rewards[1].chance = 20;
    list->ShowRewards(rewards, *list, *loaders, 60);
    EXPECT_EQ(tiles()[0]->ChanceText->getText(), "25%");
    EXPECT_EQ(tiles()[1]->ChanceText->getText(), "33.3%");
    EXPECT_FALSE(tiles()[0]->ChanceTooltip->getUiObject()->isActiveSelf());
    list->ShowChances(true);
    EXPECT_TRUE(tiles()[1]->ChanceTooltip->getUiObject()->isActiveSelf());
}

TEST_F(Rewards, ABonusCountsUpInWholeUnits) {
    list->ShowRewards({{1, ItemType::SYSTEM, 25}}, *list, *loaders);
    RewardIcon* icon = tiles()[0];
    icon->SetAmountPostfix("!");
    icon->SetReward({1, ItemType::SYSTEM, 25}, *loaders, *list);
    icon->DoubleReward();
    pass(0.8);
    int half = std::stoi(icon->AmountText->getText());
    EXPECT_GT(half, 25);
    EXPECT_LT(half, 50);
    EXPECT_EQ(icon->AmountText->getText(), std::to_string(half) + "!");
    pass(1);
    EXPECT_EQ(icon->AmountText->getText(), "50!");
    EXPECT_EQ(icon->getReward().amount, 25);
}

TEST(PopupReward, ThoseWithABonusComeFirst) {
    std::vector<Ref<PopupRewardItemElement>> rewards;
    for (bool bonus : {false, true, false})
        rewards.push_back(make<PopupRewardItemElement>(ItemDef{int(rewards.size()), ItemType::SYSTEM, 1}, bonus));
    std::stable_sort(rewards.begin(), rewards.end(),
                     [](const auto& a, const auto& b) { return PopupRewardItemElement::isBonusFirst(*a, *b); });
    EXPECT_EQ(rewards[0]->getItem().object_id, 1);
    EXPECT_EQ(rewards[1]->getItem().object_id, 0);
    rewards[0]->doubleReward(); // without a tile there is nothing to see
    EXPECT_EQ(rewards[0]->getItem().amount, 1);
}

} // namespace
