#include "client/utils/ObjectsPool.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/ScrollPoolHelper.h"
#include "host/wrapper/ScrollView.h"
#include <gtest/gtest.h>

namespace {

struct Row : ScrollData {
    bool pooled = true;
    bool UsePool() const override { return pooled; }
};

struct LongList : testing::Test, IScrollElementProvider {
    Ref<UiObject> view = make<UiObject>("view");
    ScrollView* scroll = view->AddComponent<ScrollView>();
    Ref<ObjectsPool> pool = make<ObjectsPool>();
    std::vector<Ref<Row>> rows;
    std::vector<Ref<UiObject>> made;
    std::string calls;
    bool canMake = true;
    LongList() {
        for (int i = 0; i < 3; ++i) rows.push_back(make<Row>());
    }
    ~LongList() override { HostEngineWrapper::Dispose(); }
    Component* CreateElement(ScrollData&) override {
        calls += "new ";
        if (!canMake) return nullptr;
        made.push_back(make<UiObject>());
        return made.back()->AddComponent<UIBehaviour>();
    }
    void InvalidateElement(ScrollData&, Component*) override { calls += "fill "; }
    void OnReturnToPool(Component*) override { calls += "back "; }
    std::string change(int index, bool hide) {
        calls.clear();
        ScrollPoolHelper::InvalidateItems(rows, index, *scroll, *pool, *this, hide, 100 * index);
        return calls;
    }
};

TEST_F(LongList, ItemsThatLeaveShowWhatComes) {
    EXPECT_EQ(change(0, false), "new fill ");
    Component* item = rows[0]->Element;
    EXPECT_EQ(change(0, false), "fill "); // placed anew: the same item
    EXPECT_EQ(rows[0]->Element, item);
    EXPECT_EQ(change(0, true), "back ");
    EXPECT_FALSE(item->getUiObject()->isActiveSelf());
    EXPECT_EQ(change(0, true), "");
    EXPECT_EQ(change(1, false), "fill ");
    EXPECT_EQ(rows[1]->Element, item);
    EXPECT_TRUE(item->getUiObject()->isActiveSelf());
    EXPECT_EQ(change(3, false), "");
    EXPECT_EQ(change(-1, false), "");
    EXPECT_EQ(pool->getUsedCount(), 1);
}

TEST_F(LongList, AnEntryMayHaveItsOwnItem) {
    rows[2]->pooled = false;
    change(2, false);
    WeakRef<Component> first = rows[2]->Element;
    EXPECT_EQ(change(2, true), "");
    EXPECT_EQ(rows[2]->Element, first);
    EXPECT_EQ(change(2, false), "new fill ");
    EXPECT_NE(rows[2]->Element, first);
    EXPECT_TRUE(made[0]->isDestroyed());
    canMake = false;
    EXPECT_EQ(change(0, false), "new ");
    EXPECT_EQ(rows[0]->Element, nullptr);
}

} // namespace
