#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/records/ScreenType.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/NoticeScreen.h"
#include "game/screens/ScreenManager.h"
#include <gtest/gtest.h>

namespace {

/// Comes when the test says so.
struct SlowScreen : NoticeScreen {
    // Without showEnd() the change stays pending, so a test can ask for other screens in between
    // or let the time run out.
    void showStart() override {}
    void come() { showEnd(); }
};
const Register<SlowScreen, AbstractScreen> slow("SlowScreen");

/// Sends the player on at once.
struct BusyScreen : NoticeScreen {
    // Has to be set before the screen is asked for, because showStart() uses it at once.
    ScreenManager* screens = nullptr;
    void showStart() override {
        // The second request falls into the middle of the first. As it keeps this screen off the
        // stack, a later back() passes it by.
        screens->showScreen(ScreenType::MAP_SHELVES, {}, {.addCurrentScreenToScreenStack = false});
    }
};
const Register<BusyScreen, AbstractScreen> busy("BusyScreen");

/// Tells when it comes and when it has let go of everything.
struct ToldScreen : NoticeScreen {
    std::string way;
    void showStart() override {
        // Written before the base class starts and, in hideStart(), after it has ended, so the
        // order of the words shows whether one visit was over before the next began.
        way += "comes ";
        NoticeScreen::showStart();
    }
    void hideStart() override {
        NoticeScreen::hideStart();
        way += "gone ";
    }
};
const Register<ToldScreen, AbstractScreen> told("ToldScreen");

/// Nearly all screens are notices: the real ones need a whole game.
class PlainScreens : public ScreenManager {
    // Gets the name of a class, not the id of a screen. For the other names it returns null, which
    // leaves the manager to its notices.
    const Class* findScreenClass(const std::string& name) const override {
        return name == "MuseumScreen"      ? &Class::of<SlowScreen>()
               : name == "CityScreen"      ? &Class::of<BusyScreen>()
               : name == "CampUpperScreen" ? &Class::of<ToldScreen>()
                                           : nullptr;
    }
};
const Register<PlainScreens, ScreenManager> registered("PlainScreens");

struct Screens : testing::Test {
    Ref<Core> core = make<Core>();
    ScreenManager* screens = GNode::createWithComponent<PlainScreens>();
    std::string way;
    Screens() {
        Engine::instance().root()->addChild(screens->getNode());
        screens->setup(core);
        // An empty `way` after a request therefore means that no change was reported.
        screens->onScreenChanged.add(bind([this](AbstractScreen* screen) { way += screen->screenId + ";"; }));
    }
    ~Screens() override {
        core->dispose();
        Engine::instance().disposeAll();
    }
    void go(const std::string& id, const Dynamic& data = {}) {
        screens->showScreen(id, data);
        pass(0.1);
    }
    // Frames of 20 ms, 50 to a second: pass(0.1) runs 5 of them.
    void pass(double seconds) {
        for (int i = 0; i < seconds * 50; ++i) Engine::instance().frame(20);
    }
    bool isOn(const std::string& id) const {
        // Being the active id is not enough: the screen must also be shown, have an active node
        // and not be paused.
        return screens->getActiveScreen() == id && screens->getScreen(id)->isShown() &&
               screens->getScreen(id)->getNode()->isActive() && !screens->getScreen(id)->isPaused();
    }
};

TEST_F(Screens, APlaceStaysBelowWhatOpensOverIt) {
    go(ScreenType::CAMP_UPPER);
    EXPECT_TRUE(isOn(ScreenType::CAMP_UPPER));
    AbstractScreen* camp = screens->getScreen(ScreenType::CAMP_UPPER);
    for (const std::string& over : {ScreenType::SHOP, ScreenType::CAMP_LOWER}) {
        go(over);
        EXPECT_TRUE(isOn(over));
        // Below another screen the camp still counts as shown; just its node is switched off.
        EXPECT_TRUE(camp->isShown());
        EXPECT_FALSE(camp->getNode()->isActive());
        EXPECT_TRUE(screens->back());
        pass(0.1);
        EXPECT_TRUE(isOn(ScreenType::CAMP_UPPER));
        EXPECT_FALSE(screens->getScreen(over)->isShown());
    }
    EXPECT_FALSE(screens->back());
}

TEST_F(Screens, AnotherPlaceReplacesAll) {
    go(ScreenType::CAMP_UPPER);
    go(ScreenType::SHOP);
    go(ScreenType::MINE, Dynamic::object({{"mineId", 3}}));
    EXPECT_TRUE(isOn(ScreenType::MINE));
    EXPECT_FALSE(screens->getScreen(ScreenType::CAMP_UPPER)->isShown());
    EXPECT_FALSE(screens->getScreen(ScreenType::SHOP)->isShown());
    way.clear();
    // The same mine again is no change, but another mineId is, even though the screen's id stays
    // the same.
    go(ScreenType::MINE, Dynamic::object({{"mineId", 3}}));
    EXPECT_EQ(way, "");
    go(ScreenType::MINE, Dynamic::object({{"mineId", 4}}));
    EXPECT_EQ(way, "mineScreen;");
    EXPECT_TRUE(screens->back());
    pass(0.1);
    // Mine 3 was replaced by mine 4 and is not returned to: back() leads to the shop, whose data
    // then names the screen he came from.
    EXPECT_TRUE(isOn(ScreenType::SHOP));
    EXPECT_EQ(screens->getActiveScreenComponent()->getData()["previous"].toText(), "mineScreen");
    EXPECT_TRUE(screens->getActiveScreenComponent()->getData()["back"].toBool());
}

TEST_F(Screens, AnotherPageIsAnotherPlace) {
    auto page = [](int id) { return Dynamic::object({{"mapId", id}}); };
    go(ScreenType::MAP, page(1));
    way.clear();
    go(ScreenType::MAP, page(1));
    // A request without a mapId is content with the page that is open.
    go(ScreenType::MAP);
    EXPECT_EQ(way, "");
    go(ScreenType::MAP, page(2));
    EXPECT_EQ(way, "mapScreen;");
    // No frame passes between these two requests, so page 4 arrives while page 3 is still on its
    // way, and has to win.
    screens->showScreen(ScreenType::MAP, page(3));
    go(ScreenType::MAP, page(4)); // while the last one comes
    EXPECT_TRUE(isOn(ScreenType::MAP));
    EXPECT_EQ(screens->getActiveScreenComponent()->getData()["mapId"].toInt(), 4);
}

TEST_F(Screens, AVisitBeginsWhenTheLastOneIsOver) {
    auto* camp = dynamic_cast<ToldScreen*>(screens->getScreen(ScreenType::CAMP_UPPER));
    AbstractScreen *shop = screens->getScreen(ScreenType::SHOP), *storage = screens->getScreen(ScreenType::STORAGE);
    go(ScreenType::CAMP_UPPER);
    screens->showScreen(ScreenType::CAMP_UPPER, {}, {.force = true});
    // Checked before any frame runs: a forced visit ends the old one and begins the new one within
    // the call.
    EXPECT_EQ(camp->way, "comes gone comes ");
    pass(0.1);

    // It lies ready below, unless it is asked for something.
    camp->way.clear();
    go(ScreenType::SHOP);
    go(ScreenType::STORAGE);
    go(ScreenType::CAMP_UPPER);
    EXPECT_EQ(camp->way, "");
    EXPECT_TRUE(shop->isHidden() && storage->isHidden());
    go(ScreenType::SHOP);
    // Data for the camp makes it begin anew, where the plain request above found it waiting and
    // left its `way` empty.
    go(ScreenType::CAMP_UPPER, Dynamic::object({{"showWarning", "Over"}}));
    EXPECT_EQ(camp->way, "gone comes ");
    EXPECT_EQ(camp->getData()["showWarning"].toText(), "Over");
    EXPECT_TRUE(isOn(ScreenType::CAMP_UPPER));

    // Who begins anew has nobody waiting below him, in another language perhaps.
    go(ScreenType::SHOP);
    go(ScreenType::STORAGE);
    // Forcing hides the screens that waited below, yet the way back is kept: back() still finds
    // the shop and shows it again.
    screens->showScreen(ScreenType::STORAGE, storage->getData(), {.force = true});
    pass(0.1);
    EXPECT_TRUE(isOn(ScreenType::STORAGE));
    EXPECT_TRUE(camp->isHidden() && shop->isHidden());
    EXPECT_TRUE(screens->back());
    pass(0.1);
    EXPECT_TRUE(isOn(ScreenType::SHOP));
}

TEST_F(Screens, TheNewestRequestCounts) {
    go(ScreenType::CAMP_UPPER);
    auto* museum = dynamic_cast<SlowScreen*>(screens->getScreen(ScreenType::MUSEUM));
    go(ScreenType::MUSEUM);
    EXPECT_TRUE(core->isChangingScreen());
    go(ScreenType::MAP);
    EXPECT_TRUE(isOn(ScreenType::MAP));
    museum->come(); // too late
    EXPECT_TRUE(isOn(ScreenType::MAP));
    EXPECT_FALSE(museum->isShown());

    // The listener asks for the shop while the camp is being requested. The inner request is the
    // newer one, so the shop must be on in the end.
    screens->onShowScreen.addOnce(bind([this](const std::string&) { screens->showScreen(ScreenType::SHOP, {}); }));
    go(ScreenType::CAMP_UPPER);
    EXPECT_TRUE(isOn(ScreenType::SHOP));
    EXPECT_FALSE(core->isChangingScreen());
    // An unknown id must not leave a change hanging: the active screen and the one being shown
    // stay the same.
    screens->showScreen("nowhere", {});
    EXPECT_EQ(screens->getActiveScreen(), screens->getShowingScreen());
}

TEST_F(Screens, AScreenMaySendThePlayerOnWhileItComes) {
    go(ScreenType::CAMP_UPPER);
    dynamic_cast<BusyScreen*>(screens->getScreen(ScreenType::CITY))->screens = screens;
    go(ScreenType::CITY);
    EXPECT_TRUE(isOn(ScreenType::MAP_SHELVES)) << way;
    // The city began to come and was left at once, so its node must not stay switched on under the
    // shelves.
    EXPECT_FALSE(screens->getScreen(ScreenType::CITY)->getNode()->isActive());
    EXPECT_TRUE(screens->back());
    pass(0.1);
    EXPECT_TRUE(isOn(ScreenType::CAMP_UPPER)) << way;
}

TEST_F(Screens, WhatNeverComesLeadsBack) {
    go(ScreenType::CAMP_UPPER);
    go(ScreenType::SHOP);
    go(ScreenType::MUSEUM);
    // The museum never calls showEnd(). After 115 seconds the manager still waits; by 155 it must
    // have given up and returned to the shop.
    pass(115);
    EXPECT_TRUE(core->isChangingScreen()); // packets may still be sent again
    pass(40);
    EXPECT_FALSE(core->isChangingScreen());
    EXPECT_TRUE(isOn(ScreenType::SHOP)) << screens->getActiveScreen();
}

TEST(EventAggregator, TheNewestHearsFirstAndWhoWentHearsNothing) {
    struct Opened {
        int id;
    };
    Ref<EventAggregator> events = make<EventAggregator>();
    Ref<GNode> owner = make<GNode>();
    std::string heard;
    auto hear = [&](const char* name) {
        // Bound to `owner`, so that disposing of it silences these listeners without an
        // Unregister.
        return bind(owner, [&heard, name](const Opened& opened) { heard += name + std::to_string(opened.id); });
    };
    // Kept in a variable, because Unregister needs the same callback again.
    Callback<const Opened&> b = hear("b");
    events->Register<Opened>(hear("a"));
    events->Register<Opened>(b);
    // Registered after b and so heard before it: it removes b during the first event, which is why
    // b is missing even from "first1a1".
    events->RegisterOnce<Opened>(bind([&](const Opened&) { events->Unregister<Opened>(b); }));
    events->Register<Opened>(hear("first"), EventAggregator::FIRST);
    events->Trigger(Opened{1});
    events->Trigger(Opened{2});
    EXPECT_EQ(heard, "first1a1first2a2");
    owner->dispose();
    events->Trigger(Opened{3});
    EXPECT_EQ(heard, "first1a1first2a2");
}

} // namespace
