#include "game/screens/templates/Tabs.h"
#include <gtest/gtest.h>

namespace {

class Page : public TabBehaviour {
public:
    int closed = 0, updates = 0;
    void OnParentClosed() override { ++closed; }
    void Update2PerSecond() override { ++updates; }
};

class TabbedScreen : public MurroBehaviour, public ITabsBehaviour {
public:
    std::vector<Ref<UiObject>> objects;
    std::vector<TabBehaviour*> pages;
    std::vector<TabButtonBehaviour*> buttons;
    bool interactable = true;
    int opened = -1;
    TabbedScreen() {
        for (int i = 0; i < 3; ++i) {
            objects.push_back(make<UiObject>());
            pages.push_back(objects.back()->AddComponent<Page>());
            buttons.push_back(objects.back()->AddComponent<TabButtonBehaviour>());
        }
    }
    std::vector<TabBehaviour*> getTabsArrayElement() const override { return pages; }
    std::vector<TabButtonBehaviour*> getTabsButtonsElement() const override { return buttons; }
    bool IsTabInteractable() const override { return interactable; }
    MurroBehaviour* getParent() override { return this; }
    std::string selected() const {
        std::string text;
        for (size_t i = 0; i < 3; ++i)
            text += buttons[i]->isSelected()                  ? pages[i]->getUiObject()->isActiveSelf() ? 'X' : 'b'
                    : pages[i]->getUiObject()->isActiveSelf() ? 'p'
                                                              : '-';
        return text;
    }
};

struct Tabs : testing::Test {
    Ref<UiObject> object = make<UiObject>();
    TabbedScreen* screen = object->AddComponent<TabbedScreen>();
    Ref<TabsController> tabs = make<TabsController>(screen);
    void SetUp() override {
        tabs->OnTabClicked.add(bind(screen, [this](int tab) { screen->opened = tab; }));
    }
};

TEST_F(Tabs, AClickOpensOnePage) {
    tabs->Start();
    EXPECT_EQ(screen->selected(), "X--");
    EXPECT_EQ(screen->opened, 1);
    EXPECT_EQ(screen->pages[2]->ParentBehaviour.get(), screen);
    screen->buttons[2]->OnClick();
    EXPECT_EQ(screen->selected(), "--X");
    EXPECT_EQ(screen->opened, 3);
    screen->interactable = false;
    screen->buttons[0]->OnClick();
    EXPECT_EQ(screen->selected(), "--X");
}

TEST_F(Tabs, StartsWhereItIsTold) {
    tabs->Start(4);
    EXPECT_EQ(screen->opened, -1);
    EXPECT_EQ(screen->selected(), "ppp");
    tabs->Start(3);
    EXPECT_EQ(screen->selected(), "--X");
}

TEST_F(Tabs, EndsWithItsScreen) {
    tabs->Start();
    tabs->Update2PerSecond();
    tabs->dispose();
    tabs->Update2PerSecond();
    auto* page = static_cast<Page*>(screen->pages[1]);
    EXPECT_EQ(page->closed, 1);
    EXPECT_EQ(page->updates, 1);
    screen->buttons[1]->OnClick();
    EXPECT_EQ(screen->selected(), "X--");
}

} // namespace
